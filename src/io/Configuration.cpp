#include "io/Configuration.h"

#include "core/files/Paths.h"
#include "core/files/SystemFolders.h"
#include "core/files/YFile.h"
#include "core/text/NumberText.h"
#include "core/text/TextComparison.h"
#include "core/text/Translation.h"
#include "core/text/YTextScanner.h"
#include "io/module/Module.h"
#include "io/streams/YFileChange.h"
#include "io/streams/YStdFileStream.h"
#include "io/xml/XMLDocuments.h"
#include "io/xml/YStoreContext.h"

#include <algorithm>

static constexpr const char* kEditorModeNames[] = {"Sliders", "Knobs", "Buttons"};

YSharedValue<bool> TabletMode = false;

static YConfigurationFile ReadConfiguration(YString (*getPath)(), YXMLItem& item)
{
    YConfigurationFile met = YConfigurationFile::Read;
    try {
        const YString path = getPath();
        if (IsFileMissing(path)) {
            met = YConfigurationFile::Missing;
        } else {
            YStdFileStream file(path, YFileMode::Read);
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
    item.SetName("Configuration");
    return met;
}

static void WriteConfiguration(const YString& path, YXMLItem& item, YConfigurationFile met)
{
    if (met == YConfigurationFile::Unreadable) {
        throw TranslatedError(
            YErrorKind::StreamData, "Error reading from file \"{0}\".", ToMachinePath(path));
    }
    CreatePath(GetDirectoryPart(path));
    if (met == YConfigurationFile::Damaged) { // a copy: the file itself stays until the new one is whole
        YStdFileStream damaged(path, YFileMode::Read);
        YStdFileStream kept(path + ".bak", YFileMode::Create);
        damaged.CopyTo(kept);
        kept.Close();
    }
    item.SetName("Configuration");
    WriteXMLFile(item, path);
}

YString GetPluginConfigurationPath()
{
    return JoinPath(GetSystemFolder(YSystemFolder::UserData), "YPluginConfiguration.xml");
}

YConfigurationFile ReadPluginConfiguration(YXMLItem& item)
{
    return ReadConfiguration(GetPluginConfigurationPath, item);
}

void WritePluginConfiguration(YXMLItem& item, YConfigurationFile met)
{
    WriteConfiguration(GetPluginConfigurationPath(), item, met);
}

YString GetGlobalConfigurationPath()
{
    return JoinPath(GetModuleInstance().GetUserDataFolder(), "GlobalConfiguration.xml");
}

YConfigurationFile ReadGlobalConfiguration(YXMLItem& item)
{
    return ReadConfiguration(GetGlobalConfigurationPath, item);
}

void WriteGlobalConfiguration(YXMLItem& item, YConfigurationFile met)
{
    WriteConfiguration(GetGlobalConfigurationPath(), item, met);
}

template <typename Change> static void ChangePluginConfiguration(const Change& change)
{
    const YFileChange fileChange(GetPluginConfigurationPath());
    YXMLItem item;
    const YConfigurationFile met = ReadPluginConfiguration(item);
    change(item);
    WritePluginConfiguration(item, met);
}

template <typename Change> static void ChangeGlobalConfiguration(const Change& change)
{
    const YFileChange fileChange(GetGlobalConfigurationPath());
    YXMLItem item;
    const YConfigurationFile met = ReadGlobalConfiguration(item);
    change(item);
    WriteGlobalConfiguration(item, met);
}

// Settings count by the low byte of their number.
static bool ParseSwitch(const YString& text) { return static_cast<uint8_t>(StringToInteger(text)) != 0; }

static YString GetPluginText(const YString& key, const YString& defaultValue = {})
{
    YXMLItem item;
    ReadPluginConfiguration(item);
    return item.GetAttribute(key, defaultValue);
}

static bool GetPluginSwitch(const YString& key, bool defaultValue)
{
    return ParseSwitch(GetPluginText(key, defaultValue ? "1" : "0"));
}

static void SetPluginSwitch(const YString& key, bool value)
{
    ChangePluginConfiguration([&](YXMLItem& item) { item.SetIntAttribute(key, value ? 1 : 0); });
}

bool GetSurroundSetting() { return GetPluginSwitch("Surround", false); }

void SetSurroundSetting(bool enabled) { SetPluginSwitch("Surround", enabled); }

bool IsConfirmationEnabled() { return GetPluginSwitch("ConfirmationEnabled", true); }

void SetConfirmationEnabled(bool enabled) { SetPluginSwitch("ConfirmationEnabled", enabled); }

bool IsOnlinePresetExchangeEnabled() { return GetPluginSwitch("OnlinePresetExchange", false); }

void SetOnlinePresetExchangeEnabled(bool enabled) { SetPluginSwitch("OnlinePresetExchange", enabled); }

YString GetWebServiceHost() { return GetPluginText("WebServiceHost"); }

YString GetSupportMailAddress() { return GetPluginText("SupportMailAddress"); }

int32_t GetSubmissionMultiplier()
{
    return static_cast<int32_t>(StringToInteger(GetPluginText("SubmissionMultiplier", "1")));
}

void LoadTabletMode() { TabletMode = GetPluginSwitch("TabletMode", TabletMode); }

void StoreTabletMode() { SetPluginSwitch("TabletMode", TabletMode); }

static YString GetSizeKey(const YConfiguredPlugin& plugin)
{
    return YString("DefaultSize") + plugin.GetCompactName();
}

YEditorSize GetDefaultSize(const YConfiguredPlugin& plugin)
{
    YXMLItem item;
    ReadGlobalConfiguration(item);
    YEditorSize size = ParseEditorSize(item.GetAttribute(GetSizeKey(plugin)));
    if (GUIRoot) {
        constexpr int32_t kWindowFrame = 32;
        size.width = std::min(size.width, GUIRoot->GetWorkAreaWidth() - kWindowFrame);
    }
    return size;
}

void SetDefaultSize(const YConfiguredPlugin& plugin, const YEditorSize& size)
{
    ChangeGlobalConfiguration(
        [&](YXMLItem& item) { item.SetAttribute(GetSizeKey(plugin), PointToText(size.width, size.height)); });
}

void StoreEditorSizeAsDefault(const YConfiguredPlugin& plugin)
{
    YEditorSize size;
    if (plugin.GetEditorSize(size)) {
        SetDefaultSize(plugin, size);
    }
}

void RemoveDefaultSize(const YConfiguredPlugin& plugin)
{
    ChangeGlobalConfiguration([&](YXMLItem& item) { item.RemoveAttribute(GetSizeKey(plugin)); });
}

YEditorMode GetEditorMode(const YConfiguredPlugin& plugin)
{
    YXMLItem item;
    ReadGlobalConfiguration(item);
    return item.HasAttribute("EditorMode") ? ParseEditorMode(item.GetCachedAttribute())
                                           : plugin.GetDefaultEditorMode();
}

void SetEditorMode(YEditorMode mode)
{
    ChangeGlobalConfiguration([&](YXMLItem& item) {
        item.SetAttribute("EditorMode", kEditorModeNames[static_cast<int32_t>(mode)]);
    });
}

// "DefaultSettings" has the second one when a number of bands was chosen after them.
static constexpr char kDefaultBandCount[] = "DefaultBandCount";
static constexpr char kBandCountIsNewer[] = "BandCountIsNewer";

void StoreDefaultSettings(YConfiguredPlugin& plugin)
{
    YStoreDocument settings(YStoreMode::Store, "Settings");
    if (!plugin.Store(settings)) { // the former ones are better than half of these
        throw TranslatedError(YErrorKind::General, "Could not store the settings.");
    }
    ChangeGlobalConfiguration([&](YXMLItem& item) {
        YXMLItem& stored = item.GetOrAddSubItem("DefaultSettings");
        stored.RemoveAttribute(kBandCountIsNewer);
        stored.SetCompressedXML(settings.root, true);
        if (settings.root.HasAttribute("BandCount")) { // the settings window shows what new instances get
            item.SetAttribute(kDefaultBandCount, settings.root.GetCachedAttribute());
        }
    });
}

static int64_t GetGlobalNumber(const YString& key, const YString& defaultValue)
{
    YXMLItem item;
    ReadGlobalConfiguration(item);
    return StringToInteger(item.GetAttribute(key, defaultValue));
}

bool GetAutomationCompatibilityMode() { return GetGlobalNumber("AutomationCompatibilityMode", "1") != 0; }

void SetAutomationCompatibilityMode(bool enabled)
{
    ChangeGlobalConfiguration(
        [&](YXMLItem& item) { item.SetIntAttribute("AutomationCompatibilityMode", enabled); });
}

int32_t GetDefaultBandCount() { return static_cast<int32_t>(GetGlobalNumber(kDefaultBandCount, "1")); }

void SetDefaultBandCount(int32_t count)
{
    ChangeGlobalConfiguration([&](YXMLItem& item) {
        item.SetIntAttribute(kDefaultBandCount, count);
        if (YXMLItem* const settings = item.FindSubItem("DefaultSettings")) {
            settings->SetIntAttribute(kBandCountIsNewer, 1);
        }
    });
}

bool IsDefaultBandCountNewer()
{
    YXMLItem item;
    ReadGlobalConfiguration(item);
    YXMLItem* const settings = item.FindSubItem("DefaultSettings");
    return settings && settings->HasAttribute(kBandCountIsNewer);
}

YEditorSize ParseEditorSize(const YString& text)
{
    YEditorSize size;
    YTextScanner fields = ScanFormattedText(text.Find(u',') >= 0 ? "{0},{1}" : "{0};{1}", text);
    fields.ReadArgument(size.width);
    fields.ReadArgument(size.height);
    return size;
}

YEditorMode ParseEditorMode(const YString& text)
{
    for (int32_t i = 0; i < 3; ++i) {
        if (CompareNoCase(text, kEditorModeNames[i]) == 0) {
            return static_cast<YEditorMode>(i);
        }
    }
    return YEditorMode::Sliders;
}
