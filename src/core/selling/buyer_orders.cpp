/*
 * Draws buyers' orders into numbered slots, uses them up and refills them on a timer. A `CarOrder`
 * is only a slot number whose accessors read and write the key store, so its copies share one
 * state and the cached list need not be updated after a redraw. `RefrushCarOrder` writes a whole
 * order, `consume` closes it and may start the clock, and `refill` redraws closed slots as that
 * clock allows. The dealers with faces also serve the quick sales.
 */
#include "core/selling/buyer_orders.h"
#include "core/cars/car_types.h"
#include "core/cars/colours.h"
#include "core/cars/part_data.h"
#include "core/draws.h"
#include "core/market/market.h"
#include "core/refill_grid.h"
#include "core/zub_keys.h"
#include <algorithm>
#include <set>

// The clamp before each write keeps the count at 0 when more buyers go than it holds.
const Saved<int> BuyerOrders::CarBuyerCount = Saved<int>::with(
    "GameSellCarBuyerCountKey",
    {.initial = CarBuyerMaxCount, .beforeWrite = [](int count) { return std::clamp(count, 0, CarBuyerMaxCount); }});

namespace {
constexpr int offerForUnknownClass = 100000, minutesSooner = 15;
constexpr int normalTerms = 0, specialTerms = 1;  // dimensions of the sheet

using Terms = OrderedMap<std::string, std::string>;

/// Never the last of the type's colours, unless it has only one.
std::string drawColour(const std::string& type) {
    auto* colours = GameData::CarColorDic.find(type);
    if (!colours || colours->empty()) return "";
    // Relies on the colours being keyed "1", "2" and so on. Five colours give a draw from 1 to 4;
    // a single one gives 1 to 1.
    glm::vec4 colour = colours->at(std::to_string(drawBetween(1, std::max(int(colours->size()) - 1, 1))));
    return hexOf(colour);
}

std::string drawWear() {
    auto& rows = GameData::AllCarAttritionList;
    return rows.empty() ? "" : std::to_string(rows[Market::CarAttritionindex()].attrition);
}

/// Only a group in which a better part exists: else no car could ever meet the term.
std::string drawPartGroup() {
    // A set, so a group with many tuning parts enters the draw once, like a group with one.
    std::set<PartType> groups;
    for (auto& [id, part] : GameData::PartDataAllDic)
        if (part->isTuningPart() && part->Type != PartType::None && part->Type != PartType::Color)
            groups.insert(part->Type);
    return groups.empty() ? "" : groupKey(drawOne(groups));
}

std::string baseScoreOf(const std::string& type) {
    const CarConfiguration* model = GameData::AllCarConfigurationDic.find(type);
    if (!model) return "";
    // The bar is the sum of the model's plain scores, while `saleScoreOf` on the car's side takes
    // off wear and adds the scores of parts.
    int sum = 0;
    for (auto& key : ZubKeys::CarScoreKeys) sum += model->ScoreDic.valueOr(key);
    return std::to_string(sum);
}

/// Empty when the kind has no value to ask for. `type` is the model that priced the offer.
std::string drawValue(CarTERMSTyp kind, const std::string& type) {
    switch (kind) {
    case CarTERMSTyp::Color: return drawColour(type);
    case CarTERMSTyp::Property: return drawWear();
    case CarTERMSTyp::Score: return baseScoreOf(type);
    case CarTERMSTyp::Refit: return drawPartGroup();
    default: return "";
    }
}

void drawTerms(Terms& terms, int dimension, int count, const std::string& type) {
    // A copy, because drawn kinds are erased from it so that none comes twice. A kind without a
    // value still uses up one of `count`, so an order may end with fewer terms than its row names.
    std::vector<CarTERMSTyp> kinds = GameData::AllCarOrderTERMSDic.valueOr(dimension).carOrderTERMSTypes;
    for (; count > 0 && !kinds.empty(); --count) {
        auto drawn = kinds.begin() + drawBetween(0, int(kinds.size()) - 1);
        // `drawValue` gives nothing for `CarLevel` and `Car`, so a main term of either kind cannot
        // be overwritten here.
        if (std::string value = drawValue(*drawn, type); !value.empty()) terms[nameOf(*drawn)] = value;
        kinds.erase(drawn);
    }
}

/// False for a slot that was never filled, and for an order whose stars or model the sheets have lost.
bool isKnown(CarOrder order) {
    // The model is looked up only for orders of type `Car`; for an order by class, `CarTypeID`
    // holds the class and would not be found among the models.
    return GameData::AllCarOrderTERMStarLevelSDic.has(order.OrderStarLevel()) &&
           (order.CarType() != int(CarTERMSTyp::Car) || GameData::AllCarConfigurationDic.has(order.CarTypeID()));
}

std::string drawOneOrNone(const std::vector<std::string>& list) { return list.empty() ? "" : drawOne(list); }

/// Nobody stands in the queue twice while there are faces enough.
int drawBuyer(int slot) {
    std::vector<CarDealer> all = BuyerOrders::dealersWithFaces(), away = all;
    // Reads the slots by number instead of through `CarOrderLis`, which may still be filling its
    // list when this runs. A slot with 0 stars was never filled, and its default `userId` of 1
    // must not keep that dealer away.
    for (CarOrder other; other.ID < BuyerOrders::CarBuyerMaxCount; ++other.ID)
        if (other.ID != slot && other.isOpen() && other.OrderStarLevel() != 0)
            std::erase_if(away, [&](const CarDealer& dealer) { return dealer.Id == other.userId(); });
    return all.empty() ? 0 : drawOne(away.empty() ? all : away).Id;
}
}

Saved<int> CarOrder::CarBidCount() const {
    return Saved<int>::with(key("CarBidCountKey_"), {.initial = CarBidMaxCount, .beforeWrite = [](int bids) {
                                                         return std::clamp(bids, 0, CarBidMaxCount);
                                                     }});
}

std::vector<OrderTerm> CarOrder::carOrderTERMSTypeIndexList() const {
    Terms stored;
    fromJson(carOrderTERMSTypes(), stored);
    std::vector<OrderTerm> terms;
    for (auto& [name, value] : stored)
        if (CarTERMSTyp kind{}; fromText(name, kind)) terms.push_back({kind, value});
    return terms;
}

CarOrderTERMSStarLevel CarOrder::starRow() const {
    return GameData::AllCarOrderTERMStarLevelSDic.valueOr(OrderStarLevel());
}

const std::map<int, CarOrder>& BuyerOrders::CarOrderLis() {
    if (!m_CarOrderList->empty()) return *m_CarOrderList;
    for (CarOrder order; order.ID < CarBuyerMaxCount; ++order.ID) {
        // Only open slots are checked: a consumed one waits for `refill`, even when its stars or
        // model are unknown.
        if (order.isOpen() && !isKnown(order)) RefrushCarOrder(order.ID);
        m_CarOrderList->emplace(order.ID, order);
    }
    return *m_CarOrderList;
}

std::vector<CarOrder> BuyerOrders::openOrders() {
    std::vector<CarOrder> open;
    for (auto& [id, order] : CarOrderLis())
        if (order.isOpen()) open.push_back(order);
    return open;
}

CarOrder BuyerOrders::RefrushCarOrder(int index) {
    CarOrder order{index};
    order.CarBidCount() = CarOrder::CarBidMaxCount;
    order.State() = CarOrder::open;
    auto& starRows = GameData::AllCarOrderTERMStarLevelSDic;
    CarOrderTERMSStarLevel row = starRows.empty() ? CarOrderTERMSStarLevel{} : drawOne(starRows).second;
    order.OrderStarLevel() = row.StarLevel;
    order.CarType() = int(row.type);

    bool byClass = row.type == CarTERMSTyp::CarLevel;
    std::string wish = drawOneOrNone(byClass ? CarLevelList() : CarTypeList());
    // An order by class still needs one model, drawn from that class, to set the price and the
    // values of the other terms. `wish`, not this model, is what gets stored.
    std::string type = byClass ? drawOneOrNone(typesOfClasses({wish})) : wish;
    const CarConfiguration* model = GameData::AllCarConfigurationDic.find(type);
    order.CarTypeID() = wish;
    // A model priced 40000 with a factor of 1.25 offers 50000. The fixed sum stands in when no
    // model was found or when its class is not the one wished for.
    order.TakeMoney() =
        model && (!byClass || model->Level == wish)
            ? truncateToInt(model->Price * Market::CommonParamRange(CommonParamType::BidCoefficientRange))
            : offerForUnknownClass;

    Terms terms{{nameOf(row.type), wish}};
    drawTerms(terms, normalTerms, row.TERMSCount1, type);
    drawTerms(terms, specialTerms, row.TERMSCount2, type);
    order.carOrderTERMSTypes() = toJson(terms);
    order.userId() = drawBuyer(index);
    return order;
}

void BuyerOrders::consume(CarOrder order) {
    // The clock starts only when the first of five full slots empties; later deals leave it
    // running. This must come before the state is written, or the count would already be four.
    if (int(openOrders().size()) == CarBuyerMaxCount) OrderTimer = GameData::NowTime() + CarBuyerRefrushTimer * minutes;
    order.State() = CarOrder::consumed;
}

std::vector<CarOrder> BuyerOrders::refill() {
    std::vector<CarOrder> fresh;
    if (int(openOrders().size()) == CarBuyerMaxCount) return fresh;
    int due = takeDueRefills(OrderTimer, CarBuyerRefrushTimer);
    // Lower slots come first: with 1 and 3 closed and one refill due, only 1 returns. The redraw
    // writes to the key store and not to the map, so the loop may go on.
    for (auto& [id, order] : CarOrderLis())
        if (!order.isOpen() && int(fresh.size()) < due) fresh.push_back(RefrushCarOrder(id));
    return fresh;
}

// Moves the next refill forward by 15 minutes, the length of three refill steps.
void BuyerOrders::bringBuyersSooner() { OrderTimer = OrderTimer.get() - minutesSooner * minutes; }

void BuyerOrders::countBuyerGone() {
    // Compared before the count drops, so that only the first buyer to go from a full count sets
    // the timer.
    if (CarBuyerCount == CarBuyerMaxCount) CarBuyerTimer = GameData::NowTime() + CarBuyerRefrushTimer * minutes;
    CarBuyerCount -= 1;
}

std::vector<CarDealer> BuyerOrders::dealersWithFaces() {
    std::vector<CarDealer> dealers;
    for (auto& [id, dealer] : GameData::AllCarDealerDic)
        if (!dealer.IconPath.empty()) dealers.push_back(dealer);
    return dealers;
}
