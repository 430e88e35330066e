#pragma once
#include "engine/space/particles.h"
#include "framework/popups/popup.h"

/// Plays particles again and again: each time that they have ended and the timer comes round.
class ComParticleAutoPlay : public Component {
public:
    BIND_OPTIONAL(Particles, TargetParticle);  ///< otherwise the first below
    SETTING(float, PlayDuration, 0.5f);
    double Timer = 0;  ///< game time of the next try

    void onShow() override { Timer = 0; }
    void onFirstFrame() override;
    void onFrame() override;
};

/// An effect that plays for a time, and then waits hidden for its next use.
class GameEiffectControl : public Component {
public:
    bool InUse = true;
    float lifeTimer = 0.5f;

    /// Both give null when there is no such template. `GetEffect` plays at once, `Create` only with `StarUse`.
    static Ref<GameEiffectControl> GetEffect(const std::string& tPath, Node* tParent, vec3 position, float timer);
    static Ref<GameEiffectControl> Create(const std::string& tPath, Node* tParent, float timer, float moveY);
    void Init(float timer) { lifeTimer = timer; }
    void StarUse(vec3 position, float timer);  ///< plays high above that place of the world

private:
    Routine play();
};

/// A closing screen whose one key grows in and then breathes.
class GameEndPopup : public ZubPopupBase {
public:
    BIND(Node, DownloadBtn, CeffiParticle);

    void ProcessStart() override;
    void ProcessShowFinished() override;
};
