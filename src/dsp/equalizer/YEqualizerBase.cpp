/*
 * Sets the bands to their defaults, keeps them in range and moves the settings to and from XML.
 * The same methods store and load, as the mode in the context tells them. Loading begins with
 * defaults, overwrites them with what the document holds and limits the result. Nothing here calls
 * UpdateFilters, so the filters stay as they were.
 */
#include "dsp/equalizer/YEqualizerBase.h"

#include "core/Globals.h"
#include "core/text/NumberText.h"
#include "dsp/equalizer/BandTexts.h"
#include "io/xml/StoredNumbers.h"
#include "io/xml/ValueLists.h"
#include "values/StoredNames.h"

#include <algorithm>

using YAudioFilters::FilterType;

// Code that builds filters relies on these limits. An order of at most 9 and at most 16 harmonics
// keep the index i - 1 inside the array of switches and the sections of six bands within their
// cascade.
void YEqualizerBase::BandPoint::Clamp()
{
    x = std::clamp(x, LogFrequencyMin, LogFrequencyMax);
    y = std::clamp(y, -kHighestGain, kHighestGain);
    width = std::clamp(width, 0.0, 1.0);
    // Compares the numbers of the types, so an all-pass, which comes after the notch, becomes a
    // notch.
    type = std::clamp(type, FilterType::Peak, FilterType::Notch);
    order = std::clamp(order, 0, 9);
    harmonicsDepth = std::clamp(harmonicsDepth, -1.0, 1.0);
    harmonicsMaxCount = std::clamp(harmonicsMaxCount, 0, kHarmonicCount);
    harmonicsSemitones = std::clamp(harmonicsSemitones, 1.0, kMostSemitones);
}

YEqualizerBase::YEqualizerBase()
    : automationAdapter(*this)
{
    // UpdateFilters must not be called here: it is pure virtual, and the derived class does not
    // exist yet.
    ResetBands();
}

void YEqualizerBase::ResetBands()
{
    for (int32_t i = 0; i < kBandCount; ++i) {
        bands[i] = BandPoint();
        // Cuts the logarithmic axis into seven equal parts and puts a band on each of the six
        // inner borders, so none sits at an end.
        bands[i].x = LogFrequencyMin + (LogFrequencyMax - LogFrequencyMin) * (i + 1) / (kBandCount + 1);
        bands[i].enabled = i == 3;
    }
    bands[0].type = FilterType::LowShelf;
    bands[kBandCount - 1].type = FilterType::HighShelf;
}

// A cut at the end of the axis is off, which is what a missing attribute means.
static void StoreCutFrequency(
    const YStoreContext& context, const YString& name, double* logFrequency, double off)
{
    // Loading writes through the pointer, straight into the setting that the pointer's owner
    // keeps.
    if (logFrequency) {
        StoreNumber(context, name, *logFrequency, off);
        if (!context.IsStoring()) {
            *logFrequency = std::clamp(*logFrequency, LogFrequencyMin, LogFrequencyMax);
        }
    }
}

void YEqualizerBase::Store(const YStoreContext& context)
{
    // StoreBandList leaves a band alone when the document has no point for it. With four points,
    // the last two bands therefore stay off at their default places.
    if (!context.IsStoring()) {
        ResetBands();
        for (BandPoint& band : bands) {
            band.enabled = false;
        }
    }
    StoreBandList({context.mode, context.item->GetOrAddSubItem("Graph")});
    areas.Store({context.mode, context.item->GetOrAddSubItem("Areas")});
    StoreFlag(context, "AutoListenEnabled", autoListenEnabled);
    StoreCutFrequency(context, "HighPassF", highPassFrequency, LogFrequencyMin);
    StoreKeptName(context, "HighPassType", highPassType);
    StoreCutFrequency(context, "LowPassF", lowPassFrequency, LogFrequencyMax);
    StoreKeptName(context, "LowPassType", lowPassType);
}

void YEqualizerBase::StoreBandList(const YStoreContext& context)
{
    if (context.IsStoring()) {
        // Without this, storing twice into the same item would double the list.
        context.item->ReleaseSubItems();
        for (BandPoint& band : bands) {
            StoreBandPoint(band, {context.mode, context.item->AddSubItem("point")});
        }
        return;
    }
    // Points belong to bands by their position. Points after the sixth are not read.
    YXMLItemIterator items(*context.item, "point");
    for (BandPoint& band : bands) {
        if (YXMLItem* item = items.Next()) {
            StoreBandPoint(band, {context.mode, *item});
        }
    }
}

void StoreBandPoint(YEqualizerBase::BandPoint& band, const YStoreContext& context)
{
    YXMLItem& item = *context.item;
    StoreKeptNumber(context, "x", band.x);
    StoreKeptNumber(context, "y", band.y);
    StoreFlag(context, "enabled", band.enabled, true);
    // The document holds Q and not the width: a width of 1 is written as 0.05. Reading limits the
    // width to 0 to 1 as well.
    if (context.IsStoring()) {
        item.SetAttribute("q", DoubleToString(WidthToQ(band.width), 6));
    } else {
        band.width = ParseBandQ(item.GetAttribute("q"));
    }
    StoreKeptName(context, "type", band.type);
    StoreNumber(context, "Order", band.order);
    StoreNumber(context, "Harmonics.Depth", band.harmonicsDepth);
    StoreNumber(context, "Harmonics.MaxCount", band.harmonicsMaxCount, band.kHarmonicCount);
    StoreNumber(context, "Harmonics.Semitones", band.harmonicsSemitones, 12);
    StoreFlag(context, "Harmonics.Linear", band.harmonicsLinear);
    StoreFlag(context, "L", band.left, true);
    StoreFlag(context, "R", band.right, true);
    // When loading, the check comes first because GetOrAddSubItem would add an empty item; without
    // one the switches keep their state.
    if (context.IsStoring() || item.HasSubItem("Harmonics")) {
        StoreByteArray16({context.mode, item.GetOrAddSubItem("Harmonics")}, band.harmonics, "Item", 0, 1);
    }
    // Comes last, when all fields have been read, because a document may hold any number.
    if (!context.IsStoring()) {
        band.Clamp();
    }
}
