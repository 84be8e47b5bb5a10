#pragma once

#include "core/containers/YArray.h"
#include "gfx/YGDIObject.h"

// Whether the pixels of a source that is blended count as opaque, or have an alpha with which their colours
// are multiplied already.
enum class YSourceAlpha : uint8_t { Opaque = 0, Premultiplied = AC_SRC_ALPHA };

// A context of the system's drawing functions. Whatever fails throws "GDI operation error.".
class YWin32DC : public YObject {
public:
    YWin32DC() = default;
    YWin32DC(HDC context, YHandleOwner owner)
        : context(context)
        , owner(owner)
    {
    }
    YWin32DC(const YWin32DC&) = delete;
    YWin32DC& operator=(const YWin32DC&) = delete;
    ~YWin32DC() override { Release(); }

    void InitCompatibleWithDesktop();
    void InitCompatibleWith(const YWin32DC& other);
    void InitForWindow(HANDLE newWindow); // null: the screen
    void Release();

    // For drawing on a bitmap, within its clip rectangle. Restore the bitmap before the context goes.
    static void CreateForBitmap(YSysBitmap& bitmap, YWin32DC& context);

    void SelectObject(YGDIObject& object);
    void RestoreObject(YGDIObject& object); // puts back what it displaced
    void SelectClipRegion(const YWin32Region& region);

    void Rectangle(const YRect& rectangle);
    void DrawFocusRect(const YRect& rectangle);
    void RoundRect(const YRect& rectangle, int ellipseWidth, int ellipseHeight);
    void Ellipse(const YRect& rectangle);
    void Polygon(const YArray<YVector2DT<int>>& points);

    void BitBlt(const YRect& destination, const YWin32DC& source, const YVector2DT<int>& sourcePosition);
    void StretchBlt(const YRect& destination, const YWin32DC& source, const YRect& sourceRect);

    // An empty destination draws nothing.
    void AlphaBlend(const YRect& destination, const YWin32DC& source, const YRect& sourceRect, uint8_t alpha,
        YSourceAlpha sourceAlpha);
    void AlphaBlendTiled(const YRect& destination, const YWin32DC& source, const YRect& tile, uint8_t alpha,
        YSourceAlpha sourceAlpha);

private:
    void Take(HDC newContext, const char* failure);

    HDC context = nullptr;
    YHandleOwner owner = YHandleOwner::Holder;
    bool isOfWindow = false;
    HANDLE window = nullptr;
};

// Puts back what an object displaced in a context, also when a drawing call throws.
class RestoreGDIObject {
public:
    RestoreGDIObject(YWin32DC& context, YGDIObject& object)
        : context(context)
        , object(object)
    {
    }
    RestoreGDIObject(const RestoreGDIObject&) = delete;
    RestoreGDIObject& operator=(const RestoreGDIObject&) = delete;
    ~RestoreGDIObject() { context.RestoreObject(object); }

private:
    YWin32DC& context;
    YGDIObject& object;
};
