#pragma once

#include "core/text/YString.h"

class YCharBuffer;

// The system's clipboard: blocks of bytes under numbered formats. What fails throws with the system's reason.

// The format that all programs know by this name; 0 when it cannot be registered.
int32_t RegisterClipboardFormatName(const YString& name);

// Makes the block all that the clipboard holds; an empty one changes nothing.
void WriteClipboard(int32_t format, const YCharBuffer& block);
void ReadClipboard(int32_t format, YCharBuffer& block);

YString GetClipboardText();
void SetClipboardText(const YString& text);
