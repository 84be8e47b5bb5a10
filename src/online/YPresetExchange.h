#pragma once

#include "online/YWebRequest.h"
#include "presets/YPresetLibrary.h"

#include <set>

class YPresetManager;

// One exchange of presets with the web service: takes in what was published since the last one, then offers
// the user's own presets that were never offered. The caller carries the forms there and the replies back.
// The work is done on a copy; only its end changes the library, as it is by then.
class YPresetExchange {
public:
    // Throws for a library that cannot be read. The manager is not needed afterwards.
    explicit YPresetExchange(const YPresetManager& manager);

    // Null once the exchange is over.
    const YWebForm* GetNextForm() const { return nextForm ? &*nextForm : nullptr; }

    // Throws when the exchange has failed. A failure to receive is dated in the library, so that a service
    // that is gone is not tried each time.
    void HandleReply(const YWebReply& reply);

    int32_t GetAddedCount() const { return addedCount; }

private:
    void HandleReceived(const YWebReply& reply);
    bool ReadReceived(const std::string& digits);
    bool DropKnownPresets();
    void Store();

    const YString key;
    const YString date;
    YPresetLibrary library;
    YXMLItem received;
    int32_t nextIndex = 0;
    int32_t addedCount = 0;
    std::set<std::string> offered; // by their contents
    std::optional<YWebForm> nextForm;
    bool sending = false;
};

// Whether the manager has an address, the user wants exchanges, and the last one was long enough ago.
bool IsPresetExchangeDue(const YPresetManager& manager, const YXMLItem& libraryRoot);

[[noreturn]] void ThrowExchangeServerError();
