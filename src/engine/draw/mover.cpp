/*
 * Narrows a shot to a part of its picture, and sets the winding, depth and blending state for
 * solids.
 */
#include "engine/draw/mover.h"
#include <glm/gtc/matrix_transform.hpp>

Shot Shot::croppedTo(Area part, Area whole) const {
    const vec2 size(part.width(), part.height()), all(whole.width(), whole.height());
    // For the right half of a picture 800 wide, middle.x is 0.5 and larger.x is 2, so that x from
    // 0 to 1 becomes -1 to 1.
    const vec2 middle = (vec2(part.x0, part.y0) * 2.f + size) / all - 1.f, larger = all / size;
    Shot cropped = *this;
    cropped.crop = glm::translate(glm::scale(mat4(1), vec3(larger, 1)), vec3(-middle, 0));
    return cropped;
}

bool Shot::turnsAnticlockwise(const mat4& place) const {
    // A negative determinant turns the winding round, and the floor's mirror turns it back.
    bool insideOut = glm::determinant(glm::mat3(place)) < 0;
    return insideOut == mirrored;
}

void Shot::faceFront(const mat4& place) const { glFrontFace(turnsAnticlockwise(place) ? GL_CCW : GL_CW); }

void Shot::beginSolid(const mat4& place) const {
    glEnable(GL_DEPTH_TEST);
    glEnable(GL_CULL_FACE);
    useBlend(Blend::solid);
    faceFront(place);
}
