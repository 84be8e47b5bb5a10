#pragma once

#include "gui/window/YControl.h"

class YEqualizerBase;
class YStream;

// Copies one band of an equalizer to the clipboard or a file and back, through buttons in a control's
// caption. It must not outlive that control. What cannot be read whole changes nothing.
class YBandClipboardManager : public YEventTarget {
public:
    YBandClipboardManager(YControl& window, YEqualizerBase& equalizer, int32_t band)
        : window(window)
        , equalizer(equalizer)
        , band(band)
    {
    }

    struct Buttons {
        bool copyAndPaste = false;
        bool loadAndSave = false;
    };
    void CreateButtons(Buttons wanted);

    YEvent<YOnNotifyParams> OnChange; // posted when the band was replaced

private:
    template <auto handler> YCaptionButton& AddButton(const YString& name, YStdIcon icon);

    void OnCopy();
    void OnPaste();
    void OnLoad();
    void OnSave();

    void StoreBand(YXMLItem& document) const;
    bool LoadBand(YStream& source);

    YControl& window;
    YEqualizerBase& equalizer;
    const int32_t band;
};
