/// Places and turns in the world. It is left-handed: x right, y up, z ahead; metres and degrees. Angles are (pitch,
/// yaw, roll) and apply roll first, yaw last: positive pitch looks down, positive yaw turns +z to +x.
#pragma once
#include "engine/core/tween.h"
#include "engine/space/bounds.h"
#include <glm/gtc/quaternion.hpp>

using glm::quat;

quat turnOf(vec3 angles);
vec3 anglesOf(quat turn);                           ///< each from 0 to less than 360
quat turnTowards(vec3 ahead, vec3 up = {0, 1, 0});  ///< lays +z along `ahead`
float wrappedAngle(float degrees);                  ///< from 0 to less than 360
float signedAngle(float degrees);                   ///< from -180 to 180

mat4 localMatrix(const Node* node);  ///< from the node's own frame to its parent's
mat4 worldMatrix(const Node* node);  ///< ... to the world
vec3 worldPosition(const Node* node);
quat worldTurn(const Node* node);
vec3 worldAngles(const Node* node);
vec3 worldScale(const Node* node);  ///< exact unless a turned node hangs below an unevenly scaled one
void setWorldPosition(Node* node, vec3 position);
void setWorldTurn(Node* node, quat turn);
void setWorldAngles(Node* node, vec3 angles);
void takeWorldPose(Node* node, const Node* other);  ///< stands and looks as `other` does, whatever their parents

vec3 rightOf(const Node* node);
vec3 upOf(const Node* node);
vec3 forwardOf(const Node* node);
vec3 toWorld(const Node* node, vec3 point);  ///< a point of the node's own frame
vec3 toLocal(const Node* node, vec3 point);  ///< a point of the world

void lookAt(Node* node, vec3 point, vec3 up = {0, 1, 0});  ///< turns its +z to a point of the world
void turnBy(Node* node, vec3 angles);                      ///< about its own axes
void setParentInPlace(Node* node, Node* parent);           ///< it stays where it is in the world

enum class Axis { x, y, z };
Tween moveInWorldTo(Node* node, vec3 position, float seconds, Ease ease = Ease::linear);
Tween turnAbout(Node* node, Axis axis, float angle, float seconds, Ease ease = Ease::linear);  ///< the short way
/// Glides to the world pose that `other` has now.
Tween poseTo(Node* node, const Node* other, float seconds, Ease ease = Ease::linear);
