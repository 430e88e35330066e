/*
 * Holds the one current world and runs its frames. A frame first replaces the scene if one is
 * asked for, advances the clocks, then takes mail and input, and steps components, physics,
 * routines and tweens before layout and drawing. Components wait in a starting list until their
 * first step, which enters them in the lists of those stepped. Doomed nodes and components are
 * deleted together near the end of the frame, and also during a scene change and when the world
 * ends.
 */
#include "engine/core/world.h"
#include "engine/core/log.h"
#include "engine/core/template.h"
#include "engine/data/afresh.h"
#include "engine/data/files.h"
#include <utility>

static World* current = nullptr;

World& world() {
    if (!current) throw std::logic_error("there is no world: a test needs a TestGame");
    return *current;
}

bool World::exists() { return current; }

// The root is made before current is set, so making a Node must not call world(). The resets and
// addChild run after it and may.
World::World() : number(++detail::worldsMade), top(std::make_unique<Node>()) {
    current = this;
    startAfresh();
    forgetTemplates();
    top->name = "root";
    top->isActive = true;
    sceneNode = top->addChild("scene");
}

// Burying the tree may doom more objects, hence the second round. Routines stop while the nodes
// still exist, and current is cleared last so that all these steps can still reach world().
World::~World() {
    destroyDoomed();
    top->bury();
    destroyDoomed();
    routines.stopAll();
    top.reset();
    current = nullptr;
}

// Whether a component is enabled and active is asked at its turn, so one component can switch off
// a later one in the same frame. New components join these lists in firstSteps(), outside this
// loop.
static void stepAll(std::vector<Ref<Component>>& components, void (Component::*step)()) {
    std::erase_if(components, [](auto& component) { return !component; });
    for (Component* component : components)
        if (component->enabled && component->active())
            guarded(component->classInfo().name.c_str(), [&] { (component->*step)(); });
}

// The order of a frame. Game code relies on it throughout.
void World::frame() {
    savedFiles().beginStep();
    if (sceneLoading()) loadScene();  // not at the end, or a picture of this frame would show it empty

    // Counted up after the scene is loaded, so components made with the scene bear the earlier
    // number and can have their first step in this very frame.
    ++frameNumber;
    clocks.frame = float(frameLength * clocks.scale);
    clocks.game += frameLength * clocks.scale;
    clocks.real += frameLength;

    mailbox.deliver();
    takeInput();
    firstSteps();
    stepPhysics();
    stepAll(stepping, &Component::onFrame);
    routines.run(Routines::Moment::midFrame);
    tweens.run();
    routines.goOn();
    stepAll(lateStepping, &Component::onLateFrame);
    if (layout) guarded("layout", layout);
    if (render) guarded("drawing", render);
    routines.run(Routines::Moment::frameEnd);
    destroyDoomed();
    savedFiles().endStep();
}

void World::takeInput() {
    keys.fresh.reset();
    // The list is swapped out first: input added by a handler waits for the next frame.
    for (auto& happening : std::exchange(input, {})) guarded("input", happening);
}

void World::firstSteps() {
    for (auto& waiting : std::exchange(starting, {})) {
        Component* component = waiting.component;
        if (!component) continue;
        // One made in this frame, or inactive or disabled, goes back into the fresh list and is
        // tried again each frame.
        if (waiting.createdInFrame == frameNumber || !component->active() || !component->enabled) {
            starting.push_back(waiting);
            continue;
        }
        const ComponentClass& type = component->classInfo();
        guarded(type.name.c_str(), [&] { component->onFirstFrame(); });
        if (type.physicsSteps) physicsStepping.push_back(component);
        if (type.steps) stepping.push_back(component);
        if (type.lateSteps) lateStepping.push_back(component);
    }
}

void World::stepPhysics() {
    if (clocks.scale <= 0) return;
    stepAll(physicsStepping, &Component::onPhysicsStep);
    if (physics) guarded("physics", physics);
}

// The last calls of an object may doom others; these go in the same frame.
void World::destroyDoomed() {
    // Taking both lists out before walking them lets last calls doom further objects, which the
    // next round picks up. An entry whose object has already gone reads as null and is skipped.
    while (!doomed.empty() || !doomedParts.empty()) {
        for (Node* node : std::exchange(doomed, {})) {
            if (!node) continue;
            if (node->isActive) node->leave();
            node->bury();
            node->detach();
            delete node;
        }
        for (Component* component : std::exchange(doomedParts, {}))
            if (component) component->node().drop(*component);
    }
}

// A second call before the change replaces the path but keeps the Ending, so both callers go on
// when the later scene stands.
Wait World::openScene(const std::string& path) {
    nextScene = path;
    progress = 0;
    if (!sceneOpened) sceneOpened = std::make_shared<Ending>();
    return {Wait::Kind::ending, 0, {}, sceneOpened};
}

void World::loadScene() {
    // Stays 1 if there is no preloader or it fails, and loading then goes ahead.
    progress = 1;
    if (preloadScene) guarded("loading of a scene", [this] { progress = preloadScene(nextScene); });
    if (progress < 1) return;
    // Ending and path are taken out first, so that an openScene() made while the scenes change
    // counts as a new request.
    auto opened = std::move(sceneOpened);
    std::string path = nextScene;
    sceneNode->destroy();
    // The old scene is gone before anything of the new one is created.
    destroyDoomed();
    sceneNode = top->addChild("scene");
    sceneNode->setIndex(0);
    // Without a slash, rfind gives npos, and adding 1 wraps to 0: the whole path is the name.
    nameOfScene = path.substr(path.rfind('/') + 1);
    createTemplate(path, sceneNode);
    routines.release(*opened);
}
