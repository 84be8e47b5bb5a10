/*
 * Checks how an envelope repairs, orders and stores its points. The tests fill the public point
 * list directly, so they can start from positions that are out of order or out of range, then call
 * a method and compare the result. Store both writes and reads: the document's mode picks the
 * direction, which lets a test save an envelope, flip the mode and load the same document again.
 */
#include "dsp/envelopes/YEnvelope.h"

#include "tests/TextPrinting.h"

#include "io/xml/YStoreContext.h"

#include <cmath>

// Appends without sorting or clamping, so the list stays as disordered as a test needs it until
// ValidatePoints or SortPoints runs.
static void AddPoint(YEnvelope& envelope, double x, double y, int flags = 0)
{
    envelope.points.Add(std::make_unique<YEnvelopePoint>(x, y))->flags = static_cast<uint8_t>(flags);
}

static std::vector<double> GetPositions(const YEnvelope& envelope)
{
    std::vector<double> positions;
    for (const YEnvelopePoint* point : envelope.points) {
        positions.push_back(point->x);
    }
    return positions;
}

// Joins the pairs in the order the item keeps them. The expected texts depend on that order, which
// is alphabetical without regard to case: c, Flags, Type, x.
static std::string DescribeAttributes(const YXMLItem& item)
{
    std::string text;
    for (const YAttribute* attribute : item.GetAttributes()) {
        text += (text.empty() ? "" : " ") + ToStd(attribute->name) + "=" + ToStd(attribute->value);
    }
    return text;
}

TEST(YEnvelope, BringsPointsIntoRangeAndOrder)
{
    constexpr double kGap = 1e-10;
    constexpr int kFixedX = YEnvelopePoint::FixedX;
    // Each point is an x with its flags. In the first case -5 is raised to 0, where a pinned point
    // already stands, so it moves on to 1e-10. In the third, 0.6 precedes 0.4 in the list and is
    // pulled back to 0.4 - 1e-10. Two pinned points may share an x, locked ones are sorted
    // instead, and NaN ends at 1.
    const struct {
        std::vector<std::pair<double, int>> points;
        std::vector<double> positions;
    } cases[] = {
        {{{0, kFixedX}, {-5, 0}, {1, kFixedX}}, {0, kGap, 1}},
        {{{0, kFixedX}, {1, kFixedX}, {7, 0}}, {0, 1}}, // pushed out and removed
        {{{0, kFixedX}, {0.6, 0}, {0.4, 0}, {1, kFixedX}}, {0, 0.4 - kGap, 0.4, 1}},
        {{{0.5, kFixedX}, {0.5, kFixedX}}, {0.5, 0.5}},
        {{{0.5, YEnvelopePoint::Locked}, {0.2, YEnvelopePoint::Locked}}, {0.2, 0.5}},
        {{{NAN, kFixedX}}, {1}},
    };
    for (const auto& [points, positions] : cases) {
        YEnvelope envelope;
        for (const auto& [x, flags] : points) {
            AddPoint(envelope, x, 3, flags);
        }
        envelope.ValidatePoints();
        EXPECT_EQ(GetPositions(envelope), positions);
        // Each point was given a y of 3, which has to come down to 1.
        EXPECT_EQ(envelope.points[0]->y, 1);
    }
}

TEST(YEnvelope, SortsPinnedPointsBeforeOthersAtTheSameX)
{
    YEnvelope envelope;
    AddPoint(envelope, 0.5, 1);
    AddPoint(envelope, 0.5, 2);
    AddPoint(envelope, 0.5, 3, YEnvelopePoint::FixedX | YEnvelopePoint::FixedY);
    AddPoint(envelope, 0, 4);
    envelope.SortPoints();
    std::string order;
    for (const YEnvelopePoint* point : envelope.points) {
        // The y values serve as names here: 4 has the lowest x, the pinned 3 goes ahead of its
        // equals, and 1 and 2 keep the order in which they were added.
        order += std::to_string(static_cast<int>(point->y));
    }
    EXPECT_EQ(order, "4312");
}

TEST(YEnvelope, StoresPointsWithoutTheirDefaults)
{
    using Type = YEnvelopePointType;
    // An x or y of 0 is left out, Flags is written even when it is 0, and SmoothX2 is left out
    // when it equals SmoothX1, as with 0.4 and 0.4.
    const struct {
        YEnvelopePoint point;
        const char* attributes;
    } cases[] = {
        {{.x = 0.5, .y = 1}, "Flags=12 x=0.5 y=1"},
        {{.x = 0, .y = 0, .flags = 13}, "Flags=13"},
        {{.x = 1.0 / 3, .y = 0, .c = 0.25, .type = Type::Stairs},
            "c=0.25 Flags=12 Type=Stairs x=0.333333333333"},
        {{.x = 0, .y = 0, .c = 0.3, .type = Type::Mode3}, "c=0.3 Flags=12"},
        {{.x = 0, .y = 0, .c = 0.3, .type = Type::Mode2}, "c=0.3 Flags=12 Type=Mode 2"},
        {{.x = 0, .y = 0, .smoothX1 = 0.4, .smoothX2 = 0.4}, "Flags=12 SmoothX1=0.4"},
        {{.x = 0,
             .y = 0,
             .flags = 0,
             .cx = -0.5,
             .smoothX2 = 0.4,
             .type = Type::Free1,
             .smoothingType = YEnvelopeSmoothingType::Mode2},
            "cx=-0.5 Flags=0 SmoothingType=Mode 2 SmoothX2=0.4 Type=Free 1"},
    };
    for (const auto& [point, attributes] : cases) {
        YEnvelope envelope;
        envelope.points.Add(std::make_unique<YEnvelopePoint>(point));
        envelope.drawingMode = envelope.snapToGridX = envelope.snapToGridY = true;
        YStoreDocument document(YStoreMode::Store, "Envelope");
        envelope.Store(document);
        ASSERT_EQ(document.root.GetSubItems().GetCount(), 1);
        EXPECT_EQ(DescribeAttributes(*document.root.GetSubItems()[0]), attributes);

        YEnvelope loaded;
        document.mode = YStoreMode::Load;
        loaded.Store(document);
        EXPECT_TRUE(loaded.drawingMode && loaded.snapToGridX && loaded.snapToGridY);
        YStoreDocument again(YStoreMode::Store, "Envelope");
        loaded.Store(again);
        // Compares texts and not points: 1/3 is stored with twelve digits, so the loaded x differs
        // slightly from the first one.
        EXPECT_EQ(DescribeAttributes(*again.root.GetSubItems()[0]), attributes);
    }
}

TEST(YEnvelope, LoadsOldAndDamagedPointsInRange)
{
    YStoreDocument document(YStoreMode::Load, "Envelope");
    document.root.AddSubItem("point").SetAttribute("fixed", "1");
    YXMLItem& item = document.root.AddSubItem("Point");
    for (const auto& [name, value] : {std::pair("x", "1e999"), {"y", "nan"}, {"c", "-7"}, {"Type", "SINES"},
             {"Flags", "0"}, {"SmoothX1", "99"}, {"SmoothX2", "-1"}, {"SmoothingType", "?"}}) {
        item.SetAttribute(name, value);
    }
    document.root.AddSubItem("Other");

    YEnvelope envelope;
    AddPoint(envelope, 0.5, 0.5);
    envelope.Store(document);
    // Loading replaces the point added above. Both spellings of the point item count, and Other is
    // skipped.
    ASSERT_EQ(envelope.points.GetCount(), 2);
    // The old attribute adds 1 to the 12 that a point has by default.
    EXPECT_EQ(envelope.points[0]->flags, 13);
    const YEnvelopePoint& point = *envelope.points[1];
    EXPECT_EQ(point.x, 1);
    EXPECT_EQ(point.y, 0);
    EXPECT_EQ(point.c, -1);
    EXPECT_EQ(point.type, YEnvelopePointType::Sines);
    EXPECT_EQ(point.smoothX1, 1);
    EXPECT_EQ(point.smoothX2, 0);
    EXPECT_EQ(point.smoothingType, YEnvelopeSmoothingType::Mode1);
}

TEST(YEnvelope, StoresItsRangesOnlyWhenTold)
{
    for (const bool storeRanges : {false, true}) {
        YEnvelope envelope;
        envelope.minX = -2;
        envelope.maxY = 4;
        envelope.snapToGridY = true;
        envelope.overrideUnitsX = 16;
        envelope.storeRanges = storeRanges;
        YStoreDocument document(YStoreMode::Store, "Envelope");
        envelope.Store(document);
        EXPECT_EQ(DescribeAttributes(document.root),
            storeRanges ? "MaxY=4 MinX=-2 OverrideUnitsX=16 SnapToGridY=1"
                        : "OverrideUnitsX=16 SnapToGridY=1");

        // Put in by hand, so that the document holds a MinX even when the ranges were not stored;
        // loading must then leave the -2 alone.
        document.root.SetAttribute("MinX", "-3");
        document.mode = YStoreMode::Load;
        envelope.Store(document);
        EXPECT_EQ(envelope.minX, storeRanges ? -3 : -2);
        EXPECT_TRUE(envelope.snapToGridY);
        EXPECT_EQ(envelope.overrideUnitsX, 16);
    }
}
