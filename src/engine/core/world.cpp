#include "engine/core/world.h"
#include "engine/core/log.h"
#include "engine/core/template.h"
#include <algorithm>

static World* current = nullptr;
World& world() { return *current; }

World::World() {
    static uint64_t made = 0;
    number = ++made;
    current = this;
    top = std::make_unique<Node>();
    top->name = "root";
    top->isActive = true;
    sceneNode = top->addChild("scene").get();
}

World::~World() {
    top->bury();
    routines.goOn();  // lets go of the frames of those that ended last
    top.reset();
    current = nullptr;
}

// The order of a frame. Game code relies on it throughout.
void World::frame() {
    ++frameNumber;
    clocks.frame = float(frameLength * clocks.scale);
    clocks.game += frameLength * clocks.scale;
    clocks.real += frameLength;

    auto touches = std::move(input);
    input.clear();
    for (auto& touch : touches) guarded("input", touch);
    firstSteps();
    auto step = [](std::vector<Ref<Component>>& list, void (Component::*operation)()) {
        std::erase_if(list, [](auto& part) { return !part; });
        for (size_t i = 0, count = list.size(); i < count; ++i) {
            Component* part = list[i];
            if (part->enabled && part->active()) guarded("step", [&] { (part->*operation)(); });
        }
    };
    step(stepping, &Component::onFrame);
    routines.run(false);
    tweens.run();
    routines.goOn();
    step(lateStepping, &Component::onLateFrame);
    if (layout) layout();
    if (render) render();
    routines.run(true);
    destroyDoomed();
    if (sceneOpened) replaceScene();
}

Wait World::openScene(const std::string& path) {
    nextScene = path;
    sceneOpened = std::make_shared<Ending>();
    return {Wait::Kind::ending, 0, {}, sceneOpened};
}

void World::replaceScene() {
    auto opened = std::move(sceneOpened);
    sceneNode->destroy();
    destroyDoomed();
    sceneNode = top->addChild("scene").get();
    if (!createTemplate(nextScene, sceneNode)) logs::error("no scene " + nextScene + "; an empty one is shown");
    routines.release(*opened);
}

void World::firstSteps() {
    auto waiting = std::move(starting);
    starting.clear();
    for (auto& [ref, since] : waiting) {
        Component* part = ref;
        if (!part) continue;
        if (since == frameNumber || !part->active() || !part->enabled) {
            starting.push_back({part, since});
            continue;
        }
        guarded(part->type->name.c_str(), [&] { part->onFirstFrame(); });
        if (part->type->steps) stepping.push_back(part);
        if (part->type->lateSteps) lateStepping.push_back(part);
    }
}

void World::destroyDoomed() {
    for (size_t i = 0; i < doomed.size(); ++i) {
        Node* node = doomed[i];
        if (!node) continue;
        if (node->isActive) node->leave();
        node->bury();
        node->detach();
        delete node;
    }
    doomed.clear();
    for (size_t i = 0; i < doomedParts.size(); ++i)
        if (Component* part = doomedParts[i]) part->node().drop(*part);
    doomedParts.clear();
}
