#pragma once

#include "gui/richtext/YDORUItem.h"

#include <optional>
#include <variant>

class YBitmap;

// A borrowed bitmap, or one of the style's.
using YDORUPicture = std::variant<YBitmap*, YStdIcon, YStdBitmap>;
YBitmap* GetPictureBitmap(const YDORUPicture& picture, YDrawer& drawer); // or null

// An item with a size of its own instead of text.
class YDORUObject : public YDORUItem {
public:
    virtual YSize GetSize(const YDORUContext&) const { return {1, 1}; } // without the settings

    int32_t Layout(const YDORUContext& context, int32_t width, int32_t roomHeight) override;
    YSize ComputeMinimalSize(const YDORUContext& context, int32_t width) override;
    int32_t GetNarrowestWidth(const YDORUContext& context) override;
    int32_t GetHeight(const YDORUContext& context) const override;
    void Paint(const YDORUContext& context, const YRect& box, bool inverted) const override;

    // Its size and place in the box that it is given, which it never leaves.
    YDORUSize widthSetting;
    YDORUSize heightSetting;
    YHorizontalObjectLayout horizontalAlignment = YHorizontalObjectLayout::Left;
    YVerticalObjectLayout verticalAlignment = YVerticalObjectLayout::Center;

private:
    virtual void PaintObject(const YDORUContext& context, const YRect& rectangle, bool inverted) const = 0;
};

// A horizontal line with margins around it.
class YDORULine final : public YDORUObject {
public:
    YDORULine() { widthSetting = {YDORUSize::Mode::Percent, 100}; }
    std::unique_ptr<YDORUItem> Clone() const override;
    YSize GetSize(const YDORUContext& context) const override;

    int32_t thickness = 1;
    YStdColor color = YStdColor::Shape;
    uint8_t alpha = 200;
    int32_t horizontalMargin = 6;
    int32_t verticalMargin = 6;

private:
    void PaintObject(const YDORUContext& context, const YRect& rectangle, bool inverted) const override;
};

class YDORURectangle final : public YDORUObject {
public:
    std::unique_ptr<YDORUItem> Clone() const override;

    YColor color{.red = 255, .alpha = 255};
    YColor borderColor;

private:
    void PaintObject(const YDORUContext& context, const YRect& rectangle, bool inverted) const override;
};

// A bar from the middle to the value, in a frame with a mark at the middle.
class YDORUIndicator final : public YDORUObject {
public:
    std::unique_ptr<YDORUItem> Clone() const override;

    YColor color{.red = 255, .alpha = 255};
    YColor borderColor{.alpha = 255};
    double value = 0;
    double minimum = 0;
    double maximum = 1;
    double middle = 0;

private:
    void PaintObject(const YDORUContext& context, const YRect& rectangle, bool inverted) const override;
    int32_t GetPosition(double of, const YRect& rectangle) const;
};

// A picture; one that is not there takes no room.
class YDORUImage final : public YDORUObject {
public:
    std::unique_ptr<YDORUItem> Clone() const override;
    YSize GetSize(const YDORUContext& context) const override;

    std::optional<YDORUPicture> picture; // without one, the document's image with the key
    uint32_t key = 0;

private:
    void PaintObject(const YDORUContext& context, const YRect& rectangle, bool inverted) const override;
    YBitmap* FindBitmap(const YDORUContext& context) const;
};
