#pragma once

#include <cstdint>

class YMultiParameter;

// What a user can do with the banks of a multiparameter. The targets follow at once. A bank that does not
// exist changes nothing.

void LoadBank(YMultiParameter& multiParameter, int32_t bank); // turns the knob there
void SaveBank(YMultiParameter& multiParameter, int32_t bank); // from the present values of the targets
void RandomizeBank(YMultiParameter& multiParameter, int32_t bank); // the rest of the plug-in stays as it is
void MoveBank(YMultiParameter& multiParameter, int32_t from, int32_t to);
void ReverseBanks(YMultiParameter& multiParameter);

enum class YSortOrder { Up, Down };
void SortBanks(YMultiParameter& multiParameter, int32_t targetIndex, YSortOrder order); // by one target

// How far the knob is at each bank, from 0 to 255. Takes an array of the most banks there can be.
void GetBankLevels(const YMultiParameter& multiParameter, uint8_t* levels);

// Whoever shows the work of LevelBanks, which takes some seconds for each bank.
class YBankLeveling {
public:
    static constexpr int32_t kStepsPerBank = 40;

    virtual void OnStep() = 0; // an exception ends the work, and passes on
    virtual void Wait(int32_t milliseconds) = 0; // while the sound plays

protected:
    ~YBankLeveling() = default;
};

// Makes all banks equally loud: the gain compensation measures each one, and the output gain, which should be
// a target, takes its correction.
void LevelBanks(YMultiParameter& multiParameter, YBankLeveling& observer);
