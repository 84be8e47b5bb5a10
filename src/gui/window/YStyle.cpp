#include "gui/window/YStyle.h"

#include "core/files/Paths.h"
#include "core/files/SystemFolders.h"
#include "gui/window/YRenderer_YBitmap.h"

YStyle::YStyle()
    : renderer(std::make_unique<YRenderer_YBitmap>())
{
}

YStyle::~YStyle() = default;

YString YStyle::GetStylesFolder() const
{
    return stylesFolder.IsEmpty() ? JoinPath(GetSystemFolder(YSystemFolder::CommonData), "YStyles")
                                  : stylesFolder;
}
