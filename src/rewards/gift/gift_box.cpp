/*
 * Plays a gift box in a studio whose film the caller's image shows. The order is showIn, drop,
 * open. RotateAxis runs only between the landing and the opening, since it would work against the
 * turn back to the front.
 */
#include "rewards/gift/gift_box.h"
#include "engine/space/particles.h"
#include "framework/sound/sound_manager.h"

COMPONENT(GiftBox);

namespace {
constexpr float dropHeight = 1;   // metres
constexpr float openAngle = 112;  // degrees
constexpr float windUp = 0.3f;    // seconds until the lid gives way
}

Ref<GiftBox> GiftBox::showIn(Image* image, const std::string& path, Node* owner) {
    auto box = create<GiftBox>(path, owner);
    box->RotateAxis->enabled = false;
    box->Lift->position.y = dropHeight;
    box->Lift->hide();
    image->sprite = box->Film->sprite();
    return box;
}

Routine GiftBox::drop() {
    playSound("_Sounds/LevleUp_01");
    Lift->show();
    Lift->scale = vec3(0.3f);
    scaleTo(Lift, 1, 0.4f, Ease::backOut);
    co_await moveYTo(Lift, 0, 0.4f, Ease::quadOut);
    RotateAxis->enabled = true;
}

// Takes 2.5 s in all: 0.3 to face the front, 0.3 to wind up and 1.9 for the lid and what follows.
Routine GiftBox::open() {
    RotateAxis->enabled = false;
    co_await turnTo(&RotateAxis->node(), vec3(0), 0.3f, Ease::quadOut);
    // Not awaited: it runs beside this routine, and both wait for windUp, so the sound falls
    // together with the lid.
    boxOpen();
    co_await seconds(windUp);
    playSound("_Sounds/openbox");
    co_await seconds(1.9);
}

/// It crouches and rattles, then leaps as the lid flies back.
Routine GiftBox::boxOpen() {
    tween(this, 0, 1, windUp, Ease::linear,
          [this](float share) { BoxAnim->angles.z = share < 1 ? 5 * std::sin(share * 6 * glm::pi<float>()) : 0; });
    co_await scaleTo(BoxAnim, {1.12f, 0.8f, 1.12f}, windUp, Ease::quadOut);
    playParticles(openbox_02);
    scaleTo(BoxAnim, 1, 0.45f, Ease::backOut);
    moveYTo(BoxAnim, 0.16f, 0.18f, Ease::quadOut).times(2, true);
    tween(this, 0, openAngle, 0.4f, Ease::backOut, [this](float angle) { Lid->angles.x = angle; });
}
