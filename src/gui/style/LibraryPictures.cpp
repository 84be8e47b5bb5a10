/*
 * Loads a picture from the module's resources, takes the larger one of the same name when the
 * wanted width exceeds it, and resizes the result to the exact size.
 */
#include "gui/style/LibraryPictures.h"

#include "gfx/BitmapTransforms.h"
#include "gfx/ImageFiles.h"
#include "gui/style/LargePictures.h"
#include "io/module/Module.h"

void LoadLibraryPicture(YBitmap& picture, const YString& name, YSize size)
{
    LoadTgaFromResource(picture, GetModuleInstance().GetResources().GetResource(name), YBitmapMemory::Plain);
    // Only widths are compared; a size that is merely taller stretches the small picture.
    if (size.x > picture.GetWidth()) {
        YMemoryStream stream;
        stream.Attach(kLargePictures, kLargePicturesSize);
        YResourceArchive large;
        large.ReadFromMemory(stream);
        LoadTgaFromResource(picture, large.GetResource(name), YBitmapMemory::Plain);
    }
    Resize(picture, size);
}
