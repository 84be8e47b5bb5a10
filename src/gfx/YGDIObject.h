#pragma once

#include "core/YColor.h"
#include "core/YObject.h"
#include "gfx/YRect.h"
#include "windows/graphics/Graphics.h"

class YAlphaMask;

// Who releases a handle: the object that holds it, or somebody else.
enum class YHandleOwner { Holder, Other };

// With the edges that the system takes, which do not belong to the rectangle.
RECT ToRECT(const YRect& rectangle);
YRect FromRECT(const RECT& rectangle);

// The system's drawing objects. Creating one throws when the system fails; rectangles hold their right column
// and bottom row, as everywhere.
class YGDIObject : public YObject {
public:
    YGDIObject(YGDIObject&& other) noexcept;
    YGDIObject& operator=(YGDIObject&& other) noexcept;
    ~YGDIObject() override { Release(); }

    HGDIOBJ GetHandle() const { return handle; }
    void Release();
    void Disown() { owner = YHandleOwner::Other; } // when the system has taken the handle over

protected:
    YGDIObject() = default;
    YGDIObject(HGDIOBJ handle, YHandleOwner owner)
        : handle(handle)
        , owner(owner)
    {
    }

private:
    friend class YWin32DC;

    HGDIOBJ handle = nullptr;
    YHandleOwner owner = YHandleOwner::Holder;
    HGDIOBJ previous = nullptr; // what it displaced in the context it was last selected into
};

class YWin32Pen : public YGDIObject {
public:
    explicit YWin32Pen(YColor color, int width = 1, int style = PS_SOLID);
};

class YWin32Brush : public YGDIObject {
public:
    explicit YWin32Brush(YColor color);
    static YWin32Brush InitHollow(); // fills nothing

private:
    using YGDIObject::YGDIObject;
};

class YWin32Region : public YGDIObject {
public:
    YWin32Region() = default;
    explicit YWin32Region(const YRect& rectangle);
};

// The shape of a window: all pixels whose coverage reaches the threshold.
void CreateRegionFromAlpha(const YAlphaMask& mask, YWin32Region& region, uint8_t threshold);

// A bitmap in the system's memory.
class YSysBitmap : public YGDIObject {
public:
    explicit YSysBitmap(HBITMAP bitmap, YHandleOwner owner = YHandleOwner::Holder);

    int32_t GetWidth() const { return width; }
    int32_t GetHeight() const { return height; }

    // What contexts made for this bitmap may draw on. It may reach beyond the bitmap.
    YRect clip;

private:
    int32_t width = 0;
    int32_t height = 0;
};
