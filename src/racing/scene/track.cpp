/*
 * Turns the model of a track into the data a race is driven on, and shows the race's events on
 * that model. onCreate() gathers the marker nodes by name and prepares colliders for sight tests;
 * course() reads line, grid, gates and bottles from the nodes, and stage() builds the Race from
 * that. The race knows bottles by index among those shown, so layOutPickups() has to come before
 * stage().
 */
#include "racing/scene/track.h"

COMPONENT(Checkpoint);
COMPONENT(NitroBox);
COMPONENT(SpawnpointContainer);
COMPONENT(RundoTrackHandler);

namespace {
constexpr int bottlesInGroup = 3;

flat::Pose poseOf(const Node* node) { return {flat::of(worldPosition(node)), flat::yawOf(flat::of(forwardOf(node)))}; }

std::vector<flat::Pose> posesOf(const RefList<Node>& nodes) {
    std::vector<flat::Pose> poses;
    for (const Node* node : nodes) poses.push_back(poseOf(node));
    return poses;
}
}

void NitroBox::take() {
    Look->hide();
    playParticles(Sparkle);
    after(Race::boxReturnsAfter, [this] { Look->show(); });
}

void RundoTrackHandler::onCreate() {
    Instance = this;
    gather("Line_", pathContainer);
    gather("Grid_", spawnpointContainer);
    gather("ReplayCamera_", CinemaCamsParent);
    for (Node* section : node().descendants("Section_")) {
        sections.push_back(section->add<MeshCollider>());
        sections.back()->enabled = false;
    }
    if (EndTipText) EndTipText->hide();
    layOutPickups();
}

void RundoTrackHandler::gather(const char* namePart, Node* container) {
    for (Node* mark : node().descendants(namePart)) setParentInPlace(mark, container);
}

void RundoTrackHandler::layOutPickups() {
    for (Node* group : PickupGroup) {
        // Below 0.33 one bottle is missing, below 0.66 only one is there, otherwise all are. With
        // bottle 1 chosen, a luck of 0.2 shows 0 and 2, and 0.5 shows just 1.
        float luck = world().random.share();
        int chosen = world().random.whole(0, bottlesInGroup);
        for (int bottle = 0; bottle < bottlesInGroup; ++bottle)
            group->child(bottle)->show(luck < 0.33f ? bottle != chosen : luck < 0.66f ? bottle == chosen : true);
    }
}

bool RundoTrackHandler::hides(vec3 place, vec3 from) const {
    // The direction is not normalised, so distances count in parts of the way: a hit at 0.5 is
    // halfway to the place and hides it, one at 1.5 lies behind it.
    Ray sight{from, place - from};
    return std::ranges::any_of(sections, [&](const Ref<MeshCollider>& section) {
        auto met = section->meet(sight.through(glm::inverse(worldMatrix(&section->node()))));
        return met && met->distance < 1;
    });
}

RefList<NitroBox> RundoTrackHandler::nitroBoxes() const {
    RefList<NitroBox> boxes = node().findAll<NitroBox>();
    std::erase_if(boxes, [](auto& box) { return !box->node().shown(); });
    return boxes;
}

Course RundoTrackHandler::course() const {
    auto nodes = posesOf(pathContainer->descendants());
    Course course{.grid = posesOf(spawnpointContainer->find<SpawnpointContainer>()->spawnpoints())};
    if (nodes.size() < 3 || course.grid.empty())
        throw std::runtime_error(node().path() + ": the track needs nodes named Line_… and Grid_…");
    course.line = RacingLine(nodes);
    // Needs the finished line, for finish, triggers and gates are all stored as distances along
    // it.
    auto distanceOf = [&](const Node* mark) { return course.line.distanceOf(poseOf(mark).place); };
    course.finish = distanceOf(FinishLine);
    for (auto& box : nitroBoxes()) course.nitroBoxes.push_back(poseOf(&box->node()).place);
    for (Node* trigger : node().descendants("NitroTrigger")) course.nitroTriggers.push_back(distanceOf(trigger));
    for (auto& gate : node().findAll<Checkpoint>())
        course.checkpoints.push_back({distanceOf(&gate->node()), gate->checkpointType, gate->timeToAdd});
    return course;
}

Race& RundoTrackHandler::stage(const RaceRules& rules) {
    race = std::make_unique<Race>(course(), rules);
    // Takes the same list, in the same order, that course() has just read, so the race's index
    // finds the right bottle.
    race->onNitroBox = [boxes = nitroBoxes()](Racer&, size_t box) { boxes[box]->take(); };
    for (auto& gate : node().findAll<Checkpoint>()) gate->node().show(rules.counts(gate->checkpointType));
    return *race;
}

void RundoTrackHandler::setStartLight(vec3 colour) {
    if (StartLight) StartLight->colour = vec4(colour, 1);
}
