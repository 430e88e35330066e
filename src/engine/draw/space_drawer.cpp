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
    for (auto& [id, live] : films)
        if (auto sprite = live.sprite.lock()) sprite->texture = 0;
    Program::releaseShared();
}

Area SpaceDrawer::draw(bool settle) {
    scenery.releaseGone();
    auto camera = Camera::main();
    Area changed = camera ? stage.draw(scenery.gather(*camera, nullptr), settle) : stage.drawNothing();
    restoreState();
    return changed;
}

void SpaceDrawer::film(const std::function<bool(const Sprite&)>& inUse) {
    std::erase_if(films, [](auto& entry) { return entry.second.sprite.expired(); });
    if (Studio::all().empty()) smooth.release();
    for (const Studio* studio : Studio::all()) {
        const auto& sprite = studio->liveSprite();
        if (!sprite) continue;
        LiveFilm& live = films[sprite->id];
        const bool fresh = !live.film;
        if (fresh) {
            live = {sprite, std::make_unique<Film>(pixelsOf(*studio))};
            sprite->texture = live.film->picture.colour.name();
        }
        auto camera = studio->camera();
        if (camera && (fresh || inUse(*sprite)))
            sprite->version += live.film->expose(scenery.gather(*camera, studio), smooth);
    }
    restoreState();
}

Picture SpaceDrawer::photograph(const Studio& studio) {
    scenery.releaseGone();
    Film film(pixelsOf(studio));
    film.expose(scenery.gather(*studio.camera(), &studio), smooth);
    for (auto& [id, live] : films) live.film->spoil();
    restoreState();
    return film.read();
}
