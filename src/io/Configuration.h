#pragma once

#include "core/text/YString.h"
#include "core/threads/YSharedValue.h"

class YXMLItem;
struct YStoreContext;

// The user's settings: one file for all of the maker's plug-ins, one for this product. Every access reads the
// whole file, and a change writes it back.

enum class YEditorMode : int32_t { Sliders, Knobs, Buttons };
struct YEditorSize {
    int32_t width = 0;
    int32_t height = 0;

    bool operator==(const YEditorSize&) const = default;
};

// What the configuration asks of a plug-in.
class YConfiguredPlugin {
public:
    virtual YString GetCompactName() const = 0; // without blanks
    virtual YEditorMode GetDefaultEditorMode() const = 0;
    virtual bool GetEditorSize(YEditorSize& size) const = 0; // false without an editor
    virtual bool Store(const YStoreContext& context) = 0; // false when it broke off

protected:
    ~YConfiguredPlugin() = default;
};

// What reading met, for whoever writes back: a file that could not be read is not written over, and one that
// is no document is kept under its name with ".bak".
enum class YConfigurationFile { Missing, Read, Damaged, Unreadable };

// Reading never throws: the item holds what could be read.
YString GetPluginConfigurationPath();
YConfigurationFile ReadPluginConfiguration(YXMLItem& item);
void WritePluginConfiguration(YXMLItem& item, YConfigurationFile met);
YString GetGlobalConfigurationPath();
YConfigurationFile ReadGlobalConfiguration(YXMLItem& item);
void WriteGlobalConfiguration(YXMLItem& item, YConfigurationFile met);

// For all of the maker's plug-ins
bool GetSurroundSetting();
void SetSurroundSetting(bool enabled);
bool IsConfirmationEnabled();
void SetConfirmationEnabled(bool enabled);
bool IsOnlinePresetExchangeEnabled();
void SetOnlinePresetExchangeEnabled(bool enabled);
YString GetWebServiceHost(); // "host" or "host:port"; empty by default
YString GetSupportMailAddress(); // empty by default
int32_t GetSubmissionMultiplier(); // the service knows it too

extern YSharedValue<bool> TabletMode; // controls then leave the mouse pointer alone
void LoadTabletMode();
void StoreTabletMode();

// For this product
YEditorSize GetDefaultSize(const YConfiguredPlugin& plugin); // 0 by 0 when none is stored
void SetDefaultSize(const YConfiguredPlugin& plugin, const YEditorSize& size);
void StoreEditorSizeAsDefault(const YConfiguredPlugin& plugin);
void RemoveDefaultSize(const YConfiguredPlugin& plugin);
YEditorMode GetEditorMode(const YConfiguredPlugin& plugin);
void SetEditorMode(YEditorMode mode);
void StoreDefaultSettings(YConfiguredPlugin& plugin);
bool GetAutomationCompatibilityMode();
void SetAutomationCompatibilityMode(bool enabled);
int32_t GetDefaultBandCount(); // any number
void SetDefaultBandCount(int32_t count);
bool IsDefaultBandCountNewer(); // than the default settings, which have a number of their own

YEditorSize ParseEditorSize(const YString& text); // "900,500" or "900;500"
YEditorMode ParseEditorMode(const YString& text); // Sliders for an unknown name

// The sound files that file dialogs offer.
inline constexpr char AudioExtensionList[] = "wav;mp3;flac";
