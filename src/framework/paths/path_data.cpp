/*
 * Measures a line by distance and moves a position along it. Init has to run first: it stores the
 * cleaned points and their running lengths, which GetPoint searches and through which MoveBySpeed
 * advances.
 */
#include "framework/paths/path_data.h"
#include "engine/space/collider.h"
#include <algorithm>
#include <cmath>

void GamePathData::Init(std::vector<vec3> points) {
    RecordlVecs = points;
    CurPathVecs = std::move(points);
    dropDetours();
    ResetAtStart();
    PathLength = 0;
    // The last entry stays 0, as no segment begins there: points at x = 0, 3, 7 give 3, 7, 0.
    LengthArray.assign(CurPathVecs.size(), 0);
    for (size_t k = 0; k + 1 < CurPathVecs.size(); ++k)
        LengthArray[k] = PathLength += glm::distance(CurPathVecs[k], CurPathVecs[k + 1]);
}

/// Where a run along one axis ends level with the next point but one, the point between them is a detour.
void GamePathData::dropDetours() {
    auto level = [](float a, float b) { return std::abs(a - b) < MinDis; };
    for (size_t i = 1; i + 2 < CurPathVecs.size();) {
        vec3 before = CurPathVecs[i - 1], here = CurPathVecs[i], later = CurPathVecs[i + 2];
        bool detour =
            (level(here.x, before.x) && level(here.z, later.z)) || (level(here.z, before.z) && level(here.x, later.x));
        // The index stays after a removal, so the point that moved up is tested against the same
        // corner.
        if (detour) CurPathVecs.erase(CurPathVecs.begin() + i + 1);
        else ++i;
    }
}

vec3 GamePathData::GetPoint(float distance) {
    for (size_t k = 0; k + 1 < CurPathVecs.size(); ++k) {
        if (LengthArray[k] < distance) continue;
        CurIndex = int(k);
        float length = LengthArray[k] - (k > 0 ? LengthArray[k - 1] : 0);
        // Two equal points at the start make a segment of length 0, by which the next line would
        // divide.
        if (length <= 0) return CurPathVecs[k];
        // With running lengths 3 and 7, a distance of 5 falls into segment 1 at 1 - 2 / 4 = 0.5.
        return mix(CurPathVecs[k], CurPathVecs[k + 1], 1 - (LengthArray[k] - distance) / length);
    }
    return vec3(0);
}

vec3 GamePathData::MoveBySpeed(float step) {
    constexpr float above = 8, below = 50, lift = 0.04f;
    CurLength = std::clamp(CurLength + step, 0.0f, PathLength);
    vec3 point = GetPoint(CurLength);
    // The ray starts 8 above the point and ends 50 below it; if it hits nothing, the height of the
    // path stays.
    if (auto ground = castRay({point + vec3(0, above, 0), {0, -1, 0}}, above + below, onlyLayer(groundLayer)))
        point.y = ground->point.y + lift;
    return point;
}

void GamePathData::ResetAtStart() {
    CurLength = 0;
    CurIndex = 0;
}

vec3 GamePathData::GetRandomVec(float pRangeX, float pRangeY, float pRangeZ) {
    auto within = [](float range) { return world().random.between(-range, range); };
    return {within(pRangeX), within(pRangeY), within(pRangeZ)};
}
