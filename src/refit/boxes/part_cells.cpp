/*
 * Draws an owned part as a cell and lets a tap melt copies of it. In plain mode the tap opens
 * GameDissolveTipsPopup, whose answer melts the copies, pays the coins and raises events that the
 * parts shop listens to. In select mode the tap flips a tick, which the shop collects later.
 */
#include "refit/boxes/part_cells.h"
#include "core/analytics.h"
#include "core/game_data.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "refit/boxes/dissolve_popups.h"
#include "refit/boxes/parts_popup.h"
#include "refit/rules/parts_boxes.h"

COMPONENT(PartFace);
COMPONENT(GameLotteryUiItem);

std::string shelfIconOf(const PartData& part) {
    if (part.Type == PartType::Decal) return formatText("_refit_item/ico_refit_decal_{0:D3}", part.OrderInt());
    if (part.Type == PartType::Color) return formatText("_refit_item/ico_refit_color_{0:D3}", part.OrderInt());
    return part.GetIcon();
}

// The rebuild for the current group comes first; the refresh after it then finds matching cells
// and just redraws them.
void showShelfAnew() {
    ZubEvents::LotteryRefitSelectCateAc(GameLotteryPopup::NowGroup);
    ZubEvents::RefitRefreshItemAc();
}

void PartFace::show(const PartData& part) {
    ImageIcon->sprite = shelfIconOf(part);
    TextStar->sprite = "_carlevel/ico_carLevel_" + PartsBoxes::gradeOf(part) + "_s";
    TextName->text = "id_" + part.Id;
    TextAmount->text = formatText("x{0}", GameData::GetPartAmount(part.Id));
}

// The part is moved into SelfData, so the node's name and the face must read it before that.
Ref<GameLotteryUiItem> GameLotteryUiItem::Create(PartPtr part, Node* parent) {
    auto cell = create<GameLotteryUiItem>("_Popup/GameLotteryUiItem", parent);
    cell->node().name = "Part_" + part->Id;
    cell->Face->show(*part);
    cell->SelfData = std::move(part);
    cell->SetSelectState(false);
    return cell;
}

// A change of mode clears the tick either way, so select mode starts with nothing chosen.
void GameLotteryUiItem::SetSelectState(bool on) {
    SelectState = on;
    SelectMode->show(on);
    SelectChange(false);
}

void GameLotteryUiItem::SelectChange(bool state) {
    IsSelect = state;
    Face->Card->look = state ? "cell.on" : "cell.off";
    SelectMaskImage->show(state);
}

void GameLotteryUiItem::ClickBtn(std::string name) {
    if (name != "DissolveBtn") return;
    if (SelectState) SelectChange(!IsSelect);
    else if (!IsDissove() && GameData::GetPartAmount(SelfData->Id) > 0) DissolveSelf();
}

/// The question answers for itself: the shop, opened above, may sell a part, and the shelf then has new cells.
void GameLotteryUiItem::DissolveSelf() {
    question = ZubDialogManager::CreatePopup<GameDissolveTipsPopup>("_Popup/GameDissolveTipsPopup");
    question->SelfData = SelfData;
    question->DissolveAc.add(question.get(), [part = SelfData, place = ui::placeOf(&node())](int copies) {
        if (copies <= 0) return;
        int coins = PartsBoxes::melt(*part, copies);
        payForMelting(coins, place);
        Analytics::SendEventByDic("Coin_get", {{"position", "抽奖"}, {"number", std::to_string(coins)}});
        // Melting 2 of 3 copies just redraws the faces; melting all 3 rebuilds the shelf, because
        // the cell has nothing left to offer.
        if (GameData::GetPartAmount(part->Id) > 0) ZubEvents::RefitRefreshItemAc();
        else showShelfAnew();
    });
}
