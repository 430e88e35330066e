/*
 * Plays a queue of spoken lines: the guide slides in, each line is typed letter by letter, waits
 * for a tap and gives way to the next, and at the end the guide slides out and the popup closes.
 * `CurState` carries the taps from the button handler to the running routine. Callers can hold a
 * line with `heldAt` and meanwhile light up a target with `spotlight`; the card then moves out of
 * the light, and `aside` remembers by how much.
 */
#include "framework/guide/speech_popup.h"
#include "config/localization.h"
#include "core/game_data.h"
#include "core/tables/car_tables.h"
#include "engine/ui/canvas/unicode.h"
#include "framework/guide/hand_popups.h"
#include "framework/sound/sound_manager.h"
#include <cmath>

COMPONENT(GuideFigure);
COMPONENT(GameDialogPopup);

namespace {
constexpr float slideTime = 0.15f, letterTime = 0.03f, tipFadeTime = 0.1f, spotTime = 0.3f;
constexpr int allLetters = 999;
}

void GuideFigure::onCreate() {
    image = node().find<Image>();
    resting = image->sprite;
}

// The sprite name is put together anew each frame from the resting name, the mood and the face, as
// in resting + "_worried" + "_talk". A speaking mouth is open for 0.12 of every 0.22 seconds and
// hides the blink, which takes the last 0.13 of every 3.1.
void GuideFigure::onFrame() {
    double time = world().clocks.game;
    bool speaks = !IsIdle && std::fmod(time, 0.22) < 0.12, blinks = std::fmod(time, 3.1) > 2.97;
    image->sprite = resting + mood + (speaks ? "_talk" : blinks ? "_blink" : "");
    node().position.y = std::round(float(std::sin(time * (IsIdle ? 2.2 : 9)) * 3));
}

Ref<GameDialogPopup> GameDialogPopup::say(std::vector<std::string> lines, const std::string& place,
                                          const std::string& role, float veil) {
    auto speech = ZubDialogManager::CreatePopup<GameDialogPopup>("_Popup/GameDialogPopup");
    if (speech) speech->SetConfig(role, place, std::move(lines), true, veil);
    return speech;
}

void GameDialogPopup::SetConfig(const std::string& pRole, const std::string& pPlace, std::vector<std::string> pContents,
                                bool pUseMultiLang, float pBgAlpha) {
    RoleUis[0]->node().show(pRole == pip);
    RoleUis[1]->node().show(pRole == granny);
    // The comparison serves as index: 0 for `pip`, 1 for any other role.
    RoleAnim = RoleUis[pRole != pip];
    RaceMark->node().show(pRole != pip);
    RoleImage->sprite = "role/" + pRole;
    RoleName->text = "txt_role_name_" + pRole;
    // Negative lets the guide leave after the last line. A positive value makes `playLines` set it
    // to 0 there and wait until someone changes it.
    ShouldStay = -1;
    DialogPlace = pPlace;
    DialogContents = std::move(pContents);
    UseMultiLanguage = pUseMultiLang;
    BgCanvasAlpha = pBgAlpha;
}

// Lines count from 1. The wait ends when that line is tapped or the popup is gone, but the speech
// stays on the line until `WaitDialog` changes, for instance by a call for a later line.
Wait GameDialogPopup::heldAt(int line) {
    WaitDialog = line;
    return until([self = Ref<GameDialogPopup>(this), line] {
        return !self || (self->CurDialog == line && self->CurState == tapped);
    });
}

void GameDialogPopup::ProcessStart() {
    GuidePopup::ProcessStart();
    if (!RoleAnim) RoleAnim = RoleUis[0];
    RoleRoot->position.x = RoleHidePosX;
    DialogText->text.clear();
    RoleImage->node().show(!UseAnim2D);
    RoleAnim->node().show(UseAnim2D);
    TipCanvas->alpha = 0;
    // With no radius the light paints a plain veil without a hole.
    SpotLight->radius = 0;
    SpotLight->alpha = BgCanvasAlpha;
    TipRoot->hide();
    playLines();
}

Routine GameDialogPopup::playLines() {
    WriteTool = DialogText->node().findOrAdd<TextWriterTool>();
    CurState = typing;
    CurDialog = 0;
    co_await moveXTo(RoleRoot, RoleShowPosX, slideTime, Ease::quadOut);
    while (!DialogContents.empty()) {
        co_await typeLine();
        co_await until([this] { return CurState == tapped; });
        co_await nextFrame();  // whoever waits for this line sees it tapped
        co_await until([this] { return CurDialog != WaitDialog; });
        fadeTo(TipCanvas, 0, tipFadeTime);
        CurState = typing;
        DialogContents.erase(DialogContents.begin());
    }
    if (ShouldStay > 0) ShouldStay = 0;
    co_await until([this] { return ShouldStay != 0; });
    co_await moveXTo(RoleRoot, RoleHidePosX, slideTime, Ease::quadIn);
    handleBackEvent = true;
    ClosePopup();
}

Routine GameDialogPopup::typeLine() {
    RoleAnim->IsIdle = false;
    RoleAnim->mood = RoleAnim == RoleUis[0] ? moodOf(DialogContents.front()) : "";
    DialogText->text = wordsOf(DialogContents.front());
    ++CurDialog;
    // Counted on the decoded text, so a letter of several bytes takes one step, not several. Forty
    // letters take at least 1.2 seconds.
    WriteTool->Init(0, int(unicode::decode(DialogText->words()).size()));
    // The index is read anew each time: a tap that moves it to the end lets the loop run out after
    // its current wait. So the first tap completes the line and only a second one leaves it.
    while (WriteTool->curIndex < WriteTool->maxLength) {
        co_await seconds(letterTime);
        WriteTool->SetIndex(WriteTool->curIndex + 1);
    }
    fadeTo(TipCanvas, 1, tipFadeTime);
    CurState = waitingForTap;
    RoleAnim->IsIdle = true;
}

std::string GameDialogPopup::moodOf(const std::string& line) const {
    // The underscore keeps numbers whole: a line ending in "_12" does not match "2". A number in
    // both lists counts as worried.
    auto isIt = [&](const std::string& number) { return line.ends_with("_" + number); };
    return std::ranges::any_of(worriedLines, isIt) ? "_worried" : std::ranges::any_of(proudLines, isIt) ? "_proud" : "";
}

std::string GameDialogPopup::wordsOf(const std::string& line) const {
    std::string words = UseMultiLanguage ? GameLocalization::Get(line) : line;
    const CarConfiguration* car = GameData::AllCarConfigurationDic.find(CarId);
    // An unknown car leaves the words as they are, placeholder included.
    return car ? replaceText(words, "XXX", GameLocalization::Get(car->NameKey())) : words;
}

void GameDialogPopup::ClickChildBtn(std::string pName) {
    bool isTyping = CurState == typing && WriteTool->curIndex < WriteTool->maxLength;
    if (pName == "HandBtn") HandClicked = true;
    else if (pName == "BgBtn" && isTyping) WriteTool->SetIndex(std::max(allLetters, WriteTool->maxLength));
    else if (pName == "BgBtn" && CurState == waitingForTap) CurState = tapped;
    else return;
    playSound(guideClickSound);
}

Routine GameDialogPopup::ShowHandTip(GuideTarget pTarget, vec2 pHandOffset, float pRadius) {
    // From here until the end only the lit key can answer; the background must not move the speech
    // on meanwhile.
    SpotLight->blocks = true;
    BgBtn->takesInput = false;
    aimAt(pTarget, pHandOffset, pRadius);
    // `typeLine` may still be fading this canvas in, which would undo the zero below.
    cancelTweens(&TipCanvas->node());
    TipCanvas->alpha = 0;
    SpotLight->softness = 1;
    co_await tween(this, openSpotRadius, pRadius, spotTime, Ease::quadOut,
                   [this](float now) { SpotLight->radius = now; });
    TipRoot->show();
    // Cleared last, so that a tap from before the hand was shown does not end the wait.
    HandClicked = false;
    co_await until([this] { return HandClicked; });
    // Stops the per-frame placing first. The card stays where it moved to, and `aside` still tells
    // how far that is from its home.
    stopAiming();
    SpotLight->radius = 0;
    SpotLight->blocks = false;
    TipRoot->hide();
    BgBtn->takesInput = true;
}

/// The shorter way from its home, up or down, on which the card leaves the light and stays on the screen.
float GameDialogPopup::wayToClear(const GuideTarget& target, float radius) const {
    constexpr float gap = 8, head = 62;  // the guide looks over the card
    const float edge = ui::screen().size.y / 2 - gap, lit = target.lit(radius).y + gap;
    // Taking `aside` off measures from the card's home. Measured from where it stands now, a card
    // that had moved clear would get 0 and jump back into the light.
    const float middle = ui::placeOf(DialogRoot).y - aside, half = ui::sizeOf(DialogRoot).y / 2;
    const float top = middle + half + head, bottom = middle - half;
    const float up = target.place.y + lit - bottom, down = target.place.y - lit - top;
    if (up <= 0 || down >= 0) return 0;
    const bool hasRoomAbove = edge > top + up;
    const bool hasRoomBelow = bottom + down > -edge;
    // Down wins if it fits and is shorter, or if up does not fit; otherwise up, even when neither
    // fits. On a screen 1920 high, a card 300 high at -600 reaches from -750 to -388 with the
    // head. A key 120 high at -500 needs 80 either way with rim and gap: up is 330, down -192.
    // Down ends at -942, inside -952, so the result is -192.
    return hasRoomBelow && (-down < up || !hasRoomAbove) ? down : up;
}

void GameDialogPopup::makeRoom(const GuideTarget& target, float radius) {
    const float way = wayToClear(target, radius);
    // Only the difference is added: from -192 to -200 the card moves by -8, and an unchanged way
    // moves nothing.
    BottomRoot->position.y += way - std::exchange(aside, way);
}

float GameDialogPopup::floorFor(const GuideTarget& target) const {
    const float cardTop = ui::placeOf(DialogRoot).y + ui::sizeOf(DialogRoot).y / 2;
    // A card below the target is the floor for the hand, which would otherwise cover the words.
    return cardTop < target.place.y ? cardTop : GuidePopup::floorFor(target);
}

void GameDialogPopup::standAt(std::function<float()> centre) {
    // The widget keeps the function, so whatever it captures must live as long as the widget does.
    BottomRoot->find<Widget>()->follows = [centre = std::move(centre)] { return vec2(0, centre()); };
}

Routine GameDialogPopup::spotlight(GuideTarget target, float handOffset, float radius) {
    constexpr float moveTime = 0.25f;
    target.follow();  // it may have been lifted or have moved since it was made
    if (float way = wayToClear(target, radius); way != aside) {
        // The card glides away before the aiming starts, because `makeRoom` would shift it in a
        // single frame. `aside` already holds the new way, so `makeRoom` then finds nothing left
        // to add unless the target has moved.
        co_await moveYTo(BottomRoot, BottomRoot->position.y + way - std::exchange(aside, way), moveTime, Ease::quadOut);
    }
    co_await ShowHandTip(target, {handOffset, 0}, radius);
}
