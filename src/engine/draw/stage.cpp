#include "engine/draw/stage.h"
#include <algorithm>
#include <cstring>

namespace {

constexpr int samples = 4;
constexpr int nearShare = 4, farShare = 8;  // the floor's mirror pictures are so many times smaller
constexpr int restPictures = 3;             // a finger that drags does not report in every frame
constexpr int calmPictures = 12;
constexpr float busyShare = 0.6f;  // of the screen: beyond it, smooth edges would not fit into a frame
constexpr float carLength = 3;     // metres: the image of so large a thing must move along with it

/// The rectangle around what shows of a box: around its edges, as far as they lie beyond the near plane.
Area project(const Bounds& box, const mat4& toScreen, Area screen) {
    constexpr int rim = 2;
    if (box.empty()) return {};
    Bounds seen;
    auto add = [&](vec4 point) { seen.add(glm::clamp(vec3(point) / point.w, -2.f, 2.f)); };
    vec4 corners[8];
    for (int i = 0; i < 8; ++i) corners[i] = toScreen * vec4(box.corner(i), 1);
    for (int i = 0; i < 8; ++i) {
        float ahead = corners[i].z + corners[i].w;
        if (ahead < 0) continue;
        add(corners[i]);
        for (vec4 neighbour : {corners[i ^ 1], corners[i ^ 2], corners[i ^ 4]})
            if (float behind = neighbour.z + neighbour.w; behind < 0)
                add(glm::mix(corners[i], neighbour, ahead / (ahead - behind)));
    }
    if (seen.empty()) return {};
    vec2 half = vec2(screen.x1, screen.y1) / 2.f;
    glm::ivec2 low = (vec2(seen.low) + 1.f) * half, high = (vec2(seen.high) + 1.f) * half;
    return Area{low.x - rim, low.y - rim, high.x + rim + 1, high.y + rim + 1}.within(screen);
}

/// Each rectangle has a price of its own, since a car in it is transformed whole: near ones become one.
void join(std::vector<Area>& areas, Area area) {
    constexpr size_t price = 60000, most = 3;  // pixels; rectangles
    if (area.empty()) return;
    for (size_t i = 0; i < areas.size(); ++i) {
        Area both = areas[i];
        both.add(area);
        bool lastChance = i + 1 == most;
        if (!lastChance && both.size() > areas[i].size() + area.size() + price) continue;
        areas.erase(areas.begin() + i);
        return join(areas, both);
    }
    areas.push_back(area);
}

/// Fills the bound picture with a blurred copy.
void soften(const Target& from) {
    Program& blur = Program::shared("screen", "blur");
    blur.use();
    blur.set("uTexel", 1.f / vec2(from.width, from.height));
    from.colour.bind(0);
    fillTarget();
}

bool floorReflects(const Sight& sight) { return sight.place && sight.place->reflects(); }

}

Stage::Stage() {
    auto* card = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    software = !card || std::strstr(card, "llvmpipe") || std::strstr(card, "softpipe");
}

void Stage::resize(int width, int height) {
    picture.make(width, height, true);
    for (Target* target : {&work, &farMirror, &nearMirror, &softMirror}) target->release();
    still.reset();
    view.reset();
    blank = false;
}

Area Stage::drawNothing() {
    view.reset();
    if (std::exchange(blank, true)) return {};
    picture.clear({0, 0, 0, 1});
    return picture.all();
}

Area Stage::draw(const Sight& sight, bool settle) {
    if (!still) {  // with the first picture of a scene, and not as a stall when its camera first rests
        still.emplace(picture.width, picture.height);
        work.make(picture.width, picture.height, true, samples);
    }
    const Shot shot = sight.shot(picture);
    const bool newView = takeView(sight);
    std::vector<Area> areas = takeChanges(sight, shot, newView);
    size_t pixels = 0;
    for (Area area : areas) pixels += area.size();
    const bool hurried = newView || pixels > busyShare * picture.all().size();
    rests = hurried ? 0 : rests + 1;
    if (settle) rests = std::max(rests, restPictures);
    if (newView || (oldMirror && (settle || calm >= calmPictures))) placeKept = false;

    if (rests < restPictures) {
        if (!hurried && areas.empty()) return {};
        drawAll(sight, shot);
        return picture.all();
    }
    if (!placeKept) {
        keepPlace(sight, shot);
        if (!settle) return {};  // enough for one frame; it shows in the next
    }
    Area changed;
    if (!std::exchange(smooth, true)) {
        copy(still->picture, picture, changed = picture.all());
        areas.clear();
        for (auto& [serial, thing] : shown) join(areas, thing.area);
    }
    for (Area area : areas) {
        refresh(sight, shot, area);
        changed.add(area);
    }
    return changed;
}

/// True when the kept place no longer fits.
bool Stage::takeView(const Sight& sight) {
    uint64_t placeNow = sight.place ? sight.place->serial : 0;
    bool differs = view != sight.view || background != sight.background || place != placeNow || sight.placeChanged;
    view = sight.view;
    background = sight.background;
    place = placeNow;
    blank = false;
    return differs || (floorReflects(sight) && std::any_of(sight.things.begin(), sight.things.end(), [](auto& thing) {
                           return thing.moved && thing.mover->reflected() &&
                                  glm::length(thing.bounds.through(thing.mover->place).size()) > carLength;
                       }));
}

std::vector<Area> Stage::takeChanges(const Sight& sight, const Shot& shot, bool newView) {
    std::vector<Area> areas;
    ++calm;
    auto change = [&](Area area, bool reflected) {
        join(areas, area);
        if (area.empty() || !reflected || !floorReflects(sight)) return;
        oldMirror = true;
        calm = 0;
    };
    auto before = std::exchange(shown, {});
    for (const Sight::Thing& thing : sight.things) {
        const mat4 toScreen = shot.toScreen * thing.mover->place;
        auto known = before.find(thing.serial);
        if (known != before.end() && !thing.changed && !newView) {
            change(project(thing.touched, toScreen, picture.all()), known->second.reflected);
            shown.insert(before.extract(known));
        } else {
            Shown& now =
                shown[thing.serial] = {project(thing.bounds, toScreen, picture.all()), thing.mover->reflected()};
            change(now.area, now.reflected);
        }
    }
    for (auto& [serial, left] : before) change(left.area, left.reflected);
    return areas;
}

void Stage::drawAll(const Sight& sight, const Shot& shot) {
    reflect(sight, shot);
    (software ? picture : work).clear(sight.background);
    drawPlace(sight, shot);
    sight.drawThings(shot);
    if (!software) copy(work, picture, picture.all());
    smooth = false;
}

void Stage::keepPlace(const Sight& sight, const Shot& shot) {
    reflect(sight, shot);
    work.clear(sight.background);
    drawPlace(sight, shot);
    still->take(work);
    placeKept = true;
    smooth = oldMirror = false;
}

void Stage::refresh(const Sight& sight, const Shot& shot, Area area) {
    work.bind();
    only(area);
    still->restore();
    sight.drawThings(shot, [&](auto& thing) { return !shown[thing.serial].area.within(area).empty(); });
    everywhere();
    copy(work, picture, area);
}

void Stage::drawPlace(const Sight& sight, const Shot& shot) const {
    if (!sight.place) return;
    sight.place->draw(shot, floorReflects(sight) ? &softMirror.colour : nullptr, {picture.width, picture.height});
}

/// What the floor shows: the place upside down, small and soft; over it what moves, larger and sharper, for it is
/// nearer.
void Stage::reflect(const Sight& sight, const Shot& shot) {
    if (!floorReflects(sight)) return;
    if (!farMirror.frame) {
        farMirror.make(picture.width / farShare + 1, picture.height / farShare + 1, true);
        nearMirror.make(picture.width / nearShare + 1, picture.height / nearShare + 1, true);
        softMirror.make(nearMirror.width, nearMirror.height, false);
    }
    const Shot mirrored{shot.light, shot.view, shot.toScreen * sight.place->mirror(), true};
    farMirror.clear(sight.background);
    sight.place->drawReflected(mirrored);
    nearMirror.clear(sight.background);
    soften(farMirror);
    sight.drawThings(mirrored, [](auto& thing) { return thing.mover->reflected(); });
    softMirror.bind();
    soften(nearMirror);
}
