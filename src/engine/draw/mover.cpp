#include "engine/draw/mover.h"

void Shot::faceFront(const mat4& place) const {
    bool insideOut = glm::determinant(glm::mat3(place)) < 0;
    glFrontFace(insideOut == mirrored ? GL_CCW : GL_CW);
}

void Shot::beginSolid(const mat4& place) const {
    glEnable(GL_DEPTH_TEST);
    glEnable(GL_CULL_FACE);
    useBlend(Blend::solid);
    faceFront(place);
}
