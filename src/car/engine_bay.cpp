/*
 * Sets up the moving parts of an engine bay and shows its state: filters, battery charge and
 * grime. `onCreate` hangs the parts below handles through `mount`, which also notes their resting
 * places in `seats`. `ForceSetAsGood` returns the handles to those places, however they were
 * moved, turned or scaled since.
 */
#include "car/engine_bay.h"
#include "core/game_config.h"
#include "engine/space/pose.h"

COMPONENT(GameOpeEngineHandler);

namespace {

// Relies on the old filter being first in the list, as `onCreate` fills it.
void showOldOrNew(const RefList<Node>& filters, bool old) {
    filters[0]->show(old);
    filters[1]->show(!old);
}

}

/// In the model, +x points at the person who leans over the bay.
void GameOpeEngineHandler::onCreate() {
    constexpr vec3 washerHinge(0, 0, -0.05f);
    auto front = addFrame(vec3(0), 90);
    oilCover = mount("Engine_Cover_Oil", front);
    AntiFreezeCover = mount("AntiFreezeCover", front);
    GlassWaterCover = mount("GlassWaterCover", front, washerHinge);
    OilChipModels = {mount("OilChip_Old", front), mount("OilChip_New", front)};
    AirChipCover = mount("AirChipCover", addFrame(vec3(0), 180));
    // Read before `mount` renames and re-parents the old filter. The frame takes its x and z but
    // not its height.
    auto airBox = addFrame(EngineRoot->findNode("AirChip_Old")->position * vec3(1, 0, 1), 90);
    AirChipModels = {mount("AirChip_Old", airBox), mount("AirChip_New", airBox)};
    ElectricClip_1 = EngineRoot->findNode("Clip_001");
    ElectricClip_2 = EngineRoot->findNode("Clip_002");
    for (Node* point : {GlassWaterPos, AntiFreezePos, ElectricClip_1, ElectricClip_2}) point->angles = {0, 270, 0};
}

Ref<Node> GameOpeEngineHandler::addFrame(vec3 position, float yaw) {
    auto frame = EngineRoot->addChild("Frame");
    frame->position = position;
    frame->angles.y = yaw;
    return frame;
}

/// Hangs a part of the model below a handle of its name, which rests with zero angles in `frame`.
Ref<Node> GameOpeEngineHandler::mount(const std::string& part, Node* frame, vec3 pivot) {
    auto mesh = EngineRoot->findNode(part);
    auto handle = frame->addChild(std::exchange(mesh->name, "Mesh"));
    // The pivot shifts the handle alone; the mesh then keeps its place in the world, so turning
    // the handle swings it about the hinge.
    handle->position = toLocal(frame, worldPosition(mesh)) + pivot;
    setParentInPlace(mesh, handle);
    seats.emplace_back(handle, handle->position);
    return handle;
}

void GameOpeEngineHandler::InitAirFliter(bool pNeedChange) { showOldOrNew(AirChipModels, pNeedChange); }

void GameOpeEngineHandler::InitOilFliter(bool pNeedChange) { showOldOrNew(OilChipModels, pNeedChange); }

void GameOpeEngineHandler::showCharge(float share) {
    constexpr float emptyLength = 0.15f;
    Node& bar = ElectricProgress->node();
    const ModelNode& part = *ElectricProgress->part;
    bar.scale.x = glm::mix(emptyLength, 1.f, share);
    // Shrinking must not move the bar's high-x end: at share 0 the scale is 0.15, and the bar
    // shifts by 0.85 of `high.x` to make up for it.
    bar.position.x = part.at.x + (1 - bar.scale.x) * ElectricProgress->model->meshes[size_t(part.mesh)].bounds.high.x;
    ElectricProgress->colour = GameConfig::Instance().ElectricColorCurve.at(share);
}

void GameOpeEngineHandler::showGrime(float share, float seconds) {
    for (Node* layer : node().descendants("Grime")) {
        auto grime = layer->find<Surface>();
        grime->picture = "_Car/bay_grime";
        cancelTweens(layer);
        if (seconds > 0) {
            // At a share of 0 the layer is hidden only after the fade, or it would vanish at once.
            fadeTo(grime, share, seconds).then([=] { layer->show(share > 0); });
        } else {
            grime->alpha = share;
            layer->show(share > 0);
        }
    }
}

void GameOpeEngineHandler::ForceSetAsGood() {
    showGrime(0);
    for (auto& [part, seat] : seats) {
        cancelTweens(part);
        part->position = seat;
        part->angles = vec3(0);
        part->scale = vec3(1);
    }
    InitAirFliter(false);
    InitOilFliter(false);
    ElectricProgress->node().show();
    showCharge(1);
}
