/*
 * Plays the inspection of a car. At the start hidden marks are scattered over the picture; once
 * the popup is open, the beam moves every frame while a routine waits for it to pass a mark and
 * then lets that mark pop up. The routine and the frame step share the beam's position and the
 * sign of its speed. When no mark is left, the popup closes.
 */
#include "repair/car_check_popup.h"
#include "core/draws.h"
#include "framework/sound/sound_manager.h"
#include "framework/widgets/effects.h"

COMPONENT(GameCarCheckPopup);

void GameCarCheckPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    CarImage->sprite = "cars/ico_" + SelfCar->Type;
    ScanTrans->position.x = ScanVec.x - 100;
    RefList<Node> freeAnchors;
    for (const OpePtr& operation : SelfCar->AllOpeList) {
        if (OpeData::IsInNacelle(operation->Type)) continue;
        // Each place is used once before any is used again: with five places and seven marks, two
        // places get a second one. The random offset keeps such pairs apart.
        if (freeAnchors.empty()) freeAnchors = PointParent->children();
        Ref<Node> anchor = drawOne(freeAnchors);
        std::erase(freeAnchors, anchor);
        auto mark = createTemplate("_Repair/DamageMark", ScanTrans->parent(),
                                   {{"icon", "_RepairIcon/ico_" + nameOf(operation->Type) + "_s"}});
        mark->position = anchor->position + vec3(drawIn(PointPosVec), drawIn(PointPosVec), 0);
        mark->scale = vec3(0);
        AllPointUis.push_back(mark);
    }
}

float GameCarCheckPopup::drawIn(vec2 range) { return glm::mix(range.x, range.y, float(world().random.share())); }

void GameCarCheckPopup::ProcessShowFinished() {
    ZubPopupBase::ProcessShowFinished();
    handleBackEvent = false;
    ScanTrans->position.x = ScanVec.x;
    playSound("_Sounds/scan");
    animateTitle();
    ProcessCheckPoints();
}

void GameCarCheckPopup::onFrame() {
    constexpr float leftOvershoot = 180;
    float& x = ScanTrans->position.x;
    x += ScanMoveSpeed * float(world().clocks.frame);
    // By default the beam turns at 300 on the right, but on the left it runs on to -480 and then
    // starts again from -300.
    if (x <= ScanVec.y && x >= ScanVec.x - leftOvershoot) return;
    x = x > ScanVec.y ? ScanVec.y : ScanVec.x;
    ScanMoveSpeed = -ScanMoveSpeed;
    ScanTrans->scale.x = ScanMoveSpeed > 0 ? 1 : -1;
}

Routine GameCarCheckPopup::animateTitle() {
    for (size_t dots = 0;; dots = (dots + 1) % 4) {
        showDots(TextTitle.get(), texts::of("txt_repair_check_title"), dots);
        co_await seconds(TitleChangeRate);
    }
}

bool GameCarCheckPopup::justPassed(const Node* mark) const {
    constexpr float wake = 40;
    // Turned by the direction of travel, so that positive means behind. With the beam at 50 and a
    // mark at 30 this is 20 on the way right, and -20 on the way left.
    float behind = (ScanTrans->position.x - mark->position.x) * (ScanMoveSpeed > 0 ? 1.f : -1.f);
    return behind > 0 && behind < wake;
}

Routine GameCarCheckPopup::ProcessCheckPoints() {
    auto passed = [this] { return std::ranges::find_if(AllPointUis, [this](Node* mark) { return justPassed(mark); }); };
    do {
        co_await seconds(drawIn(PointTimeVec));
        // A car without such repairs still gets a short scan before the popup closes.
        if (AllPointUis.empty()) break;
        co_await until([=, this] { return passed() != AllPointUis.end(); });
        scaleTo(*passed(), 1, 0.3f, Ease::backOut);
        playSound("_Sounds/effect_pop");
        // The search is repeated instead of keeping its iterator, which erasing would invalidate.
        // The mark itself stays on the picture.
        AllPointUis.erase(passed());
    } while (!AllPointUis.empty());
    co_await seconds(0.3);
    handleBackEvent = true;
    ClosePopup();
}
