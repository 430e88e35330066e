// The bill of what is tried on, and its purchase.
#include "core/analytics.h"
#include "core/game_data.h"
#include "core/tutorial_steps.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "framework/game/game_manager.h"
#include "framework/popups/dialog_manager.h"
#include "framework/sound/sound_manager.h"
#include "framework/widgets/tip_message.h"
#include "refit/screen/refit_screen.h"

namespace {
// In the units of the bill's own frame, which the template scales.
constexpr float billShownX = -494, billHiddenX = 100;
constexpr float rowHeight = 118, roomBesideRows = 236;
// Further rows are reached by scrolling; the bill grows no taller.
constexpr float mostRows = 3;  // that show at once

void showSum(Text* text, float sum) {
    text->text = ZubKeys::GetStringStr(sum);
    // Hides the parent, so that a sum of 0 takes its surroundings with it.
    text->node().parent()->show(sum > 0);
}

/// Each currency with its own tokens, coins below cash.
void showSpent(float gold, float gems, vec2 from) {
    constexpr vec2 below{0, -230};
    Node* layer = ZubDialogManager::uiParent();
    if (gold > 0) GameManager::ComCostMoneyParticle(layer, gold, from);
    if (gems > 0) GameManager::ComCostGoldParticle(layer, gems, gold > 0 ? from + below : from);
}
}

// Brings the rows into line with unpaidParts. Rows are kept by group, so another part of the same
// group reuses its row. The scores are updated even while the screen is not shown; the bill is
// not.
void GameRefitUiControl::InitReviewList() {
    ScoreRoot->UpdateCarInfoPanel(*SelfCar);
    if (!UiShowed) return;
    auto parts = unpaidParts();
    PreviewUiDic_Outlook.eraseIf([&](Ref<GameRefitPreviewItem> row) {
        if (std::ranges::count(parts, row->SelfPart->Type, &PartData::Type)) return false;
        row->node().hide();
        row->node().destroy();
        return true;
    });
    for (const PartPtr& part : parts) {
        auto& row = PreviewUiDic_Outlook[part->Type];
        if (!row) {
            row = create<GameRefitPreviewItem>("_Popup/GameRefitPreviewItem_Outlook", &PreviewParent_Outlook->node());
            // Only a new row moves the list; updating an old one leaves it where the player
            // scrolled.
            PreviewParent_Outlook->scrollToShare(1, true);
        }
        row->UpdateUis(part);
    }
    // Comes last, since the count and the height are taken from the rows that remain.
    CalcuteTotalCost();
}

void GameRefitUiControl::CalcuteTotalCost() {
    sumUp();
    float rows = float(PreviewUiDic_Outlook.size());
    slideBill(rows > 0);
    if (rows == 0) return;  // it slides out as it was
    BillCount->text = std::to_string(PreviewUiDic_Outlook.size());
    showSum(PreviewGold_Outlook, PreviewCost_Gold);
    showSum(PreviewGem_Outlook, PreviewCost_Gem);
    // Rows can add up to 0 when all their parts are spares or lie on the shelf; the key then
    // offers to apply them.
    PreviewBuyText->text = PreviewCost_Gold + PreviewCost_Gem > 0 ? "txt_refit_preview_buy" : "txt_refit_preview_apply";
    float shown = std::min(rows, mostRows);
    // Five rows count as three: 236 + 3 * 118 = 590, plus two gaps. A single row gives 354 and no
    // gap.
    PreviewRoot_Outlook->h = roomBesideRows + shown * rowHeight + PreviewParent_Outlook->gap * (shown - 1);
}

void GameRefitUiControl::slideBill(bool shown) {
    Node* bill = &PreviewRoot_Outlook->node();
    // Input stops as soon as the bill starts to leave, so a tap on the way out can't buy.
    PreviewRoot_Outlook->takesInput = shown;
    // An earlier slide must not go on pulling the bill the other way.
    cancelTweens(bill);
    if (shown) bill->show();
    // Hiding waits for the end of the slide, while showing has to come before it, or the movement
    // would not be seen.
    moveXTo(bill, shown ? billShownX : billHiddenX, slideTime, Ease::quadOut).then([this, shown] {
        PreviewRoot_Outlook->node().show(shown);
    });
}

void GameRefitUiControl::buyPreviews() {
    bool lesson = GameData::CurFtueStep == TutorialStep::refit;
    // Both sums have to be covered before anything is bought, so that a purchase is not left half
    // done. A lesson skips this test, but checkOut still looks at the money for each part.
    if (!lesson && !(canAfford(ZubKeys::GemKey, PreviewCost_Gem) && canAfford(ZubKeys::GoldKey, PreviewCost_Gold)))
        return;
    for (auto& [group, row] : PreviewUiDic_Outlook)
        Analytics::SendEventByDic("CarRefit_item_buy", {{"Refit_id", row->SelfPart->Id}});
    // The rows are reported before this call, while they still list what is being bought.
    SaveRefitData(lesson ? Checkout::lesson : Checkout::pay);
    playSound("_Sounds/drill");
}

void GameRefitUiControl::SaveRefitData(Checkout way) {
    // checkOut decides what is due and takes the money only through this callback.
    Receipt receipt =
        checkOut(way, [](const std::string& currency, float price) { spend(currency, price, "购买改装件"); });
    for (PartType group : receipt.putBack) showFitted(group);
    // Drawn from the receipt, not from the previewed costs, so a lesson sends no tokens flying.
    showSpent(receipt.spentGold, receipt.spentGem, ui::placeOf(&PreviewBuyText->node()));
    BtnOkUi->show(!NewChangeTypes.empty());
    showWish();
    // After the purchase, as paid marks and shelf amounts may have changed.
    ZubEvents::RefitRefreshItemAc();
    // Names only the first currency that fell short, even if both did.
    if (way != Checkout::discard && !receipt.lacking.empty())  // who leaves was told by the question
        ZubTipMessage::Show(ZubKeys::GetNotEnoughKey(receipt.lacking.front()), receipt.lacking.front());
}
