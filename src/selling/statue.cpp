/*
 * Puts the statue on a spot and dresses it as stone or gilded. The look is settled once in
 * onCreate, while each tap asks GameData afresh.
 */
#include "selling/statue.h"
#include "core/draws.h"
#include "core/game_data.h"
#include "engine/space/particles.h"
#include "framework/widgets/tip_message.h"

COMPONENT(ModelWorkerStatue);

Ref<ModelWorkerStatue> ModelWorkerStatue::placeOn(Node* spot) {
    spot->destroyChildren();
    auto statue = create<ModelWorkerStatue>("Trophy_001", spot);
    statue->node().name = "ModelWorkerStatue";
    return statue;
}

// A win that comes later does not change the look; calling placeOn again does, as it builds a new
// statue.
void ModelWorkerStatue::onCreate() {
    bool won = GameData::IsModelWorkerStatueFinish();
    Stone->show(!won);
    Gilded->show(won);
    Sparkle->show(won);
    Statue->TappedEvent.add(this, &ModelWorkerStatue::tapped);
}

void ModelWorkerStatue::tapped() {
    if (!GameData::IsModelWorkerStatueFinish()) return tappedWhileGrey();
    playParticles(Sparkle);
    ZubTipMessage::Show(formatText("ui_trophy_tap_{0}", drawBetween(1, 3)));
}
