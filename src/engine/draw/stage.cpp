#include "engine/draw/stage.h"
#include "engine/draw/stretch.h"

namespace {

constexpr int restPictures = 3;  // a finger that drags does not report in every frame
constexpr int calmPictures = 12;
constexpr int busyPictures = 6;  // what creeps or dries does not change in every picture
// Shares of the screen up to which smooth edges fit into a frame: of restless things, and of a change in what is kept.
constexpr float smoothRestless = 1 / 8.f, smoothKept = 1 / 6.f;

bool floorReflects(const Sight& sight) { return sight.place && sight.place->reflects(); }

}

void Stage::resize(int width, int height) {
    picture.make(width, height, true);
    work.reset();
    kept.reset();
    mirror.reset();
    view.reset();
    blank = false;
}

const Smoother& Stage::smoother() { return work ? *work : work.emplace(glm::ivec2(picture.width, picture.height)); }

std::vector<Area> Stage::drawNothing() {
    view.reset();
    rests = 1;
    if (std::exchange(blank, true)) return {};
    picture.clear({0, 0, 0, 1});
    return {picture.all()};
}

std::vector<Area> Stage::draw(const Sight& sight, bool settle, float movingScale) {
    if (software && !kept) {  // with the first picture of a scene, and not as a stall when its camera first rests
        kept.emplace(picture.width, picture.height);
        smoother();
    }
    if (floorReflects(sight) && !mirror) mirror.emplace(glm::ivec2(picture.width, picture.height));

    const Shot shot = sight.shot(picture);
    const bool newView = takeView(sight);
    Unrest::Changes changes = unrest.follow(sight, shot, picture.all(), settle);
    if (!software) return drawAfresh(sight, shot, changes, newView);
    if (newView) {
        changes.shown.add(picture.all());
        changes.kept = {picture.all()};
        quickMirror = true;
    }
    for (Area area : changes.kept) kept->spoil(area);
    oldMirror |= !changes.mirrored.empty();
    calm = newView || !changes.mirrored.empty() ? 0 : calm + 1;
    rests = settle ? std::max(rests + 1, restPictures) : newView ? 0 : rests + 1;

    if (rests >= restPictures) {
        drawAtRest(sight, shot, changes.shown, settle);
        return changes.shown.list();
    }
    if (changes.shown.empty()) return {};
    sinceSmoothing = 0;  // the first picture at rest has enough to draw
    drawMoving(sight, shot, movingScale);
    return {picture.all()};
}

/// True when nothing of the kept picture fits any more.
bool Stage::takeView(const Sight& sight) {
    uint64_t placeNow = sight.place ? sight.place->serial : 0;
    bool differs = view != sight.view || background != sight.background || place != placeNow || sight.placeChanged;
    view = sight.view;
    background = sight.background;
    place = placeNow;
    blank = false;
    const bool reflections = largeReflectionsMove(sight);
    return differs || reflections;
}

/// What shrinks away, or goes at once, takes its image along: else that would stay on the floor for a moment.
bool Stage::largeReflectionsMove(const Sight& sight) {
    constexpr float carLength = 3, personHeight = 1.6f, sameScale = 1e-3f;  // the first two in metres
    auto before = std::exchange(reflections, {});
    if (!floorReflects(sight)) return false;
    bool move = false;
    for (const Sight::Thing& thing : sight.things) {
        if (!thing.reflected) continue;
        const mat4& place = thing.mover->place;
        Reflection now{glm::length(thing.extent.all.through(place).size()), glm::length(place[0])}, was = now;
        if (auto known = before.extract(thing.serial)) was = known.mapped();
        if (thing.moved) {
            now.size = std::max(now.size, was.size);
            const bool resized = std::abs(now.scale - was.scale) > sameScale;
            move |= now.size > (resized ? personHeight : carLength);
        }
        reflections[thing.serial] = now;
    }
    return move || std::ranges::any_of(before, [](auto& gone) { return gone.second.size > carLength; });
}

std::vector<Area> Stage::drawAfresh(const Sight& sight, const Shot& plain, Unrest::Changes& changes, bool newView) {
    if (floorReflects(sight) && (newView || !changes.mirrored.empty())) {
        constexpr int around = 64;  // pixels: the mirror is soft, and its cars are coarse
        mirror->draw(sight, plain, false);
        for (auto [x0, y0, x1, y1] : changes.mirrored.list())
            changes.shown.add(Area{x0 - around, y0 - around, x1 + around, y1 + around}.within(picture.all()));
    }
    if (newView) changes.shown.add(picture.all());
    const Shot shot = overFloor(plain, sight, {picture.width, picture.height});
    for (Area area : changes.shown.list())
        smoother().draw(picture, area, GL_COLOR_BUFFER_BIT, shot,
                        [&](const Shot& part) { drawScene(sight, part, nullptr); });
    return changes.shown.list();
}

void Stage::drawMoving(const Sight& sight, const Shot& shot, float scale) {
    if (floorReflects(sight)) mirror->draw(sight, shot, true);
    stretched = scale < 1;
    const glm::ivec2 pixels = glm::ceil(vec2(picture.width, picture.height) * (stretched ? scale : 1));
    (stretched ? kept->picture : picture).bind();  // while the view moves nothing is kept, so that picture is free
    glViewport(0, 0, pixels.x, pixels.y);
    drawScene(sight, overFloor(shot, sight, pixels), nullptr);
    if (stretched) stretch(kept->picture, pixels, picture);
}

Shot Stage::overFloor(Shot shot, const Sight& sight, vec2 pixels) const {
    shot.floorShows = floorReflects(sight) ? &mirror->picture() : nullptr;
    shot.pixels = pixels;
    return shot;
}

void Stage::drawAtRest(const Sight& sight, const Shot& plain, Areas& changed, bool settle) {
    if (floorReflects(sight) && (quickMirror || oldMirror) && (settle || calm >= calmPictures)) {
        mirror->draw(sight, plain, false);
        kept->roughen(picture.all());
        quickMirror = oldMirror = false;
    }
    const Shot shot = overFloor(plain, sight, {picture.width, picture.height});
    if (std::exchange(stretched, false)) changed.add(picture.all());
    if (--busyFor <= 0) busy = {};

    constexpr float largeChange = 1 / 4.f, partBesideIt = 1 / 4.f;  // of the screen; of a band
    size_t changedPixels = 0;
    for (Area area : changed.list()) changedPixels += area.size();
    const bool calmEnough = settle || affordsSmooth(changedPixels, largeChange);

    // Smoothing gives way to a stream of changes, though not for ever, and does little beside large ones.
    constexpr int longestWait = 4;
    auto isSpoilt = [&](Area area) { return !kept->spoiltAround(area).empty(); };
    if (++sinceSmoothing >= longestWait || settle || std::ranges::none_of(changed.list(), isSpoilt)) {
        Area band = settle ? kept->unfinished() : kept->nextUnfinished(busy, calmEnough ? 1 : partBesideIt);
        keep(sight, shot, band, true);
        changed.add(band);
        sinceSmoothing = 0;
    }
    for (Area area : changed.list()) {
        const Area spoilt = kept->spoiltAround(area);
        if (!affordsSmooth(spoilt.size(), smoothKept)) {
            busy.add(spoilt);
            busyFor = busyPictures;
        }
        keep(sight, shot, spoilt, calmEnough && !spoilt.overlaps(busy));
        kept->roughen(area.holds(spoilt) ? Area() : spoilt);  // the picture has yet to get the rest of it
        compose(sight, shot, area, settle);
    }
}

bool Stage::affordsSmooth(size_t pixels, float share) const {
    return float(pixels) <= share * float(picture.all().size());
}

void Stage::keep(const Sight& sight, const Shot& shot, Area area, bool smooth) {
    if (area.empty()) return;
    auto drawStill = [&](const Shot& part) {
        drawScene(sight, part, [&](auto& thing, auto pass) { return unrest.keeps(thing, pass); });
    };
    if (smooth) work->draw(kept->picture, area, GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT, shot, drawStill);
    else drawRoughly(kept->picture, area, shot, drawStill);
    kept->noteDrawn(area, smooth);
}

void Stage::compose(const Sight& sight, const Shot& shot, Area changed, bool settle) {
    copy(kept->picture, picture, changed);
    const Area area = unrest.restlessIn(changed);
    if (area.empty()) return;
    auto drawRestless = [&](const Shot& part) {
        sight.drawThings(part, [&](auto& thing, auto pass) { return !unrest.keeps(thing, pass); });
    };
    if (settle || affordsSmooth(area.size(), smoothRestless)) {
        work->draw(picture, area, GL_COLOR_BUFFER_BIT, shot, [&](const Shot& part) {
            kept->restore(part.shift);
            drawRestless(part);
        });
    } else {
        copy(kept->picture, picture, area, GL_DEPTH_BUFFER_BIT);
        drawRoughly(picture, area, shot, drawRestless);
    }
}

/// A flush sets the rasteriser's threads to work on the first half while this one transforms the second; a small
/// graphics chip would write all samples back to memory and read them again. Indoors the solids hide much of a costly
/// floor; outdoors they are small, and the place is most of the pixels.
void Stage::drawScene(const Sight& sight, const Shot& shot, const Sight::Wanted& wanted) const {
    const bool placeFirst = sight.light->outdoors;
    auto flush = [this] {
        if (software) glFlush();
    };
    clearTo(vec4(vec3(background), 0));
    auto drawPlace = [&] {
        if (sight.place) sight.place->drawAround(shot);
    };
    if (placeFirst) {
        drawPlace();
        flush();
    }
    sight.draw(Sight::Pass::solid, shot, wanted);
    if (!placeFirst) {
        flush();
        drawPlace();
    }
    for (auto pass : {Sight::Pass::shadow, Sight::Pass::clear, Sight::Pass::onTop}) sight.draw(pass, shot, wanted);
    flush();
}
