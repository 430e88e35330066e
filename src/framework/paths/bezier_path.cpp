/*
 * Evaluates a Catmull-Rom curve by adding one helper point at each end of the path, so that each
 * section between two given points has the four controls its cubic needs. InterpPoint builds these
 * controls anew at every call.
 */
#include "framework/paths/bezier_path.h"
#include <algorithm>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

using glm::vec3;

ZubBezierPath::Points ZubBezierPath::PathControlPointGenerator(const Points& path) {
    if (path.size() < 2) return path;
    constexpr float sameSpot = 1e-10f;  // squared distance
    vec3 second = path[1], lastButOne = path[path.size() - 2], gap = path.back() - path.front();
    bool closed = glm::dot(gap, gap) < sameSpot;
    // An open end mirrors its neighbour: a path starting 0, 2 gets -2 in front. A closed one
    // borrows the neighbour across the seam.
    Points controls{closed ? lastButOne : 2.0f * path.front() - second};
    controls.insert(controls.end(), path.begin(), path.end());
    controls.push_back(closed ? second : 2.0f * path.back() - lastButOne);
    return controls;
}

vec3 ZubBezierPath::InterpPoint(const Points& pts, float t) {
    if (pts.size() < 2) return pts.empty() ? vec3(0) : pts.front();
    Points controls = PathControlPointGenerator(pts);
    int sections = int(pts.size()) - 1;
    float along = (t > 0 ? std::min(t, 1.0f) : 0) * float(sections);
    // At `t` = 1 the quotient equals the number of sections; the limit keeps the last section with
    // `u` = 1, where one more would read past the controls.
    int section = std::min(int(along), sections - 1);
    float u = along - float(section);
    vec3 a = controls[section], b = controls[section + 1], c = controls[section + 2], d = controls[section + 3];
    vec3 cubic = -a + 3.0f * b - 3.0f * c + d, square = 2.0f * a - 5.0f * b + 4.0f * c - d;
    return 0.5f * (((cubic * u + square) * u + (c - a)) * u + 2.0f * b);
}

float ZubBezierPath::ParabolicPointsByAngle(float pSpeed, float pAngle, float pPara, float pGravity) {
    // Without speed the division below would be by zero.
    if (pSpeed == 0) return 0;
    float angle = glm::radians(pAngle);
    return pPara * pPara * (-0.5f * pGravity) / (pSpeed * pSpeed / std::cos(angle)) + std::tan(angle) * pPara;
}
