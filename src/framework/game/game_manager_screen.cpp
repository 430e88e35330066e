/*
 * Keeps the main screen's keys in step with the game: red dots, the ringing phone, the pulsing
 * market key, the gift's countdown, and the effects of spending. The static checks can be called
 * from anywhere and mostly do nothing without an Instance, while the rest works on the nodes that
 * findKeys looks up by name, so that must run first. Each check computes its state afresh, so
 * repeated calls do no harm, except for the gift's, which counts them.
 */
#include "core/cars/car_save_data.h"
#include "core/cars/king_cars.h"
#include "core/game_data.h"
#include "core/messages/messages.h"
#include "core/tasks/tasks.h"
#include "core/tutorial_steps.h"
#include "core/zub_keys.h"
#include "engine/data/clock_text.h"
#include "framework/game/game_manager.h"
#include "framework/game/sale_button.h"
#include "framework/widgets/numbers.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
// In counts of CheckGiftBtn: the offer is gone at 599, and at 600 the counter returns to 0.
constexpr int giftEnds = 599, giftStartsAgain = 600;

void showCost(const char* particles, Node* parent, double amount, std::optional<vec2> place) {
    constexpr float effectTime = 1.5f, numberHeight = 100;
    vec2 from = place.value_or(ui::placeOf(parent));
    // Without a place the effect starts at the parent's own. The burst is removed after 1.5
    // seconds; the number is started 100 units away from it.
    auto burst = createTemplate(particles, parent);
    ui::setPlace(burst, from);
    world().tweens.after(effectTime, burst, [burst] { burst->destroy(); });

    auto number = ComReducingAnim::Create(parent, "ComReducingAnim");
    // Fractions are cut off, not rounded: a cost of 12.9 is shown as 12.
    number->PriceTxt->text = "-" + ZubKeys::GetStringStr(std::trunc(amount));
    number->PriceTxt->colour = "#E5F1A3";
    number->PriceTxt->size = 70;
    number->startAt(from + vec2(0, numberHeight));
}
}

void GameManager::findKeys() {
    // The pairs hold references, so the assignment below fills the members themselves. A name not
    // found is logged and leaves its member null.
    std::pair<Ref<Node>&, const char*> keys[] = {
        {Btn_MessageBtn, "MessageBtn"}, {Btn_CarMarket, "RecycleCarBtn"},   {Btn_Task, "TaskBtn"},
        {Btn_Daily, "DailyBtn"},        {Btn_CarRefit, "ToCarShowRoomBtn"}, {Btn_RefitRace, "ReiftRacePanelBtn"},
        {Btn_Drive, "BtnRoots[0]"},     {Btn_MainStore, "MainStoreBtn"},    {Btn_GiftBtn, "GiftBtn"},
    };
    for (auto& [key, name] : keys)
        if (!(key = node().findNode(name))) logs::error(std::string("_Hud/Main.xml has no key named ") + name);
}

void GameManager::CheckMessageCount() {
    if (!Instance) return;
    Instance->RedPoint_Message->show(Messages::hasSomethingToRead() || GameData::HaveNewDialogSkin > 0);
    Instance->ringPhone(Messages::rings());
}

// Called at each check of the messages, so it returns when nothing has changed; otherwise the
// shaking would start over each time.
void GameManager::ringPhone(bool rings) {
    if (rings == phoneRinging.running()) return;
    Ref<Node> icon = &Btn_MessageBtn->findBelow<Image>()->node();
    phoneRinging.cancel();
    // The tween may have been cut off in mid-swing and would leave the icon tilted.
    icon->angles.z = 0;
    if (!rings) return;
    constexpr float period = 1.6f, shaking = 0.6f, degrees = 14, swingsPerSecond = 5;
    phoneRinging = tween(icon, 0, period, period, Ease::linear, [icon](float time) {
                       // Shakes for 0.6 s of each 1.6 s. At five swings a second that makes three
                       // whole swings, so the icon is upright again when the rest begins and does
                       // not jump. The first peak of 14 degrees comes at 0.05 s.
                       icon->angles.z = time < shaking
                                            ? degrees * std::sin(time * swingsPerSecond * 2 * std::numbers::pi_v<float>)
                                            : 0;
                   }).repeat();
}

bool GameManager::showroomOpen() {
    auto hasFiveStars = [](auto& entry) { return entry.second->Stars() > 4; };
    // Either way is enough: a step beyond the refit lesson, or a single car with five stars, even
    // if the tutorial is not that far.
    return GameData::CurFtueStep > TutorialStep::refit ||
           std::ranges::any_of(GameData::SaveData->AllCarDic, hasFiveStars);
}

void GameManager::CheckCarsPort() {
    if (Instance) Instance->Btn_CarRefit->show(showroomOpen());
}

void GameManager::SetCarMarketAnimEnable(bool pEnable) {
    if (!Instance) return;
    Ref<Node> holder = Instance->Btn_CarMarket->parent();
    cancelTweens(holder);
    // Back to full size first, or a pulse cut off halfway would become the starting size of the
    // next one.
    holder->scale = vec3(1);
    if (pEnable) scaleTo(holder, 1.05f, 1, Ease::quadInOut).repeat(true);
}

void GameManager::CheckRaceEnable() {
    if (Instance) Instance->Btn_RefitRace->hide();
}

void GameManager::CheckUiState() {
    CheckRaceEnable();
    // A null car asks for the check without a new car, so the test of its stars is skipped.
    if (Instance) Instance->OnGetNewCarEvent(nullptr);  // a level may open a blend
}

void GameManager::CheckGiftBtn() {
    int time = GiftTimer++;
    // Offered from GiftDuration up to 598, so the text counts down from 599 - GiftDuration to 1.
    // In group 0 of the test the button stays hidden, though the counter runs on.
    bool offered = time >= GiftDuration && time < giftEnds && GameData::Abtest_GP_ABCTest != 0;
    Btn_GiftBtn->show(offered);
    if (offered) Text_GiftTime->text = minuteClock(giftEnds - time);
    if (time >= giftStartsAgain) GiftTimer = 0;
}

void GameManager::OnGetNewCarEvent(ZubEvents::Car pCar) {
    bool tooPlain = pCar && pCar->Stars() <= 4;
    RedPoint_CarKing->show(!tooPlain && KingCars::hasCarsForABlend() && Tasks::EnableCarKing());
}

void GameManager::ComCostMoneyParticle(Node* Parent, double num, std::optional<vec2> pWorldPos) {
    showCost("moneyParticle", Parent, num, pWorldPos);
}

void GameManager::ComCostGoldParticle(Node* Parent, double num, std::optional<vec2> pWorldPos) {
    showCost("goldParticle", Parent, num, pWorldPos);
}

void GameManager::SaleBtnItemCreate(std::shared_ptr<MessageItem> CurMessage, Node* Parent, vec2 pWorldPos) {
    // Only one such button exists at a time, so the earlier one goes first. Instance must be alive
    // here, unlike in the removal.
    SaleBtnItemDestory();
    Instance->SaleBtnItem = GameSaleBtnItem::Create(CurMessage, Parent);
    Instance->SaleBtnItem->dropAndFly(pWorldPos, Instance->Btn_Task);
}

void GameManager::SaleBtnItemDestory() {
    // The member is emptied before the node is destroyed, so it is not left pointing at the old
    // button, and a second call finds nothing to do.
    if (auto button = Instance ? std::exchange(Instance->SaleBtnItem, nullptr) : nullptr) button->node().destroy();
}
