/*
 * Loads the images for the equalizer's band points and filter types into one object that its users
 * share. Get makes that object on first use and tints the points once; FollowZoom then fills in
 * the type pictures at the size a style asks for.
 */
#include "gui/generators/YEqualizerPictures.h"

#include "core/YException.h"
#include "core/text/NumberText.h"
#include "gfx/BitmapTransforms.h"
#include "gui/style/BandColors.h"
#include "gui/style/LibraryPictures.h"

namespace {

// Indexed by filter type, so the order must match the enumeration; entries 3 and 5, and likewise 4
// and 6, share a picture.
constexpr const char* kTypePictures[YEqualizerPictures::kTypeCount] = {"eqpeak", "eqlowshelf", "eqhighshelf",
    "eqlowpass", "eqhighpass", "eqlowpass", "eqhighpass", "eqbandpass", "eqnotch"};

constexpr YSize kTypeSize = {26, 16};
constexpr YSize kPointSize = {19, 19};

void LoadPicture(YBitmap& picture, const YString& name, YSize size)
{
    if (picture.GetSize() != size) {
        RunGuarded("Load band image", [&] { LoadLibraryPicture(picture, name, size); });
    }
}

} // namespace

std::shared_ptr<YEqualizerPictures> YEqualizerPictures::Get()
{
    // A weak pointer, so that this variable alone does not keep the pictures alive.
    static std::weak_ptr<YEqualizerPictures> shared;
    std::shared_ptr<YEqualizerPictures> pictures = shared.lock();
    if (pictures) {
        return pictures;
    }
    shared = pictures = std::make_shared<YEqualizerPictures>();
    for (int32_t i = 0; i < YEqualizerBase::kBandCount; ++i) {
        LoadPicture(pictures->points[i], "eqeqpoint" + IntegerToString(i + 1), kPointSize);
        ColorizeHue(pictures->points[i], BandColors[i]);
    }
    return pictures;
}

void YEqualizerPictures::FollowZoom(const YStyle& style)
{
    const YSize size{style.ScaleX(kTypeSize.x), style.ScaleY(kTypeSize.y)};
    for (int32_t i = 0; i < kTypeCount; ++i) {
        LoadPicture(types[i], kTypePictures[i], size);
    }
}
