#pragma once

#include "core/text/YString.h"
#include "core/threads/YSharedValue.h"
#include "io/YEditorMode.h"
#include "io/YEditorSize.h"

class YConfiguredPlugin;
class YXMLItem;

// The user's settings: one file for all of the maker's plug-ins, one for this product. Every access reads the
// whole file, and a change writes it back.

// What reading met, for whoever writes back: a file that could not be read is not written over, and one that
// is no document is kept under its name with ".bak".
enum class YConfigurationFile { Missing, Read, Damaged, Unreadable };

// Reading never throws: the item holds what could be read.
YString GetAllPluginsConfigurationPath();
YConfigurationFile ReadAllPluginsConfiguration(YXMLItem& item);
void WriteAllPluginsConfiguration(YXMLItem& item, YConfigurationFile met);
YString GetProductConfigurationPath();
YConfigurationFile ReadProductConfiguration(YXMLItem& item);
void WriteProductConfiguration(YXMLItem& item, YConfigurationFile met);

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
