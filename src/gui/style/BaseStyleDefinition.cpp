// Where the definition of a base style comes from and goes to, and how a change of it is applied.

#include "core/files/Paths.h"
#include "core/files/YFile.h"
#include "core/text/ColorText.h"
#include "core/text/Translation.h"
#include "gui/dialogs/YBaseStyleConfiguration.h"
#include "gui/style/BuiltInStyle.h"
#include "gui/style/YBaseStyle.h"
#include "gui/window/YControl.h"
#include "gui/window/YWindows.h"
#include "io/module/Module.h"

// Going through Apply means a configuration that fails halfway leaves the style as it was, and the
// caller gets the exception.
void YBaseStyle::ApplyConfiguration(YXMLItem& configuration)
{
    Apply([&] { LoadConfiguration(configuration); });
}

void YBaseStyle::ApplyColorsAndZoom(YXMLItem& configuration)
{
    // The qualified call keeps the change to what this class reads, the main colours and the zoom,
    // whatever a derived style adds in its own LoadConfiguration.
    Apply([&] { YBaseStyle::LoadConfiguration(configuration); });
}

void YBaseStyle::ApplyDefinitionFile(const YString& path)
{
    // Opening the file is part of the change, so an exception from it takes the same way back as
    // one from reading.
    Apply([&] {
        YStdFileStream file(path, YFileMode::Read);
        LoadDefinition(file);
    });
}

void YBaseStyle::SaveDefinitionFile(const YString& path)
{
    YStdFileStream file(path, YFileMode::Create);
    StoreDefinition(file);
    file.Close();
}

// The tables follow from the definition alone, so the former one brings them all back.
void YBaseStyle::Apply(const std::function<void()>& change)
{
    // The pointer to the former definition is not enough to go back: LoadConfiguration writes
    // colours and zoom into the index of the archive in use, so their former values are kept
    // apart. Storing them throws when no definition is loaded yet, before anything has changed.
    YXMLItem formerChoice;
    YBaseStyle::StoreConfiguration(formerChoice);
    const std::shared_ptr<YResourceArchive> formerDefinition = definition;
    const YString formerName = styleName;
    try {
        change();
        LoadFromXml(windows);
    } catch (...) {
        // The archive must be back before the former choice is written, because LoadConfiguration
        // writes into whichever definition is current. LoadFromXml then refills the tables from
        // it.
        definition = formerDefinition;
        styleName = formerName;
        YBaseStyle::LoadConfiguration(formerChoice);
        LoadFromXml(windows);
        throw;
    }
    // Windows hear of the change only after the tables are complete. A style that serves no
    // windows has nobody to tell.
    if (windows) {
        PropagateStyleChange(*windows, *this);
    }
}

void YBaseStyle::LoadDefinition(YStream& stream)
{
    // Reading into a new archive keeps the current definition untouched when Read throws.
    // FindStyleDefinition counts on that when it moves on to the next place.
    auto archive = std::make_shared<YResourceArchive>();
    archive->Read(stream);
    definition = std::move(archive);
}

void YBaseStyle::LoadBuiltInDefinition()
{
    YMemoryStream bytes;
    bytes.Attach(kBuiltInStyle, kBuiltInStyleSize);
    auto archive = std::make_shared<YResourceArchive>();
    archive->ReadFromMemory(bytes);
    definition = std::move(archive);
}

// Looks in the module's own resources first, then for a file beside the module, and last takes the
// built-in definition. A resource that fails with a YException is passed over, but a file that
// exists and cannot be read lets its exception out.
void YBaseStyle::FindStyleDefinition()
{
    YModule& module = GetModuleInstance();
    if (YResourceArchive::Resource* const resource = module.GetResources().FindResource("ystyle")) {
        try {
            return LoadDefinition(resource->OpenStream());
        } catch (const YException&) {
            // The next place may have a whole one.
        }
    }
    const YString path = JoinPath(GetDirectoryPart(module.GetPath()), "ystyle.yrf");
    if (!FileExists(path)) {
        return LoadBuiltInDefinition();
    }
    YStdFileStream file(path, YFileMode::Read);
    LoadDefinition(file);
}

void YBaseStyle::StoreDefinition(YStream& stream) { GetStyleDefinition().Write(stream); }

YResourceArchive& YBaseStyle::GetStyleDefinition() const
{
    if (!definition) {
        throw TranslatedError(YErrorKind::General, "Style resources have not been loaded.");
    }
    return *definition;
}

// Changes the definition's index, not the tables, so LoadFromXml has to follow. A main colour
// missing from the configuration keeps its present value, whereas a missing zoom factor is written
// as 1.
void YBaseStyle::LoadConfiguration(YXMLItem& configuration)
{
    YXMLItem& root = GetStyleDefinition().GetIndex();
    for (size_t i = 0; i < mainColors.size(); ++i) {
        const YString name = GetMainColorName(i);
        if (const YString* const color = configuration.FindAttribute(name)) {
            root.SetAttribute(name, *color);
        }
    }
    WriteZoom(root, ReadZoom(configuration));
}

void YBaseStyle::StoreConfiguration(YXMLItem& configuration)
{
    const YXMLItem& root = GetStyleDefinition().GetIndex();
    for (size_t i = 0; i < mainColors.size(); ++i) {
        const YString name = GetMainColorName(i);
        // The definition's own text goes first; the colour in the table stands in where the root
        // has no such attribute.
        configuration.SetAttribute(name, root.GetAttribute(name, ColorToHexText(mainColors[i])));
    }
    WriteZoom(configuration, zoom);
}

bool YBaseStyle::ShowConfigurationWindow(YControl* owner)
{
    return YBaseStyleConfiguration(owner, *this).Run();
}

void PropagateStyleChange(YWindows& windows, const YStyle& style)
{
    // By index: laying out runs the windows' own code, which may make or delete other windows.
    for (int32_t i = 0; i < windows.windows.GetCount(); ++i) {
        YControl& window = *windows.windows[i];
        // Compares addresses: a window with another style object is left alone, even if that
        // object has equal contents.
        if (&window.GetStyle() == &style) {
            const YWindowLock lock(window);
            window.OnStyleChanged();
        }
    }
    // The style's cursor images may have been replaced as well.
    windows.UpdateCursor();
}
