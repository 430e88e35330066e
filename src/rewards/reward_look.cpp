/*
 * Turns a reward line into pictures and localized words for cells and popups. A few tests sort the
 * line into money, card, car or part, and icons and texts are then chosen by chains of such tests,
 * where the first match wins and a line that matches none gives an empty string. The order within
 * a chain matters, as a special kind has to be tested before the wider one that contains it.
 */
#include "rewards/reward_look.h"
#include "config/localization.h"
#include "core/activities/goal_events.h"
#include "core/cars/part_data.h"
#include "core/game_data.h"
#include "core/market/market_levels.h"
#include "core/tables/car_tables.h"
#include "core/tables/market_tables.h"
#include "core/tables/reward_tables.h"
#include "core/zub_keys.h"
#include "engine/data/text.h"

namespace {
std::string textOf(const std::string& key) { return GameLocalization::Get(key); }
std::string shortAmount(const RewardData& line) { return ZubKeys::GetStringStr(float(line.AssetAmount)); }
// Drive oil is worded and counted like money, but isMoney excludes it, so code that flies money to
// a bar passes it by.
bool isPoured(const RewardData& line) { return RewardLook::isMoney(line) || line.AssetType == ZubKeys::DriveOilKey; }
}

bool RewardLook::isMoney(const RewardData& line) {
    return line.AssetType == ZubKeys::GoldKey || line.AssetType == ZubKeys::GemKey;
}

bool RewardLook::isCard(const RewardData& line) {
    const std::string& type = line.AssetType;
    return type == ZubKeys::RvTicketKey || type == ZubKeys::CardRepairKey || type == ZubKeys::CardBrokenKey ||
           type == ZubKeys::Card5StarCarKey;
}

bool RewardLook::isCar(const RewardData& line) {
    bool named = line.AssetType == ZubKeys::CarKey || line.AssetType == ZubKeys::CarUnlockKey;
    // An id that the car table lacks is no car here, whatever its type says, so it gets no car
    // texts or pictures.
    return named && GameData::AllCarConfigurationDic.find(line.AssetId);
}

const CarKingGld* RewardLook::king(const RewardData& line) {
    // A negative Order means a plain car. An Order without a table entry also gives null, and the
    // line is then pictured and named as plain.
    return isCar(line) && line.Order >= 0 ? CarKingGld::find(line.AssetId, line.Order) : nullptr;
}

PartPtr RewardLook::Part(const RewardData& line) {
    return line.AssetType == ZubKeys::RefitKey ? GameData::PartDataAllDic.valueOr(line.AssetId) : nullptr;
}

std::string RewardLook::Icon(const RewardData& line, Size size) {
    // Cash also passes isPoured, so it has to come before that test to get its own pictures.
    if (line.AssetType == ZubKeys::GoldKey)
        return size == large ? "Icons/ico_money_daily_03_XL" : "Icons/ico_money_daily_01";
    if (isPoured(line) || isCard(line)) return ZubKeys::GetCurrencyIcon(line.AssetType, size == large ? "XL" : "L");
    if (line.AssetType == ZubKeys::DialogSkinKey) return formatText("events/wallpaper_{0}", line.Order);
    if (auto part = Part(line)) return part->GetIcon();
    // A king car passes isCar as well, so it is looked up first; otherwise it would get the plain
    // picture of its type.
    if (auto king = RewardLook::king(line)) return king->GetIcon();
    return isCar(line) ? "cars/ico_" + line.AssetId : "";
}

std::string RewardLook::Name(const RewardData& line) {
    if (isPoured(line)) {
        bool cash = line.AssetType == ZubKeys::GoldKey;
        return textOf("txt_" + (cash ? "cash" : lowerCaseText(line.AssetType)) + "_name_reward");
    }
    if (isCard(line) || line.AssetType == ZubKeys::RvFreeKey) return ZubKeys::GetCurrencyName(line.AssetType);
    if (line.AssetType == ZubKeys::DialogSkinKey) return textOf(formatText("dialog_skin_item_{0}", line.Order));
    if (auto part = Part(line)) return textOf(part->GetNameKey());
    if (auto king = RewardLook::king(line)) return king->GetName();
    return isCar(line) ? modelName(line.AssetId) : "";
}

std::string RewardLook::modelName(const std::string& carType) {
    auto model = GameData::AllCarConfigurationDic.find(carType);
    return model ? textOf(model->NameKey()) : "";
}

std::string RewardLook::carDescription(const RewardData& line) {
    if (auto king = RewardLook::king(line)) return king->GetDes();
    // isCar has already found this entry, so the lookup can rely on it.
    return isCar(line) ? textOf(GameData::AllCarConfigurationDic.at(line.AssetId).DesKey()) : "";
}

std::string RewardLook::marketNews(const std::string& carType) {
    if (MarketLevels::isReached(carType)) return textOf("txt_getreward_unlockcar_tips");
    // Until the car's market level is reached, the text is filled with its CurGroupID.
    return formatText(textOf("ui_market_sells_from"), GameData::CurCarTypeGldDic.at(carType).CurGroupID);
}

std::string RewardLook::Count(const RewardData& line, bool shortCash) {
    // An amount of 1500 gives "+1500" here; with shortCash it goes through GetStringStr below.
    if (line.AssetType == ZubKeys::GoldKey && !shortCash) return formatText("+{0}", line.AssetAmount);
    if (isPoured(line)) return "+" + shortAmount(line);
    // The AssetId of this card is a car type, so the model's name goes before the amount.
    if (line.AssetType == ZubKeys::Card5StarCarKey) return modelName(line.AssetId) + " x" + shortAmount(line);
    if (isCard(line)) return "x" + shortAmount(line);
    if (Part(line)) return formatText("x{0}", line.AssetAmount);
    return isCar(line) ? Name(line) : "";
}

std::string RewardLook::caption(const RewardData& line) {
    if (isPoured(line)) return counted(Name(line), "+", shortAmount(line));
    // This card names the model it is for and shows no amount; the other cards reach the last
    // line.
    if (line.AssetType == ZubKeys::Card5StarCarKey)
        return formatText(textOf("tip_buy_car_txt_card"), modelName(line.AssetId));
    if (isCar(line)) return carDescription(line);
    std::string name = Name(line);
    if (Part(line))
        return counted(formatText(textOf("txt_show_refit_reward_format"), textOf("txt_com_rare"), name), "X",
                       shortAmount(line));
    return name.empty() ? "" : counted(name, "X", std::to_string(line.AssetAmount));
}

std::string RewardLook::counted(const std::string& name, const std::string& sign, const std::string& amount) {
    return formatText("{0} <color=#00fffe>{1}{2}</color>", name, sign, amount);
}

std::string RewardLook::reason(const MixRewardGld& goal) {
    static const OrderedMap<int, const char*> keys{
        {0, "popup_day7_tab_login_title_item_x"}, {1, "popup_day7_tab_levelup_title_item_x"},
        {2, "popup_day7_tab_challenge_item_x"},   {3, "popup_day7_tab_order_title_item_x"},
        {11, "popup_day7_buy_car_title_item_x"},  {12, "popup_day7_tab_order_title_item_x"},
        {13, "popup_day7_tab_login_title_item_x"}};
    static const OrderedMap<std::string, const char*> keysOfGroups{{MayDayEvent::buyGroup, "ui_busy_buy"},
                                                                   {MayDayEvent::raceGroup, "ui_busy_race"}};
    bool grouped = !goal.Group.empty();  // its type is 0, though it is no day
    // A type without a key, such as 21, gives null and so an empty reason.
    const char* key = grouped ? keysOfGroups.valueOr(goal.Group) : keys.valueOr(goal.Type);
    // An ungrouped goal of type 0 counts its days from Id 0, so Id 6 reads as 7; other goals put
    // in their target.
    return key ? formatText(textOf(key), goal.Type == 0 && !grouped ? goal.Id + 1 : goal.TargetNum) : "";
}
