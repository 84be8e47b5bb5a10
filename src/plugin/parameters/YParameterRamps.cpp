/*
 * Spreads a parameter change over a block by setting the old value again and stepping it towards
 * the new one. Rebuild collects the parameters; Begin then compares each with its value at the end
 * of the last block, Advance steps those that differ, and End puts them on their targets.
 * `previous` carries the result over to the next Begin, and Skip renews it when a block has no
 * ramps.
 */
#include "plugin/parameters/YParameterRamps.h"

#include "plugin/parameters/AutomationAdapter.h"

#include <cmath>

void YParameterRamps::Ramp::MoveTo(double value)
{
    current = value;
    adapter->SetParameter(index, value, YParameterChange::Silent);
    // Read back rather than assumed, since the adapter may answer a slightly different value than
    // it was given, which EndIfOvertaken would take for somebody's edit.
    lastRead = adapter->GetParameter(index);
}

void YParameterRamps::Ramp::EndIfOvertaken()
{
    if (!moves) {
        return;
    }
    const double value = adapter->GetParameter(index);
    if (value != lastRead) {
        adapter->SetInterpolation(index, false);
        target = value;
        moves = false;
    }
}

void YParameterRamps::Rebuild()
{
    ramps.Clear();
    for (YAudioPlugin::AutomationAdapter* adapter : plugin.GetAutomationAdapters()) {
        for (int32_t i = 0; i < adapter->count; ++i) {
            if (adapter->CanInterpolate(i)) {
                ramps.Add({adapter, i, adapter->GetParameter(i)});
            }
        }
    }
}

bool YParameterRamps::Begin(int32_t count)
{
    if (isFirstBlock) {
        Skip();
        return false;
    }
    bool anyMoves = false;
    for (Ramp& ramp : ramps) {
        ramp.target = ramp.adapter->GetParameter(ramp.index);
        ramp.moves = std::abs(ramp.target - ramp.previous) > 1e-5;
        anyMoves |= ramp.moves;
    }
    if (!anyMoves) {
        return false;
    }
    for (Ramp& ramp : ramps) {
        if (ramp.moves) {
            // A change from 0.2 to 0.6 over a count of 400 gives 0.001, so an Advance by 100 moves
            // it by 0.1. The count must not be 0.
            ramp.step = (ramp.target - ramp.previous) / count;
            ramp.adapter->SetInterpolation(ramp.index, true);
            ramp.MoveTo(ramp.previous);
        }
    }
    plugin.OnParametersChanged();
    return true;
}

void YParameterRamps::Advance(int32_t count)
{
    for (Ramp& ramp : ramps) {
        ramp.EndIfOvertaken();
        if (ramp.moves) {
            ramp.MoveTo(ramp.current + count * ramp.step);
        }
    }
    plugin.OnParametersChanged();
}

void YParameterRamps::End()
{
    for (Ramp& ramp : ramps) {
        ramp.EndIfOvertaken();
        ramp.previous = ramp.target;
        if (ramp.moves) {
            ramp.MoveTo(ramp.target); // first: one that interpolates keeps a newer value aside
            ramp.adapter->SetInterpolation(ramp.index, false);
        }
    }
    plugin.OnParametersChanged();
}

void YParameterRamps::Skip()
{
    isFirstBlock = false;
    for (Ramp& ramp : ramps) {
        ramp.previous = ramp.adapter->GetParameter(ramp.index);
    }
}
