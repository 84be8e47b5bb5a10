#pragma once

#include "gui/style/DefinitionValues.h"

// Beside a picture "ID" a definition may hold "ID@2x", of twice its size, which stays sharp at a large zoom.

// For icons: follows the zoom with or without that.
void LoadZoomedPicture(YBitmap& picture, YResourceArchive& definition, const YString& id, YZoom zoom);

// For the pictures of controls: grows only if it has that, and keeps its shape.
void LoadControlPicture(YBitmap& picture, YResourceArchive& definition, const YString& id, YZoom zoom);
