/*
 * Converts between angles, quaternions and matrices, and finds a node's place in the world by
 * multiplying up through its parents. Nothing is cached: each world query climbs to the root and
 * reads the nodes' position, angles and scale as they are. The setters work back through the
 * parent's frame and write only the node's own values, so a parent should be placed before its
 * children. The tweens run through the same setters.
 */
#include "engine/space/pose.h"
#include <cmath>

float wrappedAngle(float degrees) {
    // `floor` also brings negative angles up: -90 becomes 270.
    float wrapped = degrees - 360 * std::floor(degrees / 360);
    // A tiny negative angle such as -1e-9 rounds to 360 itself when 360 is added, and must read 0.
    return wrapped < 360 ? wrapped : 0;
}

// Takes off the nearest multiple of 360: 190 becomes -170. Both ends occur, as 180 stays and 540
// gives -180.
float signedAngle(float degrees) { return std::remainder(degrees, 360.f); }

quat turnOf(vec3 angles) {
    if (angles == vec3(0)) return {1, 0, 0, 0};
    vec3 radians = glm::radians(angles);
    return glm::angleAxis(radians.y, vec3(0, 1, 0)) * glm::angleAxis(radians.x, vec3(1, 0, 0)) *
           glm::angleAxis(radians.z, vec3(0, 0, 1));
}

// Reads the angles off the turned axes, in double precision. Pitch comes out between -90 and 90
// before wrapping, so the same turn may return as other numbers: 120, 0, 0 comes back as 60, 180,
// 180.
vec3 anglesOf(quat turn) {
    glm::dmat3 axes = glm::mat3_cast(glm::normalize(glm::dquat(turn)));
    double level = std::hypot(axes[2].x, axes[2].z);
    bool upright = level < 1e-5;  // looks straight up or down: yaw and roll are the same turn, and yaw takes it
    glm::dvec3 radians(std::atan2(-axes[2].y, level),
                       upright ? std::atan2(-axes[0].z, axes[0].x) : std::atan2(axes[2].x, axes[2].z),
                       upright ? 0 : std::atan2(axes[0].y, axes[1].y));
    // Rounded, so that a level node reads 0 and not 359.99999.
    vec3 angles = glm::round(glm::degrees(radians) * 1e4) / 1e4;
    return {wrappedAngle(angles.x), wrappedAngle(angles.y), wrappedAngle(angles.z)};
}

quat turnTowards(vec3 ahead, vec3 up) {
    if (glm::dot(ahead, ahead) < 1e-12f) return {1, 0, 0, 0};
    ahead = glm::normalize(ahead);
    vec3 right = glm::cross(up, ahead);
    // When `up` lies along `ahead` it gives no right side, so a world axis that is not close to
    // `ahead` stands in.
    if (glm::dot(right, right) < 1e-12f) right = std::abs(ahead.x) < 0.9f ? vec3(1, 0, 0) : vec3(0, 0, 1);
    right = glm::normalize(right - ahead * glm::dot(right, ahead));
    return glm::quat_cast(glm::mat3(right, glm::cross(ahead, right), ahead));
}

mat4 localMatrix(const Node* node) {
    mat4 matrix = glm::mat4_cast(turnOf(node->angles));
    // Scaling the columns of the turn means that scale applies first, then turn, then position.
    for (int axis = 0; axis < 3; ++axis) matrix[axis] *= node->scale[axis];
    matrix[3] = vec4(node->position, 1);
    return matrix;
}

static mat4 parentMatrix(const Node* node) { return node->parent() ? worldMatrix(node->parent()) : mat4(1); }
static quat parentTurn(const Node* node) { return node->parent() ? worldTurn(node->parent()) : quat(1, 0, 0, 0); }

/// Nothing can be worked back through a scale of 0: such a frame takes every point to its origin.
static vec3 backThrough(const mat4& matrix, vec3 point) {
    glm::mat3 axes(matrix);
    return glm::determinant(axes) == 0 ? vec3(0) : glm::inverse(axes) * (point - vec3(matrix[3]));
}

mat4 worldMatrix(const Node* node) { return parentMatrix(node) * localMatrix(node); }
vec3 worldPosition(const Node* node) { return parentMatrix(node) * vec4(node->position, 1); }
quat worldTurn(const Node* node) { return parentTurn(node) * turnOf(node->angles); }
vec3 worldAngles(const Node* node) { return anglesOf(worldTurn(node)); }

vec3 worldScale(const Node* node) {
    // With the turn taken out, the scales are left on the diagonal, signs included: a mirrored
    // axis stays negative.
    glm::mat3 unturned = glm::mat3_cast(glm::conjugate(worldTurn(node))) * glm::mat3(worldMatrix(node));
    return {unturned[0].x, unturned[1].y, unturned[2].z};
}

void setWorldPosition(Node* node, vec3 position) { node->position = backThrough(parentMatrix(node), position); }
// The conjugate is the inverse of a unit quaternion, so this takes the parent's turn off from the
// left.
void setWorldTurn(Node* node, quat turn) { node->angles = anglesOf(glm::conjugate(parentTurn(node)) * turn); }
void setWorldAngles(Node* node, vec3 angles) { setWorldTurn(node, turnOf(angles)); }

void takeWorldPose(Node* node, const Node* other) {
    // Read before the node turns, because `other` may hang below it and would move along.
    vec3 position = worldPosition(other);
    setWorldTurn(node, worldTurn(other));
    setWorldPosition(node, position);
}

vec3 rightOf(const Node* node) { return worldTurn(node) * vec3(1, 0, 0); }
vec3 upOf(const Node* node) { return worldTurn(node) * vec3(0, 1, 0); }
vec3 forwardOf(const Node* node) { return worldTurn(node) * vec3(0, 0, 1); }
vec3 toWorld(const Node* node, vec3 point) { return worldMatrix(node) * vec4(point, 1); }
vec3 toLocal(const Node* node, vec3 point) { return backThrough(worldMatrix(node), point); }

void lookAt(Node* node, vec3 point, vec3 up) {
    vec3 way = point - worldPosition(node);
    // A point at the node's own place gives no direction, and the node keeps its turn.
    if (way != vec3(0)) setWorldTurn(node, turnTowards(way, up));
}

// Multiplied from the right, the new turn is about the node's own axes; from the left it would be
// about the parent's.
void turnBy(Node* node, vec3 angles) { node->angles = anglesOf(turnOf(node->angles) * turnOf(angles)); }

void setParentInPlace(Node* node, Node* parent) {
    vec3 position = worldPosition(node), scale = worldScale(node);
    quat turn = worldTurn(node);
    node->setParent(parent);
    setWorldPosition(node, position);
    setWorldTurn(node, turn);
    // With its own scale at 1, the node's world scale is what it inherits: to keep a world scale
    // of 2 below a parent of 4 it gets 0.5. An inherited 0 cannot be divided out and counts as 1.
    node->scale = vec3(1);
    vec3 inherited = worldScale(node);
    for (int axis = 0; axis < 3; ++axis) node->scale[axis] = scale[axis] / (inherited[axis] ? inherited[axis] : 1);
}

/// `apply` gets what `read` gave when the delay was over, and the share of the way.
template<class Read, class Apply> static Tween tweenFrom(Node* node, float seconds, Ease ease, Read read, Apply apply) {
    return tween(node, 0, 1, seconds, ease, [=, from = std::optional<decltype(read())>()](float share) mutable {
        if (!from) from = read();
        apply(*from, share);
    });
}

Tween moveInWorldTo(Node* node, vec3 position, float seconds, Ease ease) {
    auto read = [node] { return worldPosition(node); };
    return tweenFrom(node, seconds, ease, read,
                     [=](vec3 from, float share) { setWorldPosition(node, glm::mix(from, position, share)); });
}

Tween turnAbout(Node* node, Axis axis, float angle, float seconds, Ease ease) {
    // Picks the start that is at most 180 from the goal: from 350 to 10 it begins at -10 and
    // passes 0, and each value is wrapped on writing.
    auto read = [=] { return angle - signedAngle(angle - node->angles[int(axis)]); };
    return tweenFrom(node, seconds, ease, read, [=](float from, float share) {
        node->angles[int(axis)] = wrappedAngle(glm::mix(from, angle, share));
    });
}

Tween poseTo(Node* node, const Node* other, float seconds, Ease ease) {
    auto read = [node] { return std::pair(worldPosition(node), worldTurn(node)); };
    return tweenFrom(node, seconds, ease, read,
                     [node, position = worldPosition(other), turn = worldTurn(other)](auto from, float share) {
                         setWorldPosition(node, glm::mix(from.first, position, share));
                         setWorldTurn(node, glm::slerp(from.second, turn, share));
                     });
}
