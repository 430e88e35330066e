#pragma once
#include "engine/core/node.h"
#include "engine/space/listed.h"

/// A level rectangle of a `NavigationMesh` above it, around its node. Rectangles that overlap or touch are one ground.
class WalkArea : public Component {
public:
    SETTING(vec2, size, vec2(1));  ///< along its node's x and z, metres
    SETTING(bool, blocked);        ///< cuts a hole, whatever else lies there
};

/// The ground on which paths are found. It is made from the areas below it when first asked, and moves with its node.
///     <NavigationMesh clearance="1">
///       <WalkArea at="0 0 -15" size="60 7"/>
///       <WalkArea size="14 26"/>
///       <WalkArea size="1 12" blocked="true"/>
///     </NavigationMesh>
class NavigationMesh : public Component, public Listed<NavigationMesh> {
public:
    SETTING(float, clearance, 0.5f);  ///< metres that paths keep from all edges
    SETTING(float, cell, 0.2f);       ///< metres; nothing finer is told apart

    NavigationMesh() : Listed(this) {}

    /// The corners of the shortest way between two points of the world. The first and the last are exactly these, also
    /// where they lie off the ground. Empty when there is no way.
    std::vector<vec3> path(vec3 from, vec3 to);

private:
    class Ground;
    std::shared_ptr<Ground> ground;
};

/// `path` of the newest active mesh; empty when there is none.
std::vector<vec3> findWay(vec3 from, vec3 to);
