/*
 * Puts settings on the clipboard as XML, under one registered format, and reads them back. Reading
 * tolerates foreign content, then judges by the items and attributes it finds whose settings they
 * are, and compares that with what the caller wants.
 */
#include "adapter/multiband/SettingsClipboard.h"

#include "adapter/StoredSettings.h"
#include "core/Clipboard.h"
#include "core/text/Translation.h"
#include "io/xml/XMLDocuments.h"

static int32_t GetFormat() { return RegisterClipboardFormatName("YAudioPluginSettings"); }

void CopySettings(const YXMLItem& settings) { CopyXMLToClipboard(GetFormat(), settings); }

// Those of the plug-in also hold its modulators. They may lack bands: early versions had but one effect.
static bool IsOfPlugin(YXMLItem& settings)
{
    return settings.HasSubItem("band0") || settings.HasSubItem("LFOs");
}

static bool HasParameters(const YXMLItem& settings)
{
    // The answer is the place of the match, so 0 means that the name begins with "parameter".
    return std::ranges::any_of(settings.GetAttributes(),
        [](const YAttribute* attribute) { return attribute->name.FindNoCase("parameter") == 0; });
}

bool ReadCopiedSettings(YCopiedSettings wanted, YXMLItem& settings)
{
    const bool isRead = StoreGuarded("ReadCopiedSettings", // the clipboard may hold anything
        [&] { ReadXMLFromClipboard(GetFormat(), settings); });
    const bool isOfPlugin = IsOfPlugin(settings);
    if (!isRead || (!isOfPlugin && !HasParameters(settings))) {
        return false;
    }
    // Settings with "LFOs" where OfBand is wanted give true != false, and throw. This comes after
    // the check above, so unknown content is never reported as the wrong kind.
    if (isOfPlugin != (wanted == YCopiedSettings::OfPlugin)) {
        throw TranslatedError(YErrorKind::General,
            isOfPlugin ? "The clipboard holds the settings of the whole plugin. Paste them with the button "
                         "below the slots A to H."
                       : "The clipboard holds the settings of one band. Paste them with the button of a "
                         "band.");
    }
    return true;
}
