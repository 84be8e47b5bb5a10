#pragma once

#include "vst3/IEditController.h"

#include <memory>
#include <mutex>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace Steinberg::Vst {

// Base of an edit controller: keeps the list of parameters with their values and texts, and the host's
// handler. It is a part of a larger object, which counts the references, is initialised and stores the state.
class EditControllerEx1 : public IEditController {
public:
    Result setComponentState(IBStream* state) override;

    int32_t getParameterCount() override;
    Result getParameterInfo(int32_t index, ParameterInfo& info) override;
    // "On" or "Off" for a parameter of two states, else the number.
    Result getParamStringByValue(uint32_t id, double value, char16_t* text) override;
    Result getParamValueByString(uint32_t id, char16_t* text, double& value) override;
    // Plain values are the normalised ones.
    double normalizedParamToPlain(uint32_t id, double value) override;
    double plainParamToNormalized(uint32_t id, double value) override;
    double getParamNormalized(uint32_t id) override;
    Result setParamNormalized(uint32_t id, double value) override;

    Result setComponentHandler(IComponentHandler* handler) override;
    IPlugView* createView(const char* name) override;

protected:
    ~EditControllerEx1() = default;

    // The flags are those of ParameterInfo.
    void addParameter(
        uint32_t id, std::u16string_view title, int32_t stepCount, double defaultValue, int32_t flags);
    void removeParameters();

    // Null when the host gave none. It may replace or clear its handler while another thread reports a
    // change.
    std::shared_ptr<IComponentHandler> getComponentHandler() const;

    // Tells the host whether there is something to save. False when its handler can't take it.
    Result setDirty(bool state);

private:
    struct Value {
        double normalized;
        bool hasTwoStates;
    };

    mutable std::mutex handlerLock;
    std::shared_ptr<IComponentHandler> componentHandler; // holds one reference
    std::vector<ParameterInfo> parameters;
    std::unordered_map<uint32_t, Value> values;
};

} // namespace Steinberg::Vst
