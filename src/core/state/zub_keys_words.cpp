/*
 * Translates between the game's internal currency names and the words and pictures around them.
 * One table holds the picture and text keys of the currencies, and the getters pick a column from
 * it; where a row leaves a text out, the currency's own name is returned. The rest turns the words
 * of the data sheets into currency keys and puts the name of the current customer's car into chat
 * lines.
 */
#include "config/localization.h"
#include "config/sheet.h"
#include "core/message_item.h"
#include "core/messages/messages.h"
#include "core/selling/sell_yard.h"
#include "core/tables/car_tables.h"
#include "core/zub_keys.h"
#include "engine/data/text.h"

const std::vector<std::string> ZubKeys::CarScoreKeys{TopSpScore, AccScore, ControlScore};
const OrderedMap<std::string, float> ZubKeys::ScorePerDic{{AccScore, 100}, {TopSpScore, 600}, {ControlScore, 200}};
const OrderedMap<std::string, float> ZubKeys::ScoreFacDic{{AccScore, 2}, {TopSpScore, 3}, {ControlScore, 1.5f}};
const std::vector<std::string> ZubKeys::Role_Customer{"character_x", "character_x1"};
const std::vector<std::string> ZubKeys::Role_Lumbra{"character_006"};

namespace {
/// A currency's picture, and the keys of its texts. A card's picture has words on it, so its path is a text too.
struct CurrencyLook {
    // A field that a row below does not name is null, and the getters rely on that to see what is
    // missing.
    const char *icon, *iconKey, *name, *description, *use;
};
// The rows are partial on purpose of the lookup: PopKey has a picture but no name, while GiftKey,
// RvFreeKey and VipKey have a name but no picture.
const OrderedMap<std::string, CurrencyLook> looks{
    {ZubKeys::PopKey, {.icon = "Icons/ico_fame"}},
    {ZubKeys::GoldKey, {.icon = "Icons/icon_dollar", .name = "txt_currency_name_gold"}},
    {ZubKeys::GemKey, {.icon = "Icons/icon_gold", .name = "txt_currency_name_gem"}},
    {ZubKeys::DriveOilKey, {.icon = "Icons/ico_drive_oil", .name = "txt_power_name_driveoil"}},
    {ZubKeys::BoxKey, {.icon = "Icons/ico_box_daily"}},
    {ZubKeys::GiftKey, {.name = "txt_currency_name_gift"}},
    {ZubKeys::RvFreeKey, {.name = "txt_currency_name_freerv"}},
    {ZubKeys::VipKey, {.name = "txt_currency_name_vip"}},
    {ZubKeys::RvTicketKey,
     {.icon = "Icons/iocn_ticket",
      .name = "txt_currency_name_rvticket",
      .description = "txt_currency_des_card_rvticket",
      .use = "txt_currency_des_card_rvticket"}},
    {ZubKeys::Card5StarCarKey,
     {.iconKey = "image_card_5star",
      .name = "txt_currency_name_card_5star",
      .description = "txt_currency_des_card_5star",
      .use = "txt_currency_use_card_5star"}},
    {ZubKeys::CardRepairKey,
     {.iconKey = "image_card_repair",
      .name = "txt_currency_name_card_repair",
      .description = "txt_currency_des_card_repair",
      .use = "txt_currency_use_card_repair"}},
    {ZubKeys::CardBrokenKey,
     {.iconKey = "image_card_broken",
      .name = "txt_currency_name_card_broken",
      .description = "txt_currency_des_card_broken",
      .use = "txt_currency_use_card_broken"}},
};

// The member pointer selects the column, so name, use and description share one fallback.
std::string textOf(const std::string& currency, const char* CurrencyLook::* which) {
    const char* key = looks.valueOr(currency).*which;
    return key ? GameLocalization::Get(key) : currency;
}
}

// A translated picture path wins over a fixed one. GoldKey with the postfix "big" gives
// "Icons/icon_dollar_big", whereas a row without a picture gives back the bare name and drops the
// postfix.
std::string ZubKeys::GetCurrencyIcon(Name pName, Name pPostFix) {
    CurrencyLook look = looks.valueOr(pName);
    std::string ending = pPostFix.empty() ? "" : "_" + pPostFix;
    if (look.iconKey) return GameLocalization::Get(look.iconKey) + ending;
    return look.icon ? look.icon + ending : pName;
}

std::string ZubKeys::GetCurrencyName(Name pType) { return textOf(pType, &CurrencyLook::name); }
std::string ZubKeys::GetCurrencyUseTxt(Name pType) { return textOf(pType, &CurrencyLook::use); }

std::string ZubKeys::GetCurrencyDes(Name pType) {
    // Up to level 2 the repair card is described as locked; from level 3 on the text comes from
    // the table.
    if (pType == CardRepairKey && SellYard::CurLevel <= 2)
        return GameLocalization::Get("txt_currency_des_card_repair_locked");
    return textOf(pType, &CurrencyLook::description);
}

// The currency's name is lower-cased along with the rest, so the text keys have to be entirely in
// lower case.
std::string ZubKeys::GetNotEnoughKey(Name pCurrency) { return lowerCaseText("txt_tip_notenough_" + pCurrency); }

std::string ZubKeys::GetCurrencyKeyByStr(Name pType) {
    // Built on the first call and then kept. The words are matched against the sheets and are not
    // shown to the player, so they must not be translated. Note that "金币", literally gold coins,
    // stands for GemKey and not for GoldKey.
    static const SheetWords<const char*> currencies{GoldKey,
                                                    {{"快速维修卡", CardRepairKey},
                                                     {"车辆", CarKey},
                                                     {"金币", GemKey},
                                                     {"配件", RefitKey},
                                                     {"报废保险卡", CardBrokenKey},
                                                     {"体力值", DriveOilKey},
                                                     {"礼包", GiftKey},
                                                     {"免广告券", RvTicketKey},
                                                     {"车辆解锁", CarUnlockKey},
                                                     {"五星保底卡", Card5StarCarKey},
                                                     {"永久免广告", RvFreeKey},
                                                     {"宝箱", BoxKey},
                                                     {"VIP", VipKey}}};
    return currencies(pType);
}

std::string ZubKeys::GetDialgTxtReplace(Name pTxt) {
    const MessagePtr& message = Messages::CurMessage;
    // Without a current message there is no car to name, so the tag stays in the text.
    if (!message) return pTxt;
    // The message's own car decides the type if there is one; otherwise the type noted on the
    // message does.
    const std::string& type = message->SelfCar ? message->SelfCar->Type : message->CarType;
    auto* model = GameData::AllCarConfigurationDic.find(type);
    // English chats take the model's default name, whatever language the rest of the game uses. A
    // type without a configuration falls through to the translated text.
    if (model && GameLocalization::chatsAreEnglish()) return replaceText(pTxt, CarNameTag, model->defaultName);
    return replaceText(pTxt, CarNameTag, GameLocalization::Get("txt_name_CarConfiguration_id_" + type));
}
