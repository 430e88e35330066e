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

std::vector<Area> SpaceDrawer::draw(bool settle, float movingScale) {
    scenery.releaseGone();
    auto camera = Camera::main();
    auto changed = camera ? stage.draw(scenery.gather(*camera, nullptr), settle, movingScale) : stage.drawNothing();
    restoreState();
    return changed;
}

void SpaceDrawer::film(const std::function<bool(const Sprite&)>& inUse) {
    std::erase_if(films, [](auto& entry) { return entry.second.sprite.expired(); });
    if (Studio::all().empty()) smooth.release();
    bool mayRehearse = true;
    for (const Studio* studio : Studio::all()) {
        const auto& sprite = studio->liveSprite();
        if (!sprite) continue;
        LiveFilm& live = liveFilmOf(*studio);
        auto camera = studio->camera();
        if (!camera) continue;
        if (!inUse(*sprite)) {
            if (!live.rehearsal || !std::exchange(mayRehearse, false)) continue;
            if (!live.rehearsal->isOver()) {
                live.rehearsal->step(scenery, *studio, smoothFor(*live.film));
                continue;
            }
        }
        sprite->version += live.film->expose(scenery.gather(*camera, studio), smoothFor(*live.film));
        live.rehearsal.reset();
    }
    restoreState();
}

SpaceDrawer::LiveFilm& SpaceDrawer::liveFilmOf(const Studio& studio) {
    const auto& sprite = studio.liveSprite();
    LiveFilm& live = films[sprite->id];
    if (!live.film) {
        live = {sprite, std::make_unique<Film>(pixelsOf(studio)), Rehearsal()};
        sprite->texture = live.film->picture.colour.name();
    }
    return live;
}

/// Such a target is eight times the size of a film, so the stage lends its own to all that fit into it.
const Target& SpaceDrawer::smoothFor(const Film& film) {
    constexpr int samples = 4;
    const Target& picture = film.picture;
    auto fits = [&](const Target& target) { return target.width >= picture.width && target.height >= picture.height; };
    if (fits(stage.work)) return stage.work;
    if (!fits(smooth))
        smooth.make(std::max(smooth.width, picture.width), std::max(smooth.height, picture.height), true, samples);
    return smooth;
}

Picture SpaceDrawer::photograph(const Studio& studio) {
    scenery.releaseGone();
    Film film(pixelsOf(studio));
    film.expose(scenery.gather(*studio.camera(), &studio), smoothFor(film));
    for (auto& [id, live] : films) live.film->spoil();
    restoreState();
    return film.read();
}
