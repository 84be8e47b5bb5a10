#include "gui/generators/YEqualizerPictures.h"

#include "core/YException.h"
#include "core/text/NumberText.h"
#include "gfx/BitmapTransforms.h"
#include "gfx/ImageFiles.h"
#include "gui/style/BandColors.h"
#include "io/module/Module.h"

namespace {

constexpr const char* kTypePictures[YEqualizerPictures::kTypeCount] = {"eqpeak", "eqlowshelf", "eqhighshelf",
    "eqlowpass", "eqhighpass", "eqlowpass", "eqhighpass", "eqbandpass", "eqnotch"};

void LoadPicture(YBitmap& picture, const YString& name)
{
    RunGuarded("Load band image", [&] {
        YBitmap loaded;
        LoadTgaFromResource(
            loaded, GetModuleInstance().GetResources().GetResource(name), YBitmapMemory::Plain);
        picture.TakePixels(loaded);
    });
}

} // namespace

std::shared_ptr<YEqualizerPictures> YEqualizerPictures::Get()
{
    static std::weak_ptr<YEqualizerPictures> shared;
    std::shared_ptr<YEqualizerPictures> pictures = shared.lock();
    if (pictures) {
        return pictures;
    }
    shared = pictures = std::make_shared<YEqualizerPictures>();
    for (int32_t i = 0; i < YEqualizerBase::kBandCount; ++i) {
        LoadPicture(pictures->points[i], "eqeqpoint" + IntegerToString(i + 1));
        ColorizeHue(pictures->points[i], BandColors[i]);
    }
    for (int32_t i = 0; i < kTypeCount; ++i) {
        LoadPicture(pictures->types[i], kTypePictures[i]);
    }
    return pictures;
}
