/*
 * Keeps settings as attributes of two XML files in the user data folders: one shared by all
 * plugins, one for the product. Getters read the whole file at each call and fall back to a
 * default, while setters read, change and write it back inside one YFileChange. The state met
 * while reading travels to the write, which refuses to replace a file that could not be read and
 * first copies a damaged one. So getters survive a bad file, but setters may throw. TabletMode is
 * the one setting also held in memory.
 */
#include "io/Configuration.h"

#include "core/files/Paths.h"
#include "core/files/SystemFolders.h"
#include "core/files/YFile.h"
#include "core/text/NumberText.h"
#include "core/text/TextComparison.h"
#include "core/text/Translation.h"
#include "core/text/YTextScanner.h"
#include "io/YConfiguredPlugin.h"
#include "io/module/Module.h"
#include "io/streams/YFileChange.h"
#include "io/streams/YStdFileStream.h"
#include "io/xml/XMLDocuments.h"
#include "io/xml/YStoreContext.h"

#include <algorithm>

// Indexed by the value of YEditorMode, both when a mode is written and when its name is parsed, so
// the order must follow the enumeration. Changed names would no longer match files already
// written.
static constexpr const char* kEditorModeNames[] = {"Sliders", "Knobs", "Buttons"};

YSharedValue<bool> TabletMode = false;

// Does not let a YException out: the result tells what was met, and the log has the reason. The
// item is usable in each case, if perhaps empty. The path comes as a function so that a failure to
// find it is caught here too.
static YConfigurationFile ReadConfiguration(YString (*getPath)(), YXMLItem& item)
{
    YConfigurationFile met = YConfigurationFile::Read;
    try {
        const YString path = getPath();
        if (IsFileMissing(path)) {
            met = YConfigurationFile::Missing;
        } else {
            YStdFileStream file(path, YFileMode::Read);
            // A parsing failure is caught apart from other ones, as it suggests a damaged file.
            // CheckRead afterwards can still throw to the outer handler, which turns Damaged into
            // Unreadable: bad content due to a failed read must not count as a damaged file.
            try {
                ReadXMLFromStream(item, file);
            } catch (const YException& failure) {
                WriteToLog("ReadConfiguration", failure.GetMessage());
                met = YConfigurationFile::Damaged;
            }
            file.CheckRead();
        }
    } catch (const YException& failure) {
        WriteToLog("ReadConfiguration", failure.GetMessage());
        met = YConfigurationFile::Unreadable;
    }
    // Set last, since reading may have given the item another name or none.
    item.SetName("Configuration");
    return met;
}

static void WriteConfiguration(const YString& path, YXMLItem& item, YConfigurationFile met)
{
    // The file may hold good settings that just could not be read now. Writing would replace them
    // with little more than the one changed value.
    if (met == YConfigurationFile::Unreadable) {
        throw TranslatedError(
            YErrorKind::StreamData, "Error reading from file \"{0}\".", ToMachinePath(path));
    }
    CreatePath(GetDirectoryPart(path));
    if (met == YConfigurationFile::Damaged) { // a copy: the file itself stays until the new one is whole
        // A failure while copying throws before WriteXMLFile is reached, so the damaged file is
        // not replaced without a copy. A former .bak is overwritten.
        YStdFileStream damaged(path, YFileMode::Read);
        YStdFileStream kept(path + ".bak", YFileMode::Create);
        damaged.CopyTo(kept);
        kept.Close();
    }
    item.SetName("Configuration");
    WriteXMLFile(item, path);
}

YString GetAllPluginsConfigurationPath()
{
    return JoinPath(GetSystemFolder(YSystemFolder::UserData), "YPluginConfiguration.xml");
}

YConfigurationFile ReadAllPluginsConfiguration(YXMLItem& item)
{
    return ReadConfiguration(GetAllPluginsConfigurationPath, item);
}

void WriteAllPluginsConfiguration(YXMLItem& item, YConfigurationFile met)
{
    WriteConfiguration(GetAllPluginsConfigurationPath(), item, met);
}

YString GetProductConfigurationPath()
{
    return JoinPath(GetModuleInstance().GetUserDataFolder(), "GlobalConfiguration.xml");
}

YConfigurationFile ReadProductConfiguration(YXMLItem& item)
{
    return ReadConfiguration(GetProductConfigurationPath, item);
}

void WriteProductConfiguration(YXMLItem& item, YConfigurationFile met)
{
    WriteConfiguration(GetProductConfigurationPath(), item, met);
}

template <typename Change> static void ChangeAllPluginsConfiguration(const Change& change)
{
    // Stands before the read and lives until after the write, so the whole read, change and write
    // lie within its scope.
    const YFileChange fileChange(GetAllPluginsConfigurationPath());
    YXMLItem item;
    // The result has to be handed on to the write. If the file is unreadable, the change is still
    // applied to the item, and then the write throws.
    const YConfigurationFile met = ReadAllPluginsConfiguration(item);
    change(item);
    WriteAllPluginsConfiguration(item, met);
}

template <typename Change> static void ChangeProductConfiguration(const Change& change)
{
    // The same sequence as for the shared file, on the product's own one.
    const YFileChange fileChange(GetProductConfigurationPath());
    YXMLItem item;
    const YConfigurationFile met = ReadProductConfiguration(item);
    change(item);
    WriteProductConfiguration(item, met);
}

// Settings count by the low byte of their number.
static bool ParseSwitch(const YString& text) { return static_cast<uint8_t>(StringToInteger(text)) != 0; }

static YString GetAllPluginsText(const YString& key, const YString& defaultValue = {})
{
    YXMLItem item;
    // The result is ignored on purpose of reading alone: with a missing file the item has no
    // attributes and the default is returned.
    ReadAllPluginsConfiguration(item);
    return item.GetAttribute(key, defaultValue);
}

static bool GetAllPluginsSwitch(const YString& key, bool defaultValue)
{
    // The default goes through the same parsing as a stored text. By the low byte "1" and "257"
    // are on, "0" and "256" are off.
    return ParseSwitch(GetAllPluginsText(key, defaultValue ? "1" : "0"));
}

static void SetAllPluginsSwitch(const YString& key, bool value)
{
    ChangeAllPluginsConfiguration([&](YXMLItem& item) { item.SetIntAttribute(key, value ? 1 : 0); });
}

bool GetSurroundSetting() { return GetAllPluginsSwitch("Surround", false); }

void SetSurroundSetting(bool enabled) { SetAllPluginsSwitch("Surround", enabled); }

bool IsConfirmationEnabled() { return GetAllPluginsSwitch("ConfirmationEnabled", true); }

void SetConfirmationEnabled(bool enabled) { SetAllPluginsSwitch("ConfirmationEnabled", enabled); }

bool IsOnlinePresetExchangeEnabled() { return GetAllPluginsSwitch("OnlinePresetExchange", false); }

void SetOnlinePresetExchangeEnabled(bool enabled) { SetAllPluginsSwitch("OnlinePresetExchange", enabled); }

YString GetWebServiceHost() { return GetAllPluginsText("WebServiceHost"); }

YString GetSupportMailAddress() { return GetAllPluginsText("SupportMailAddress"); }

int32_t GetSubmissionMultiplier()
{
    // A missing entry gives 1, which leaves a product unchanged.
    return static_cast<int32_t>(StringToInteger(GetAllPluginsText("SubmissionMultiplier", "1")));
}

// The present value is the default, so a file without the entry leaves TabletMode as it was.
void LoadTabletMode() { TabletMode = GetAllPluginsSwitch("TabletMode", TabletMode); }

void StoreTabletMode() { SetAllPluginsSwitch("TabletMode", TabletMode); }

static YString GetSizeKey(const YConfiguredPlugin& plugin)
{
    // The plugin's name is part of the key, so several plugins can keep their sizes in the one
    // product file.
    return YString("DefaultSize") + plugin.GetCompactName();
}

YEditorSize GetDefaultSize(const YConfiguredPlugin& plugin)
{
    YXMLItem item;
    ReadProductConfiguration(item);
    YEditorSize size = ParseEditorSize(item.GetAttribute(GetSizeKey(plugin)));
    // Without a GUI root there is no work area to ask for, and the stored width is returned as it
    // is. With a work area 1920 wide a stored width of 2000 becomes 1888, while 1200 stays. The
    // height is not limited.
    if (GUIRoot) {
        constexpr int32_t kWindowFrame = 32;
        size.width = std::min(size.width, GUIRoot->GetWorkAreaWidth() - kWindowFrame);
    }
    return size;
}

void SetDefaultSize(const YConfiguredPlugin& plugin, const YEditorSize& size)
{
    ChangeProductConfiguration(
        [&](YXMLItem& item) { item.SetAttribute(GetSizeKey(plugin), PointToText(size.width, size.height)); });
}

void StoreEditorSizeAsDefault(const YConfiguredPlugin& plugin)
{
    YEditorSize size;
    // A plugin that gives no size leaves the stored default untouched.
    if (plugin.GetEditorSize(size)) {
        SetDefaultSize(plugin, size);
    }
}

void RemoveDefaultSize(const YConfiguredPlugin& plugin)
{
    ChangeProductConfiguration([&](YXMLItem& item) { item.RemoveAttribute(GetSizeKey(plugin)); });
}

YEditorMode GetEditorMode(const YConfiguredPlugin& plugin)
{
    YXMLItem item;
    ReadProductConfiguration(item);
    // An absent entry and an unknown name differ: the first gives the plugin's own default, the
    // second Sliders, from ParseEditorMode.
    const YString* const name = item.FindAttribute("EditorMode");
    return name ? ParseEditorMode(*name) : plugin.GetDefaultEditorMode();
}

void SetEditorMode(YEditorMode mode)
{
    ChangeProductConfiguration([&](YXMLItem& item) {
        // The mode is an index into the names, so it must be 0, 1 or 2.
        item.SetAttribute("EditorMode", kEditorModeNames[static_cast<int32_t>(mode)]);
    });
}

// "DefaultSettings" has the second one when a number of bands was chosen after them.
static constexpr char kDefaultBandCount[] = "DefaultBandCount";
static constexpr char kBandCountIsNewer[] = "BandCountIsNewer";

void StoreDefaultSettings(YConfiguredPlugin& plugin)
{
    // Stored into a separate document before the configuration is opened, so a failure here leaves
    // the file as it was.
    YStoreDocument settings(YStoreMode::Store, "Settings");
    if (!plugin.Store(settings)) { // the former ones are better than half of these
        throw TranslatedError(YErrorKind::General, "Could not store the settings.");
    }
    ChangeProductConfiguration([&](YXMLItem& item) {
        YXMLItem& stored = item.GetOrAddSubItem("DefaultSettings");
        // These settings are now newer than any band count chosen before, so the mark goes.
        // SetDefaultBandCount puts it back.
        stored.RemoveAttribute(kBandCountIsNewer);
        stored.SetCompressedXML(settings.root, true);
        if (const YString* const count = settings.root.FindAttribute("BandCount")) {
            item.SetAttribute(kDefaultBandCount, *count); // the settings window shows what new instances get
        }
    });
}

static int64_t GetProductNumber(const YString& key, const YString& defaultValue)
{
    YXMLItem item;
    ReadProductConfiguration(item);
    return StringToInteger(item.GetAttribute(key, defaultValue));
}

bool GetAutomationCompatibilityMode() { return GetProductNumber("AutomationCompatibilityMode", "1") != 0; }

void SetAutomationCompatibilityMode(bool enabled)
{
    ChangeProductConfiguration(
        [&](YXMLItem& item) { item.SetIntAttribute("AutomationCompatibilityMode", enabled); });
}

int32_t GetDefaultBandCount() { return static_cast<int32_t>(GetProductNumber(kDefaultBandCount, "1")); }

void SetDefaultBandCount(int32_t count)
{
    ChangeProductConfiguration([&](YXMLItem& item) {
        item.SetIntAttribute(kDefaultBandCount, count);
        // Without stored settings there is nothing the count could be newer than, so no mark is
        // set. Storing settings with 4 bands and then choosing 6 leaves DefaultBandCount at 6 with
        // the mark set; storing settings again removes it.
        if (YXMLItem* const settings = item.FindSubItem("DefaultSettings")) {
            settings->SetIntAttribute(kBandCountIsNewer, 1);
        }
    });
}

bool IsDefaultBandCountNewer()
{
    YXMLItem item;
    ReadProductConfiguration(item);
    YXMLItem* const settings = item.FindSubItem("DefaultSettings");
    // The presence of the mark decides, not its value.
    return settings && settings->HasAttribute(kBandCountIsNewer);
}

YEditorSize ParseEditorSize(const YString& text)
{
    YEditorSize size;
    // Takes both separators: "800,600" and "800;600" give the same size. A comma anywhere in the
    // text selects the first form.
    YTextScanner fields = ScanFormattedText(text.Find(u',') >= 0 ? "{0},{1}" : "{0};{1}", text);
    fields.ReadArgument(size.width);
    fields.ReadArgument(size.height);
    return size;
}

YEditorMode ParseEditorMode(const YString& text)
{
    // The limit is the number of names in kEditorModeNames and has to grow with it. Case does not
    // matter: "knobs" matches index 1. A text that matches none gives Sliders.
    for (int32_t i = 0; i < 3; ++i) {
        if (CompareNoCase(text, kEditorModeNames[i]) == 0) {
            return static_cast<YEditorMode>(i);
        }
    }
    return YEditorMode::Sliders;
}
