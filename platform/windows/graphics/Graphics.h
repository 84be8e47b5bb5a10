#pragma once

#include "windows/Windows.h"

// The drawing functions of Windows that the system calls, on pixels in plain memory; no display is needed.
// Right and bottom edges are exclusive. Drawing is clipped by the context's region and by its bitmap. What
// fails answers 0 or null, also for a null handle.

struct GraphicsObject; // a bitmap, pen, brush or region
struct DeviceContext;
struct Icon;
using HGDIOBJ = GraphicsObject*;
using HBITMAP = GraphicsObject*;
using HPEN = GraphicsObject*;
using HBRUSH = GraphicsObject*;
using HRGN = GraphicsObject*;
using HDC = DeviceContext*;
using HICON = Icon*;

using COLORREF = uint32_t; // 0x00BBGGRR

struct POINT {
    int32_t x, y;
};
struct RECT {
    int32_t left, top, right, bottom;
};

// ---- Bitmaps

struct BITMAP {
    int32_t bmType, bmWidth, bmHeight, bmWidthBytes;
    uint16_t bmPlanes, bmBitsPixel;
    void* bmBits;
};

struct RGBQUAD {
    uint8_t rgbBlue, rgbGreen, rgbRed, rgbReserved;
};

struct BITMAPINFOHEADER {
    uint32_t biSize;
    int32_t biWidth, biHeight; // the height is negative: the top row comes first
    uint16_t biPlanes, biBitCount;
    uint32_t biCompression, biSizeImage;
    int32_t biXPelsPerMeter, biYPelsPerMeter;
    uint32_t biClrUsed, biClrImportant;
};

struct BITMAPINFO {
    BITMAPINFOHEADER bmiHeader;
    RGBQUAD bmiColors[1]; // 256 of them for 8 bits
};

inline constexpr uint32_t BI_RGB = 0;
inline constexpr uint32_t DIB_RGB_COLORS = 0;

// 32 bits in rows of exactly 4 x width bytes, or 8 bits with 256 colours in rows aligned to 4. Starts with
// zeros; `bits` live until DeleteObject.
HBITMAP CreateDIBSection(
    HDC context, const BITMAPINFO* info, uint32_t usage, void** bits, HANDLE section, uint32_t offset);
HBITMAP CreateCompatibleBitmap(HDC context, int width, int height); // 32 bits, black
int GetObjectW(HGDIOBJ bitmap, int size, void* record);

// Answers the rows read, top row first. For 8 bits it writes 256 colours behind the header.
int GetDIBits(HDC context, HBITMAP bitmap, uint32_t firstRow, uint32_t rows, void* buffer, BITMAPINFO* info,
    uint32_t usage);

struct ICONINFO {
    int fIcon;
    uint32_t xHotspot, yHotspot;
    HBITMAP hbmMask;
    HBITMAP hbmColor;
};

HICON CreateIconIndirect(const ICONINFO* info);
int GetIconInfo(HICON icon, ICONINFO* info); // the caller deletes both bitmaps
int DestroyIcon(HICON icon);

// ---- Contexts and what is selected into them

// What is drawn on a window shows at ReleaseDC. Of the screen (null), only the memory desktop shows anything:
// what DrawFocusRect inverts.
HDC GetDC(HANDLE window);
int ReleaseDC(HANDLE window, HDC context);
HDC CreateCompatibleDC(HDC context);
int DeleteDC(HDC context);

inline constexpr int PS_SOLID = 0;
inline constexpr int NULL_BRUSH = 5;

HPEN CreatePen(int style, int width, COLORREF color);
HBRUSH CreateSolidBrush(COLORREF color);
HGDIOBJ GetStockObject(int index);
HGDIOBJ SelectObject(HDC context, HGDIOBJ object); // the object that it takes the place of
int DeleteObject(HGDIOBJ object);

inline constexpr int ERROR = 0;
inline constexpr int COMPLEXREGION = 3; // answers every success
inline constexpr int RGN_XOR = 3;

HRGN CreateRectRgn(int left, int top, int right, int bottom);
int CombineRgn(HRGN target, HRGN first, HRGN second, int mode);
int SelectClipRgn(HDC context, HRGN region); // the context keeps a copy

// ---- Drawing: the brush fills, the pen draws the outermost pixels

int SetPixel(HDC context, int x, int y, COLORREF color);
int Rectangle(HDC context, int left, int top, int right, int bottom);
int RoundRect(HDC context, int left, int top, int right, int bottom, int ellipseWidth, int ellipseHeight);
int Ellipse(HDC context, int left, int top, int right, int bottom);
int Polygon(HDC context, const POINT* points, int count);
int DrawFocusRect(HDC context, const RECT* rectangle); // the second time removes it

inline constexpr uint32_t SRCCOPY = 0x00CC0020;

int BitBlt(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY,
    uint32_t operation);
int StretchBlt(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY,
    int sourceWidth, int sourceHeight, uint32_t operation);

struct BLENDFUNCTION {
    uint8_t BlendOp, BlendFlags, SourceConstantAlpha, AlphaFormat;
};

inline constexpr uint8_t AC_SRC_OVER = 0;
inline constexpr uint8_t AC_SRC_ALPHA = 1; // the source is premultiplied with its alpha

// Fails when the source rectangle is empty or leaves its bitmap.
int AlphaBlend(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY,
    int sourceWidth, int sourceHeight, BLENDFUNCTION blend);
