#include "engine/draw/space_drawer.h"

static glm::ivec2 pixelsOf(const Studio& studio) { return glm::clamp(studio.pixels, 1.f, 2048.f); }

/// What the interface expects to find.
static void restoreState() {
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glFrontFace(GL_CCW);
    useBlend(Blend::solid);
    glBindVertexArray(0);
    glActiveTexture(GL_TEXTURE0);
}

SpaceDrawer::SpaceDrawer() {
    Studio::photographer = [this](const Studio& studio) { return photograph(studio); };
}

SpaceDrawer::~SpaceDrawer() {
    Studio::photographer = nullptr;
    Program::releaseShared();
}

Area SpaceDrawer::draw(bool settle) {
    scenery.releaseGone();
    auto camera = Camera::main();
    Area changed = camera ? stage.draw(scenery.gather(*camera, nullptr), settle) : stage.drawNothing();
    restoreState();
    return changed;
}

Picture SpaceDrawer::photograph(const Studio& studio) {
    scenery.releaseGone();
    Film film(pixelsOf(studio));
    film.expose(scenery.gather(*studio.camera(), &studio));
    restoreState();
    return film.read();
}
