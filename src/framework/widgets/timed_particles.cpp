/*
 * Effects and a popup driven by time. `Create` prepares a silent effect, `StarUse` places and
 * starts it, and the routine `play` hides it when its time is up, ready for another `StarUse`.
 * `GetEffect` does both steps in one call.
 */
#include "framework/widgets/timed_particles.h"
#include "engine/space/pose.h"

COMPONENT(ComParticleAutoPlay);
COMPONENT(GameEiffectControl);
COMPONENT(GameEndPopup);

void ComParticleAutoPlay::onFirstFrame() {
    if (!TargetParticle) TargetParticle = node().findBelow<Particles>();
}

void ComParticleAutoPlay::onFrame() {
    if (!TargetParticle || Timer >= world().clocks.game) return;
    // The next try is set even if everything still plays, so a restart may come up to
    // `PlayDuration` after the end.
    Timer = world().clocks.game + PlayDuration;
    for (auto& particles : TargetParticle->node().findAll<Particles>())
        if (!particles->playing()) particles->play();
}

Ref<GameEiffectControl> GameEiffectControl::GetEffect(const std::string& tPath, Node* tParent, vec3 position,
                                                      float timer) {
    auto effect = Create(tPath, tParent, timer, 0);
    if (effect) effect->StarUse(position, timer);
    return effect;
}

Ref<GameEiffectControl> GameEiffectControl::Create(const std::string& tPath, Node* tParent, float timer, float moveY) {
    auto made = createTemplate(tPath, tParent);
    if (!made) return nullptr;
    // Under a parent the template's own position is dropped; without one it is kept. `moveY` is
    // added in both cases.
    made->position = (tParent ? vec3(0) : made->position) + vec3(0, moveY, 0);
    for (auto& particles : made->findAll<Particles>()) {
        // Keeps the particles from starting by themselves before `StarUse`.
        particles->plays = false;
        particles->clear();
    }
    auto effect = made->add<GameEiffectControl>();
    effect->Init(timer);
    return effect;
}

void GameEiffectControl::StarUse(vec3 position, float timer) {
    InUse = true;
    node().show();
    setWorldPosition(&node(), position + vec3(0, 6, 0));
    lifeTimer = timer;
    // A routine left from an earlier use would otherwise wake up and hide the effect in the middle
    // of the new run.
    stopRoutines();
    play();
}

Routine GameEiffectControl::play() {
    playParticles(&node());
    co_await seconds(lifeTimer);
    stopParticles(&node());
    InUse = false;
    node().hide();
}

void GameEndPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    DownloadBtn->scale = vec3(0);
}

void GameEndPopup::ProcessShowFinished() {
    ZubPopupBase::ProcessShowFinished();
    playParticles(CeffiParticle);
    // The breathing starts only after the growth, from 0.9 towards 1, so the two tweens never
    // fight over the scale.
    scaleTo(DownloadBtn, 0.9f, 0.4f, Ease::backOut).then([this] { scaleTo(DownloadBtn, 1, 1).repeat(true); });
}
