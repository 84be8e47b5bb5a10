#pragma once

#include "core/containers/YList.h"
#include "values/SoundIdentifiers.h"

struct YStoreContext;

// A point of an envelope, with the shape of the segment that starts there and the rounding of its corner.
struct YEnvelopePoint {
    enum Flag : uint8_t {
        FixedX = 0x01,
        FixedY = 0x02,
        LockSides = 0x04, // the right smoothing amount follows the left one
        Proportional = 0x08, // the smoothing reaches equally far to both sides
        Selected = 0x10,
        Locked = 0x40
    };

    double x;
    double y;
    uint8_t flags = LockSides | Proportional;
    double cx = 0; // curvatures, -1 to 1
    double c = 0;
    double smoothX1 = 0; // which part of the space beside the point its smoothing takes, 0 to 1
    double smoothX2 = 0;
    YEnvelopePointType type = YEnvelopePointType::Mode2;
    YEnvelopeSmoothingType smoothingType = YEnvelopeSmoothingType::Mode1;
};

// What a type of point can be given, and its description for the user.
struct YEnvelopePointKind {
    bool usesCX;
    bool usesC;
    bool hasHandleOnCurve; // for its curvature; otherwise the handle is a control point
    const char* description;
};
extern const YEnvelopePointKind EnvelopePointKindTable[12];

// A curve drawn through points within a range of x and y. YEnvelopeComputer evaluates it.
class YEnvelope {
public:
    void AddEndPoints(double yStart, double yEnd);

    // Brings the points into the ranges and into order, and moves or removes those that collide. Due after
    // each change from outside.
    void ValidatePoints();
    void SortPoints();

    // From where to where the smoothing of a point reaches.
    struct Reach {
        double from, to;
    };
    Reach GetSmoothingReach(int32_t index) const;
    Reach GetSmoothingRoom(int32_t index) const; // the same with both amounts at 1

    void Store(const YStoreContext& context);

    YList<YEnvelopePoint> points;
    double minX = 0;
    double maxX = 1;
    double minY = 0;
    double maxY = 1;
    bool drawingMode = false;
    bool snapToGridX = false;
    bool snapToGridY = false;
    int32_t overrideUnitsX = 0;
    int32_t overrideUnitsY = 0;
    bool storeRanges = false;
};

// Flat lines at 1 in a range of 0 to 4: the curves of a follower whose user has drawn none.
void ResetCustomAttackReleaseShapes(YEnvelope& attackShape, YEnvelope& releaseShape);

void StorePoint(YEnvelopePoint& point, const YStoreContext& context);

// Each point becomes a new sub-item of that name; loading replaces all points.
void StorePoints(const YStoreContext& context, YList<YEnvelopePoint>& points, const YString& itemName);
