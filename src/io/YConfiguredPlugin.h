#pragma once

#include "core/text/YString.h"
#include "io/YEditorMode.h"
#include "io/YEditorSize.h"

struct YStoreContext;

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
