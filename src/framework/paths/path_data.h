#pragma once
#include "engine/engine.h"
#include <vector>

/// A line through points, and how far along it something has come.
class GamePathData {
public:
    static constexpr int groundLayer = 9;  ///< colliders of this layer carry what moves

    GamePathData() = default;
    explicit GamePathData(std::vector<vec3> points) { Init(std::move(points)); }

    std::vector<vec3> RecordlVecs;   ///< the points as they were given
    std::vector<vec3> CurPathVecs;   ///< without detours
    std::vector<float> LengthArray;  ///< from the start to the end of each segment
    float CurLength = 0, PathLength = 0;
    int CurIndex = 0;  ///< segment of the point last looked up

    void Init(std::vector<vec3> points);
    vec3 GetPoint(float distance);  ///< zero beyond the end, and on a path of less than two points
    vec3 MoveBySpeed(float step);   ///< the new place, on the ground if there is one
    bool IsArriveEnd() const { return CurLength >= PathLength; }
    void ResetAtStart();
    static vec3 GetRandomVec(float pRangeX, float pRangeY, float pRangeZ);

private:
    static constexpr float MinDis = 0.25f;  ///< points nearer than this on an axis are level with each other

    void dropDetours();
};
