/*
 * Turns a camera's pose and lens into matrices, screen points and rays, and picks the camera that
 * draws the screen. `toScreen` and `toWorld` are each other's inverse and share `halfExtent`, so a
 * change to the lens belongs there and in `View::matrix`.
 */
#include "engine/space/camera.h"
#include "engine/core/log.h"
#include "engine/space/studio.h"
#include "engine/ui/screen.h"
#include <glm/gtc/matrix_transform.hpp>

COMPONENT(Camera);

View View::lookingAt(vec3 target, float yaw, float pitch, float distance, float fov) {
    quat turn = turnOf({pitch, yaw, 0});
    return {target - turn * vec3(0, 0, distance), turn, fov};
}

mat4 View::matrix(float aspect) const {
    mat4 lens = size > 0 ? glm::orthoLH_NO(-size * aspect, size * aspect, -size, size, nearPlane, farPlane)
                         : glm::perspectiveLH_NO(glm::radians(fov), aspect, nearPlane, farPlane);
    // Undoes the pose: first moves the eye to the origin, then turns back. The conjugate is the
    // inverse only for a quaternion of length one.
    return glm::translate(lens * glm::mat4_cast(glm::conjugate(turn)), -eye);
}

void Camera::onBuild() {
    if (stored) enabled = false;
}

void Camera::onCreate() {
    if (view.empty()) return;
    // Climbs from the parent, so the nearest ancestor with a matching camera below it wins.
    for (Node* above = node().parent(); above; above = above->parent())
        if (auto found = above->findNode(view); found && found->find<Camera>()) return takeView(found->find<Camera>());
    logs::error("camera " + node().name + " finds no stored view " + view + "; it stays where it is");
}

Ref<Camera> Camera::main() {
    // Goes backwards through the list, so that later entries are preferred.
    for (auto camera = all().rbegin(); camera != all().rend(); ++camera)
        if ((*camera)->enabled && (*camera)->active() && !Studio::around((*camera)->node())) return *camera;
    return nullptr;
}

View Camera::now() const { return {worldPosition(&node()), worldTurn(&node()), fov, size, nearPlane, farPlane}; }

void Camera::takeView(const Camera* other) {
    takeWorldPose(&node(), &other->node());
    fov = other->fov;
    size = other->size;
}

vec2 Camera::screenSize() const {
    const Studio* studio = Studio::around(node());
    return studio ? studio->pixels : ui::screen().size;
}

/// Half the width and height of what is in view, in metres.
vec2 Camera::halfExtent(float ahead) const {
    vec2 screen = screenSize();
    // Dividing by the height gives (aspect, 1). On a screen of 800 by 400 with 90 degrees, 10
    // metres ahead, the result is 20 by 10.
    return screen / screen.y * (size > 0 ? size : ahead * std::tan(glm::radians(fov) / 2));
}

vec3 Camera::toScreen(vec3 point) const {
    vec3 seen = glm::conjugate(worldTurn(&node())) * (point - worldPosition(&node()));
    vec2 fromMiddle = vec2(seen) / halfExtent(seen.z == 0 ? 1e-6f : seen.z);
    return {(fromMiddle + 1.f) / 2.f * screenSize(), seen.z};
}

vec3 Camera::toWorld(vec2 point, float ahead) const {
    vec2 fromMiddle = point / screenSize() * 2.f - 1.f;
    return worldPosition(&node()) + worldTurn(&node()) * vec3(fromMiddle * halfExtent(ahead), ahead);
}

Ray Camera::rayThrough(vec2 point) const {
    vec3 from = toWorld(point, nearPlane);
    // Two depths of the same screen point give the direction, with or without perspective.
    return {from, glm::normalize(toWorld(point, nearPlane + 10) - from)};
}
