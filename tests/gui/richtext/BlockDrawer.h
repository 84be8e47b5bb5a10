#pragma once

#include "gfx/YBitmap.h"
#include "gfx/YDrawerToYBitmap.h"
#include "tests/gfx/BlockFont.h"
#include "values/StyleIdentifiers.h"

#include <array>

// A black bitmap with a style of round numbers. All characters are 10 wide. The font with the index n is
// 10 + n high and has its baseline at 8 + n; the control's own is the italic one. The icon n is a white
// square of 20, but for a red part of n; standard bitmaps are missing. The metric n is 100 + n.
class BlockDrawer : public YDrawerToYBitmap {
public:
    static constexpr YColor kText{200, 200, 200, 255};
    static constexpr int32_t kFonts = 8;

    static YColor ColorOf(YStdColor color)
    {
        const auto index = static_cast<uint8_t>(color);
        return color == YStdColor::Text ? kText : YColor{index, 100, 250, 255};
    }

    BlockDrawer()
        : YDrawerToYBitmap(&bitmap)
    {
        for (int32_t i = 0; i < kFonts; ++i) {
            fontFiles[i] = MakeBlockFont(8 + i, 10 + i);
            fonts[i].LoadFromMemory(fontFiles[i].data(), static_cast<int32_t>(fontFiles[i].size()));
            fonts[i].SetSize(-(10 + i));
        }
    }

    YFont* GetStdFont(int32_t index) override { return &fonts.at(index < 0 ? 2 : index); }
    YColor GetColor(int32_t index) override { return ColorOf(static_cast<YStdColor>(index)); }
    YBitmap* GetStdBitmap(int32_t) override { return nullptr; }
    YBitmap* GetStdIcon(int32_t index) override
    {
        std::fill_n(icon.GetPixels(), 20 * 20, YColor{255, 255, static_cast<uint8_t>(index), 255});
        UpdateBitmap(icon);
        return &icon;
    }
    int32_t GetStdMetric(int32_t index) override { return 100 + index; }
    int32_t GetContentAlpha() override { return 255; }
    int32_t ScaleX(int32_t length) override { return length * zoom.x; }
    int32_t ScaleY(int32_t length) override { return length * zoom.y; }

    const YModuleHold module;
    YBitmap bitmap{{320, 200}, YBitmapMemory::Plain};
    YSize zoom{1, 1};

protected:
    std::array<std::string, kFonts> fontFiles;
    std::array<YFont, kFonts> fonts;
    YBitmap icon{{20, 20}, YBitmapMemory::Plain};
};
