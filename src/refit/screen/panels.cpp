/*
 * Fills three panels: the car's score bars, the gain of the part just chosen, and the customer's
 * wish. They work out their contents at each call and don't listen for changes, so the caller has
 * to call again when parts or the order change. The bars are matched to scoreTitles by position,
 * and the part panel takes its title from the same table.
 */
#include "refit/screen/panels.h"
#include "core/messages/messages.h"
#include "core/zub_keys.h"
#include "refit/rules/part_lists.h"
#include "refit/screen/cells.h"

COMPONENT(RefitScores);
COMPONENT(RefitPartScore);
COMPONENT(RefitWish);

namespace {
constexpr int largestGain = 999999;
constexpr float barTime = 0.25f;

/// In the order of the bars.
const OrderedMap<std::string, std::string> scoreTitles{{ZubKeys::AccScore, "txt_car_race_acceleration_title"},
                                                       {ZubKeys::TopSpScore, "txt_car_race_topspeed_title"},
                                                       {ZubKeys::ControlScore, "txt_car_race_nitro_title"}};

// No gain, or a loss, gives an empty text. A gain of 1200000 is shown as +999999.
std::string gainText(int gain) { return gain > 0 ? formatText("+{0}", std::min(gain, largestGain)) : ""; }
}

void RefitScores::UpdateCarInfoPanel(CarData& car) {
    size_t bar = 0;
    for (auto& [key, title] : scoreTitles) {
        int base = car.GetBaseScoreByType(key), added = car.GetAddScoreByType(key, &car.PreviewPartDic);
        float full = ZubKeys::ScorePerDic.at(key);
        // With a base of 300, 150 added and a full score of 600, the base bar stands at 0.5 and
        // the added bar runs to 0.75. Both stop at 1.
        BaseBars[bar]->fill = std::min(float(base) / full, 1.f);
        // A fill still running from the previous part would otherwise compete with the new one.
        cancelTweens(&AddedBars[bar]->node());
        fillTo(AddedBars[bar], std::min(float(base + added) / full, 1.f), barTime, Ease::quadOut);
        BaseTexts[bar]->text = std::to_string(base);
        // The index moves on here, so this has to stay the last use of bar in the loop.
        AddedTexts[bar++]->text = gainText(added);
    }
    TotalBaseText->text = std::to_string(car.GetTotalBaseScore());
    TotalGainText->text = gainText(car.GetTotalScore(&car.PreviewPartDic) - car.GetTotalBaseScore());
}

void RefitPartScore::SetSelectItemInfo(const PartData* pData) {
    // Hidden first, so that each early return leaves it hidden.
    node().hide();
    if (!pData || pData->IsClean) return;
    // Only the first score with a gain is shown, in the order of CarScoreKeys. Its key must also
    // be in scoreTitles.
    auto key =
        std::ranges::find_if(ZubKeys::CarScoreKeys, [&](auto& key) { return pData->AllScoreDic.valueOr(key) > 0; });
    if (key == ZubKeys::CarScoreKeys.end()) return;
    PartIcon->sprite = pData->GetIcon();
    ScoreTitle->text = scoreTitles.at(*key);
    ScoreGain->text = gainText(pData->AllScoreDic.at(*key));
    node().show();
}

bool RefitWish::hasOne() { return Messages::CurMessage && Messages::hasWish; }

// Needs a running order, as it reads CurMessage without a check; hasOne tells whether there is
// one.
void RefitWish::show() {
    PartType group = Messages::RefitType;
    PartPtr part = GameData::PartDataAllDic.valueOr(Messages::RefitId);
    MessageAvatarImage->sprite = "role/" + Messages::CurMessage->CustomerId;
    MessagePartTypeImage->sprite = categoryIcon(group, "");
    // If RefitId leads to no part, the icon of the group stands in for the part's.
    MessagePartTypeImage->node().show(!part);
    MessageTipImage->sprite = part ? part->GetIcon() : "";
    MessageTipText->with =
        std::ranges::count(PartLists::CateOrderList, group) ? categoryName(group) : "ui_refit_wish_other";
    node().show();
}

void RefitWish::SetMessageState(bool fulfilled) {
    MessagePartBgImage->look = fulfilled ? "plate.green" : "plate.blue";
    // Grows only when it was hidden, so repeated calls for a fulfilled wish don't replay the
    // effect.
    if (fulfilled && !MessageFinishUi->shown()) {
        cancelTweens(MessageFinishUi);
        MessageFinishUi->scale = vec3(0);
        scaleTo(MessageFinishUi, 1, 0.2f, Ease::backOut);
    }
    MessageFinishUi->show(fulfilled);
}
