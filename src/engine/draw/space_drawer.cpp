/*
 * Draws the main view and the pictures of studios, which share one `Scenery` and the smoother of
 * the stage. Live pictures are kept as films by sprite, while a photograph uses a film of its own
 * and is read back at once.
 */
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
    // Sprites may outlive this object, but their textures belong to the films that go with it, so
    // the names are cleared first.
    for (auto& [id, live] : films)
        if (auto sprite = live.sprite.lock()) sprite->texture = 0;
    Program::releaseShared();
}

std::vector<Area> SpaceDrawer::draw(bool settle, float movingScale) {
    scenery.releaseGone();
    auto camera = Camera::main();
    auto changed = camera ? stage.draw(scenery.gather(*camera, nullptr), settle, movingScale) : stage.drawNothing();
    restoreState();
    return changed;
}

void SpaceDrawer::film(const std::function<bool(const Sprite&)>& inUse, bool settle) {
    std::erase_if(films, [](auto& entry) { return entry.second.sprite.expired(); });
    bool mayRehearse = true;
    for (const Studio* studio : Studio::all()) {
        const auto& sprite = studio->liveSprite();
        if (!sprite) continue;
        LiveFilm& live = liveFilmOf(*studio);
        auto camera = studio->camera();
        if (!camera) continue;
        if (!inUse(*sprite)) {
            // At most one unused studio takes a turn in a call. When its rehearsal is over, that
            // turn goes to its first picture, after which it is left alone until used.
            if (!live.rehearsal || !std::exchange(mayRehearse, false)) continue;
            if (!live.rehearsal->isOver()) {
                live.rehearsal->step(scenery, *studio, stage.smoother().target());
                continue;
            }
        }
        sprite->version += live.film->expose(scenery.gather(*camera, studio), stage.smoother(), settle);
        live.rehearsal.reset();
    }
    restoreState();
}

SpaceDrawer::LiveFilm& SpaceDrawer::liveFilmOf(const Studio& studio) {
    const auto& sprite = studio.liveSprite();
    LiveFilm& live = films[sprite->id];
    if (!live.film) {
        live = {sprite, std::make_unique<Film>(pixelsOf(studio)), Rehearsal()};
        // The sprite borrows the film's texture, so `ScreenDrawer` shows new exposures without an
        // upload.
        sprite->texture = live.film->picture.colour.name();
    }
    return live;
}

Picture SpaceDrawer::photograph(const Studio& studio) {
    scenery.releaseGone();
    Film film(pixelsOf(studio));
    film.expose(scenery.gather(*studio.camera(), &studio), stage.smoother(), true);
    // Gathering reports what changed since the last time, so the one above may have used up
    // changes that the live films have yet to see.
    for (auto& [id, live] : films) live.film->spoil();
    restoreState();
    return film.read();
}
