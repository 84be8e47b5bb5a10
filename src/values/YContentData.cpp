#include "values/YContentData.h"

#include <atomic>

namespace {

YContentRef WithText(YContentRef image, const YString& text, YContentArrangement arrangement)
{
    YContentData& content = image.MakeWritable();
    content.SetText(text);
    content.arrangement = arrangement;
    return image;
}

YContentRef CreateForImage(uint8_t imageAlignment)
{
    YContentRef reference = YContentRef::Create();
    reference.MakeWritable().imageAlignment = imageAlignment;
    return reference;
}

} // namespace

YContentRef YContentData::CreateWithText(const YString& text, uint8_t textFlags)
{
    YContentRef reference = YContentRef::Create();
    YContentData& content = reference.MakeWritable();
    content.SetText(text);
    content.textFlags = textFlags;
    return reference;
}

YContentRef YContentData::CreateWithBitmap(YBitmap* bitmap, uint8_t imageAlignment)
{
    YContentRef reference = CreateForImage(imageAlignment);
    reference.MakeWritable().SetBitmap(bitmap);
    return reference;
}

YContentRef YContentData::CreateWithAlphaMask(YAlphaMask* mask, YStdColor color, uint8_t imageAlignment)
{
    YContentRef reference = CreateForImage(imageAlignment);
    reference.MakeWritable().SetAlphaMask(mask, color);
    return reference;
}

YContentRef YContentData::CreateWithStdIcon(YStdIcon icon, uint8_t imageAlignment)
{
    YContentRef reference = CreateForImage(imageAlignment);
    reference.MakeWritable().SetStdIcon(icon);
    return reference;
}

YContentRef YContentData::CreateWithStdBitmap(YStdBitmap bitmap, uint8_t imageAlignment)
{
    YContentRef reference = CreateForImage(imageAlignment);
    reference.MakeWritable().SetStdBitmap(bitmap);
    return reference;
}

YContentRef YContentData::CreateWithTextAndBitmap(
    const YString& text, YBitmap* bitmap, YContentArrangement arrangement)
{
    return WithText(CreateWithBitmap(bitmap), text, arrangement);
}

YContentRef YContentData::CreateWithTextAndMask(
    const YString& text, YAlphaMask* mask, YStdColor color, YContentArrangement arrangement)
{
    return WithText(CreateWithAlphaMask(mask, color), text, arrangement);
}

YContentRef YContentData::CreateWithTextAndIcon(
    const YString& text, YStdIcon icon, YContentArrangement arrangement)
{
    return WithText(CreateWithStdIcon(icon), text, arrangement);
}

YContentRef YContentData::CreateWithTextAndStdBitmap(
    const YString& text, YStdBitmap bitmap, YContentArrangement arrangement)
{
    return WithText(CreateWithStdBitmap(bitmap), text, arrangement);
}

YContentRef YContentData::CreateWithDocument(std::unique_ptr<YContentObject> document)
{
    YContentRef reference = YContentRef::Create();
    reference.MakeWritable().SetDocument(std::move(document));
    return reference;
}

void YContentData::Reset()
{
    YContentData fresh;
    fresh.alignment = alignment;
    *this = std::move(fresh);
}

void YContentData::SetText(const YString& newText)
{
    text = newText;
    hasText = true;
    textCallback = nullptr;
}

void YContentData::SetBitmap(YBitmap* newBitmap)
{
    bitmap = newBitmap;
    imageKind = YContentImage::Bitmap;
}

void YContentData::SetAlphaMask(YAlphaMask* newMask, YStdColor maskColor)
{
    mask = newMask;
    maskColorIndex = static_cast<int32_t>(maskColor);
    imageKind = YContentImage::AlphaMask;
}

void YContentData::SetStdIcon(YStdIcon icon)
{
    imageIndex = static_cast<int32_t>(icon);
    imageKind = YContentImage::StdIcon;
}

void YContentData::SetStdBitmap(YStdBitmap picture)
{
    imageIndex = static_cast<int32_t>(picture);
    imageKind = YContentImage::StdBitmap;
}

void YContentData::SetBorder(int32_t x, int32_t y)
{
    borderX = static_cast<int16_t>(x);
    borderY = static_cast<int16_t>(y);
    hasOwnBorder = true;
}

void YContentData::SetDocument(std::unique_ptr<YContentObject> newDocument)
{
    Reset();
    document = std::move(newDocument);
}

bool YContentData::IsMultiLine() const
{
    if (drawCallback) {
        return false;
    }
    if (customObject) {
        return customObject->CanWrap();
    }
    if (document) {
        return document->CanWrap();
    }
    return hasText && !(textFlags & kTextSingleLine);
}

struct YContentRef::Block {
    YContentData content;
    std::atomic<int32_t> references = 1;
};

YContentRef YContentRef::Create() { return YContentRef(new Block); }

YContentRef::YContentRef(const YContentRef& other) noexcept
    : block(other.block)
{
    if (block) {
        block->references.fetch_add(1, std::memory_order_relaxed);
    }
}

YContentRef::~YContentRef()
{
    if (block && block->references.fetch_sub(1, std::memory_order_acq_rel) == 1) {
        delete block;
    }
}

const YContentData& YContentRef::operator*() const { return block->content; }

YContentData& YContentRef::MakeWritable()
{
    if (block->references.load(std::memory_order_acquire) > 1) {
        *this = YContentRef(new Block{block->content});
    }
    return block->content;
}
