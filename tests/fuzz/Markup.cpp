#include "core/YException.h"
#include "gui/richtext/YDORU.h"
#include "tests/gui/richtext/BlockDrawer.h"

// Any bytes as the markup of a rich text, which is copied, measured and drawn.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t count)
{
    static BlockDrawer& drawer = *new BlockDrawer; // fonts must not go after the module's own statics

    YDORU document;
    document.singleLine = count % 7 == 0;
    document.AddImage(0, YStdIcon::Help);
    try {
        document.SetText(
            YString::CopyFromChars(reinterpret_cast<const char*>(bytes), static_cast<int>(count)));
    } catch (const YException&) {
        // What was read must be usable.
    }

    YDORU copy(document);
    copy.GetWidthForHeight(drawer, copy.GetHeight(drawer, -1), -1);
    copy.GetHeightForWidth(drawer, INT32_MAX, 1);
    copy.Draw(drawer, {0, 0, 99, 59}, false, -1, {});
    document.Draw(drawer, {-5, -20, static_cast<int32_t>(count % 50) - 10, 30}, true, 3, {});
    return 0;
}
