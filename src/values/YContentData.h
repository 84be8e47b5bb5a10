#pragma once

#include "core/YObject.h"
#include "values/StyleIdentifiers.h"

#include <memory>
#include <utility>

class YAlphaMask;
class YBitmap;
class YContentRef;
class YDrawer;
struct YContentData;
struct YRect;
template <typename T> struct YVector2DT;

// Something with a look of its own, which a content shows in place of text and image. Its sizes and its
// rectangle are without the content's borders.
class YContentObject : public YObject {
public:
    virtual std::unique_ptr<YContentObject> Clone() const = 0;
    virtual bool CanWrap() const = 0; // whether it may take several lines

    virtual YVector2DT<int> ComputeSize(const YContentData& content, YDrawer& drawer) = 0;
    virtual int32_t ComputeHeight(const YContentData& content, YDrawer& drawer) = 0; // with any width
    virtual int32_t ComputeMinimalWidth(const YContentData& content, YDrawer& drawer) = 0;
    virtual int32_t ComputeWidthForHeight(const YContentData& content, YDrawer& drawer, int32_t height) = 0;

    // How much of the width it uses, and the height that it then needs.
    virtual YVector2DT<int> ComputeSizeForWidth(
        const YContentData& content, YDrawer& drawer, int32_t width) = 0;
    virtual void Draw(const YContentData& content, YDrawer& drawer, const YRect& rectangle) = 0;
};

// Such an object, owned or borrowed. A copy has its own clone of an owned one.
class YContentObjectHolder {
public:
    YContentObjectHolder(YContentObject* borrowed = nullptr)
        : object(borrowed)
    {
    }
    YContentObjectHolder(std::unique_ptr<YContentObject> owned)
        : owned(std::move(owned))
        , object(this->owned.get())
    {
    }
    YContentObjectHolder(const YContentObjectHolder& other)
        : owned(other.owned ? other.owned->Clone() : nullptr)
        , object(owned ? owned.get() : other.object)
    {
    }
    YContentObjectHolder& operator=(YContentObjectHolder other) noexcept
    {
        std::swap(owned, other.owned);
        std::swap(object, other.object);
        return *this;
    }

    explicit operator bool() const { return object != nullptr; }
    YContentObject* operator->() const { return object; }
    YContentObject& operator*() const { return *object; }

private:
    std::unique_ptr<YContentObject> owned;
    YContentObject* object;
};

enum class YContentImage : int32_t { None, Bitmap, AlphaMask, StdIcon, StdBitmap, Callback };

// Where the image stands, seen from the text.
enum class YContentArrangement : int32_t { ImageRight, ImageLeft, ImageBelow, ImageAbove };

// What a button, a menu item, a row of a list or a value shows: text and image together, or a document, or an
// object that draws itself. YContentPainter measures and draws it.
struct YContentData {
    // Flags of text drawing.
    static constexpr uint8_t kTextCentered = 8; // vertically
    static constexpr uint8_t kTextSingleLine = 16;

    static YContentRef CreateWithText(
        const YString& text, uint8_t textFlags = kTextCentered | kTextSingleLine);

    // Bitmaps and masks are borrowed. Without flags of YDrawer::AlignedBlt the image stands in the middle.
    static YContentRef CreateWithBitmap(YBitmap* bitmap, uint8_t imageAlignment = 0);
    static YContentRef CreateWithAlphaMask(
        YAlphaMask* mask, YStdColor color = YStdColor::Shape, uint8_t imageAlignment = 0);
    static YContentRef CreateWithStdIcon(YStdIcon icon, uint8_t imageAlignment = 0);
    static YContentRef CreateWithStdBitmap(YStdBitmap bitmap, uint8_t imageAlignment = 0);

    // The text of these wraps.
    static YContentRef CreateWithTextAndBitmap(const YString& text, YBitmap* bitmap,
        YContentArrangement arrangement = YContentArrangement::ImageLeft);
    static YContentRef CreateWithTextAndMask(const YString& text, YAlphaMask* mask,
        YStdColor color = YStdColor::Shape, YContentArrangement arrangement = YContentArrangement::ImageLeft);
    static YContentRef CreateWithTextAndIcon(
        const YString& text, YStdIcon icon, YContentArrangement arrangement = YContentArrangement::ImageLeft);
    static YContentRef CreateWithTextAndStdBitmap(const YString& text, YStdBitmap bitmap,
        YContentArrangement arrangement = YContentArrangement::ImageLeft);

    static YContentRef CreateWithDocument(std::unique_ptr<YContentObject> document);

    void Reset(); // the alignment stays
    void SetText(const YString& newText);
    void SetBitmap(YBitmap* newBitmap);
    void SetAlphaMask(YAlphaMask* newMask, YStdColor maskColor);
    void SetStdIcon(YStdIcon icon);
    void SetStdBitmap(YStdBitmap picture);
    void SetBorder(int32_t x, int32_t y);
    void SetDocument(std::unique_ptr<YContentObject> newDocument); // in place of all that was there

    YString GetText() const { return textCallback ? textCallback(*this) : text; }
    bool IsMultiLine() const;

    bool hasText = false;
    YString text;
    YString (*textCallback)(const YContentData& content) = nullptr; // makes the text when it is asked for
    uint8_t textFlags = kTextCentered;
    uint8_t textAlpha = 255;
    int32_t colorIndex = 0; // a YStdColor, or -1 for `color`
    YColor color;
    int32_t font = -1; // a YStdFont, or -1 for the control's own

    YContentImage imageKind = YContentImage::None;
    YBitmap* bitmap = nullptr;
    YAlphaMask* mask = nullptr;
    YBitmap* (*imageCallback)(const YContentData& content) = nullptr;
    int32_t imageIndex = 0; // a YStdIcon or YStdBitmap
    uint8_t imageAlignment = 0;
    uint8_t imageAlpha = 255;
    int32_t maskColorIndex = static_cast<int32_t>(YStdColor::Shape);
    YContentArrangement arrangement = YContentArrangement::ImageLeft;
    int32_t spacing = 0; // between text and image, when the style asks for less

    // The first of these three that is there takes the place of text and image. The function asks for no
    // room.
    void (*drawCallback)(const YContentData& content, YDrawer& drawer, const YRect& rectangle) = nullptr;
    YContentObjectHolder customObject;
    YContentObjectHolder document;

    bool hasOwnBorder = false; // in place of the style's
    int16_t borderX = 0;
    int16_t borderY = 0;
    YAlignment alignment = YAlignment::LeftTop;

    std::shared_ptr<YObject> attachment; // travels with the content and its copies
};

// A content that many may show. Copies of the reference share it; who writes gets a content of his own first.
class YContentRef {
public:
    YContentRef() = default; // no content
    static YContentRef Create(); // an empty one
    YContentRef(const YContentRef& other) noexcept;
    YContentRef(YContentRef&& other) noexcept
        : block(std::exchange(other.block, nullptr))
    {
    }
    YContentRef& operator=(YContentRef other) noexcept
    {
        std::swap(block, other.block);
        return *this;
    }
    ~YContentRef();

    explicit operator bool() const { return block != nullptr; }
    const YContentData& operator*() const;
    const YContentData* operator->() const { return &**this; }
    YContentData& MakeWritable();

private:
    struct Block;
    explicit YContentRef(Block* block)
        : block(block)
    {
    }

    Block* block = nullptr;
};
