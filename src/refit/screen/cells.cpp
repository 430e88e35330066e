/*
 * Builds what the player taps in the refit screen: the groups, the parts of a group and the rows
 * of the bill. Choosing something raises an event and does not change the cell directly; group and
 * part cells redraw when they hear the events that they joined in Init. Whether a part is shown or
 * paid is asked of GameRefitUiControl::Instance. Without a screen, neither is taken to be so.
 */
#include "refit/screen/cells.h"
#include "core/analytics.h"
#include "core/game_data.h"
#include "core/zub_keys.h"
#include "refit/rules/part_lists.h"
#include "refit/rules/parts_boxes.h"
#include "refit/screen/popups.h"
#include "refit/screen/refit_screen.h"

COMPONENT(GameRefitUiCategory);
COMPONENT(GameRefitUiItem);
COMPONENT(GameRefitPreviewItem);

namespace {
// A paid part is given an empty currency, which hides the token beside the text. An unpaid part
// without a currency also loses the token, but still shows its number.
void showPrice(const PartData& part, bool paid, Text* amount, Image* token) {
    std::string currency = paid ? "" : part.GetCurrencyKey();
    amount->text = paid ? "txt_refit_preview_enough" : ZubKeys::GetStringStr(float(part.CostValue));
    token->sprite = currency.empty() ? "" : ZubKeys::GetCurrencyIcon(currency, "s");
    token->node().show(!currency.empty());
}
}

std::string categoryIcon(PartType group, const std::string& size) {
    return "_refit_cate/ico_refit_cate_" + nameOf(group) + size;
}

std::string categoryName(PartType group) { return PartData{.Type = group}.GetNameKey(); }

Ref<GameRefitUiCategory> GameRefitUiCategory::Create(int pGroup, Node* pParent) {
    auto cell = create<GameRefitUiCategory>("_Popup/GameRefitUiCategory", pParent);
    cell->Init(pGroup);
    return cell;
}

void GameRefitUiCategory::Init(int pGroup) {
    SelfGroup = pGroup;
    SelfType = PartType(pGroup);
    node().name = "Category_" + nameOf(SelfType);
    TextName->text = categoryName(SelfType);
    ImageIcon->sprite = categoryIcon(SelfType);
    ZubEvents::RefitSelectCateAc.add(this, &GameRefitUiCategory::OnSelectCateEvent);
}

void GameRefitUiCategory::OnBtnClickEvent() {
    if (IsSelect) return;
    ZubEvents::RefitSelectCateAc(SelfGroup);
    Analytics::SendEventByDic("CarRefit_cate_select", {{"Refit_category", std::to_string(SelfGroup)}});
}

void GameRefitUiCategory::OnSelectCateEvent(int pGroup) {
    // Every group cell hears the same event and compares it with its own group, so the one chosen
    // before clears itself.
    IsSelect = pGroup == SelfGroup;
    showChosenCategory(ImageBg, ImageIcon, IsSelect);
}

void showChosenCategory(Widget* ground, Image* icon, bool chosen) {
    ground->look = chosen ? "category.chosen" : "category";
    fromText(chosen ? "category.ink" : "pale", icon->tint);
}

Ref<GameRefitUiItem> GameRefitUiItem::Create(PartPtr pData, Node* pParent) {
    auto cell = create<GameRefitUiItem>("_Popup/GameRefitUiItem", pParent);
    cell->Init(std::move(pData));
    return cell;
}

void GameRefitUiItem::Init(PartPtr pData) {
    SelfData = std::move(pData);
    bool clean = SelfData->IsClean;
    NormalUiRoot->show(!clean);
    CleanUiRoot->show(clean);
    if (!clean) ImageIcon->sprite = SelfData->GetIcon();
    // Decided once here; later refreshes touch only the amount, the selection and the price.
    BtnBuy->show(PartsBoxes::comesFree(*SelfData));
    // Called directly for the first drawing, since the event brings only later changes.
    OnItemRefreshEvent();
    ZubEvents::RefitRefreshItemAc.add(this, &GameRefitUiItem::OnItemRefreshEvent);
}

void GameRefitUiItem::OnItemRefreshEvent() {
    auto screen = GameRefitUiControl::Instance;
    IsSelect = screen && screen->isShown(*SelfData);
    UpdateAmount();
    SetSelectState();
}

void GameRefitUiItem::UpdateAmount() {
    int owned = GameData::GetPartAmount(SelfData->Id);
    TextAmount->text = formatText("x{0}", owned);
    // Hides the text's parent, so that no frame is left around an amount of 0.
    TextAmount->node().parent()->show(owned > 0);
}

void GameRefitUiItem::SetSelectState() {
    for (auto& mark : {SelectUi, ShownUi}) mark->show(IsSelect);
    ImageBg->look = IsSelect ? "cell.on" : "cell.off";
    // Asked again at each refresh, because a purchase or a new shelf copy can turn a price into
    // the paid text.
    auto screen = GameRefitUiControl::Instance;
    showPrice(*SelfData, screen && screen->isPaid(*SelfData), CostPriceText, CostPriceImage);
    PriceRow->show(!IsSelect);
    // A chosen cell keeps this root even without a currency, while its price row is hidden. An
    // unchosen cell without a currency shows neither.
    CostUiRoot->show(IsSelect || !SelfData->GetCurrencyKey().empty());
}

void GameRefitUiItem::ProcessClick() {
    if (!IsSelect) ZubEvents::RefitSelectItemAc(SelfData);
}

void GameRefitUiItem::ClickChildBtn(std::string pName) {
    bool clean = SelfData->IsClean;
    if (pName == "BtnReview") {
        ProcessClick();
    } else if (pName == "BtnBuy" && !clean) {
        offerForVideo();
    } else if (clean && (pName == "BtnReset" || pName == "BtnBuy")) {
        Analytics::SendEventByDic("CarRefit_item_restore", {{"Refit_category", groupKey(SelfData->Type)}});
        // BtnReset gets through even when the clean cell is already chosen, because
        // RefitVisit::tryOn gives a repeated clean suspension a meaning: it switches between the
        // factory's stance and the paid one. BtnBuy on a chosen cell does nothing.
        if (pName == "BtnReset" || !IsSelect) ZubEvents::RefitSelectItemAc(SelfData);
    }
}

void GameRefitUiItem::offerForVideo() {
    auto offer = ZubDialogManager::CreatePopup<GameRefitBuyPopup>("_Popup/GameRefitBuyPopup");
    // The popup reads SelfData in ProcessStart, so it has to be set before that runs.
    offer->SelfData = SelfData;
    // Refreshes through the event, so that all listening cells count the new copy, not just this
    // one.
    offer->BuyResultAc.add(this, [](int) { ZubEvents::RefitRefreshItemAc(); });
}

void GameRefitPreviewItem::UpdateUis(PartPtr pData) {
    SelfPart = std::move(pData);
    IconImage->sprite = SelfPart->GetIcon();
    auto screen = GameRefitUiControl::Instance;
    showPrice(*SelfPart, screen && screen->isPaid(*SelfPart), PriceText, PriceImage);
    PartKeys->show(SelfPart->Type != PartType::Suspension);  // that has its own key to undo it
    BtnGet->show(PartsBoxes::mayHold(*SelfPart));
}

void GameRefitPreviewItem::ClickChildBtn(std::string pName) {
    if (pName == "BtnGet") openPopup("_Popup/GameLotteryPopup");
    auto screen = GameRefitUiControl::Instance;
    if (pName != "RmBtn" || !screen) return;
    PartPtr fitted = screen->SelfCar->CurPartDic.valueOr(groupKey(SelfPart->Type));
    // Taking a row off the bill is done by choosing what is fitted in that group, or the clean
    // part if nothing is. The preview thus goes back by the same event as a tap on a cell.
    ZubEvents::RefitSelectItemAc(fitted ? fitted : PartLists::cleanPart(SelfPart->Type));
}
