#include "values/YContentData.h"

#include <atomic>

YContentRef YContentData::CreateWithText(const YString& text, uint8_t textFlags)
{
    YContentRef reference = YContentRef::Create();
    YContentData& content = reference.MakeWritable();
    content.SetText(text);
    content.textFlags = textFlags;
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

void YContentData::SetBitmap(YObject* bitmap)
{
    image = bitmap;
    imageKind = YContentImage::Bitmap;
}

void YContentData::SetStdIcon(YStdIcon icon)
{
    imageIndex = static_cast<int32_t>(icon);
    imageKind = YContentImage::StdIcon;
}

void YContentData::SetStdBitmap(YStdBitmap bitmap)
{
    imageIndex = static_cast<int32_t>(bitmap);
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
