// How a group of the dialog sheets becomes an order: its kind, its people and its reward.
#include "core/cars/special_cars.h"
#include "core/draws.h"
#include "core/messages/messages.h"
#include "core/messages/order_cars.h"
#include "core/messages/single_chats.h"
#include "core/popularity.h"
#include "core/tables/market_tables.h"
#include "core/zub_keys.h"
#include "engine/core/log.h"
#include <algorithm>

namespace {
constexpr const char* spareCustomer = "character_008";
constexpr int humanPowered = 2;
constexpr int mostUnlistedReward = 99;

/// 0 for a role that stands for itself.
int poolOfRole(const std::string& role) {
    // A role found in both lists counts for pool 1, as that list is asked first.
    if (std::ranges::count(ZubKeys::Role_Customer, role)) return 1;
    return std::ranges::count(ZubKeys::Role_Lumbra, role) ? 2 : 0;
}

// Draws a name for a role that stands for a pool and notes it in `CustomerDic`; other roles keep
// their own id and get no entry there. Whoever comes first, drawn or not, becomes `CustomerId`.
void castRoles(MessageItem& order, const DialogGroup& group) {
    for (const std::string& role : group.CustomerArray) {
        std::string customer = role;
        if (int pool = poolOfRole(role)) order.CustomerDic[role] = customer = Messages::GetRandomName(pool);
        if (order.CustomerId.empty()) order.CustomerId = customer;
    }
}

// Stories and the daily sale are passed over, so a customer drawn for one of them can turn up in
// another order at the same time.
bool isWriting(const std::string& customer) {
    for (const MessagePtr& order : GameData::MessageItemList) {
        if (order->CurGroup().IsStory || order->DialogGroup == SingleChat::dailySale) continue;
        for (auto& [role, player] : order->CustomerDic)
            if (player == customer) return true;
    }
    return false;
}

bool isDrawable(const std::string& model) {
    CarData car;
    car.Type = model;
    return car.CanInRandom();
}

OrderedMap<std::string, int> drawUnlistedReward() {
    std::vector<std::string> kinds{ZubKeys::PopKey, ZubKeys::GoldKey};
    // A nonzero draw leaves just one of the two kinds; on zero the order pays both.
    if (drawBetween(0, 1)) kinds = {drawOne(kinds)};
    OrderedMap<std::string, int> reward;
    for (const std::string& kind : kinds) reward[kind] = drawBetween(1, mostUnlistedReward);
    return reward;
}
}

MessagePtr Messages::GetMessage(const std::string& pGroup) {
    const PhoneMessageType* kind = MessageItem::kindOf(pGroup);
    if (!kind) {
        logs::info("No order is added: the dialog sheets have no group \"" + pGroup + "\" of a known kind.");
        return nullptr;
    }
    if (pGroup == SingleChat::dailySale && isListed(pGroup)) return nullptr;

    auto order = std::make_shared<MessageItem>();
    order->Index = MessageItem::CurMessageIndex;
    order->DialogGroup = pGroup;
    order->Type = *kind;
    // Comes before `castRoles`, which takes names out of the saved pools: an order that fails for
    // want of a car uses up no customer. `Type` and `DialogGroup` must be set by now, as the
    // choice rests on them.
    if (!chooseOrderCar(*order)) return nullptr;
    order->RewardDic = GetRandomReward(pGroup);
    castRoles(*order, order->CurGroup());
    return order;
}

std::string Messages::GetRandomName(int pGroup) {
    Saved<std::string> stored(pGroup == 1 ? "RandomRoleNamesKey" : "RandomRoleNamesKey_2");
    std::vector<std::string> pool;
    if (std::string text = stored; !text.empty()) fromJson(text, pool, "the saved pool of customers");
    // Done before the test for an empty pool, so that one with nothing but unknown ids is filled
    // anew.
    std::erase_if(pool, [](const std::string& id) { return !GameData::CustomerDataDic.has(id); });
    if (pool.empty())
        for (auto& [id, customer] : GameData::CustomerDataDic)
            if (customer.Group == pGroup) pool.push_back(id);

    // Whoever is writing leaves the stored pool too, and so waits for the next refill. If nobody
    // remains, the spare customer is returned and the stored pool stays as it was.
    std::erase_if(pool, isWriting);
    if (pool.empty()) return spareCustomer;
    std::string drawn = drawOne(pool);
    std::erase(pool, drawn);
    stored = toJson(pool);
    return drawn;
}

std::string Messages::GetRandomUnlockedCar(int pLimitCarType, int pOffset, bool pNotSuperCar,
                                           const std::string& pLimitCar) {
    // A positive `pOffset` counts as 0. At level 5 an offset of -2 gives chapter 3; at level 2 it
    // gives 0, which is raised to 1.
    int lastChapter = std::max(Popularity::CarPopularityLevel() + std::min(pOffset, 0), 1);
    std::vector<std::string> models;
    for (auto& [index, level] : GameData::AllCurGLDOder) {
        const std::string& type = level.CarTypeID;
        const CarConfiguration* model = GameData::AllCarConfigurationDic.find(type);
        if (!model || level.CurGroupID > lastChapter || level.CurID <= 0 || !isDrawable(type)) continue;
        if (pLimitCarType >= 0 && model->CarType != pLimitCarType) continue;
        if (pNotSuperCar && CarData::SuperSportCar(type)) continue;
        if (!pLimitCar.empty() && (type == pLimitCar || model->CarType == humanPowered)) continue;
        models.push_back(type);
    }
    // The fallback passes none of the filters above, so a caller gets a model even when nothing
    // fits.
    return models.empty() ? SpecialCar::first : drawOne(models);
}

// The cost must be below the pay: a part for 500 doesn't fit an order that brings 500. Suspension
// has a single price, taken from the level's row instead of the parts.
bool Messages::paysFor(const MessageItem& order, PartType wish) {
    int pay = order.RewardDic.valueOr(ZubKeys::GoldKey);
    if (wish == PartType::Suspension) return GameData::LevelGld() && GameData::LevelGld()->SuspensionCost < pay;
    return std::ranges::any_of(GameData::PartDataGroupDic.valueOr(int(wish)), [pay](const PartPtr& part) {
        return part->isTuningPart() && part->GetCurrencyKey() == ZubKeys::GoldKey && part->CostValue < pay;
    });
}

// Draws only when the group or the level has no row. Otherwise the sheet's amounts hold, with gold
// and `RefitKey` times the level: 300 in the row becomes 1200 at level 4.
OrderedMap<std::string, int> Messages::GetRandomReward(const std::string& pId) {
    const auto* row = GameData::DialogRewardDic.find(pId);
    if (!row || !GameData::LevelGld()) return drawUnlistedReward();

    const CarPopularityLevelGLD& level = *GameData::LevelGld();
    OrderedMap<std::string, int> reward;
    for (auto& [kind, amount] : *row)
        reward[kind] = kind == ZubKeys::GoldKey || kind == ZubKeys::RefitKey ? amount * level.Level : amount;
    if (const DialogGroup* group = GameData::DialogGroupDic.find(pId); group && !group->IsStory)
        reward[ZubKeys::PopKey] = level.DialogExp;
    // Must stay after the rule for popularity above, which would otherwise replace `PriceOffExp`
    // for a group that is no story.
    if (pId == SingleChat::discount) {
        reward[ZubKeys::GoldKey] = level.PriceOffCash;
        reward[ZubKeys::PopKey] = level.PriceOffExp;
    }
    return reward;
}
