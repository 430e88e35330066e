/*
 * Loads what the chats need to know about orders: the car of each order, the cues that bring a
 * chat, and the effects of single lines. initOrderTables fills the three tables independently, so
 * their order does not matter. Cars are found by chat and line facts by line, while the cues stay
 * a list. Cells with several values are split at commas by the helpers on top.
 */
#include "core/tables/order_tables.h"
#include "core/tables/loading.h"

TABLE(orderCars);
TABLE(storyCues);
TABLE(lineFacts);

namespace {
std::vector<std::string> piecesOf(const SheetCell& cell) {
    // An empty cell gives no pieces at all, so the loops over them do not run.
    return cell.text.empty() ? std::vector<std::string>() : splitText(cell.text, ',');
}

std::vector<OrderCar::Look> looksOf(const SheetCell& cell) {
    std::vector<OrderCar::Look> looks;
    for (const std::string& text : piecesOf(cell)) {
        std::vector<std::string> halves = splitText(text, ':');
        // The colour is optional: "1008000:3,1002000" gives colour 3 for the first car and 0, a
        // drawn one, for the second. A colour that is no number also becomes 0.
        looks.push_back({halves.front(), halves.size() > 1 ? parseInt(halves[1]).value_or(0) : 0});
    }
    return looks;
}

// clang-format off
auto readOrderCars() {
    using Row = OrderCar;
    return Sheet("OrderCars").read<Row>({"chat"}, {
        {"chat", &Row::group},
        {"car", [](Row& row, const SheetCell& cell) { row.look = {cell.text, cell.beside("colour").asInt()}; }},
        {"petrol", &Row::burnsPetrol, isYesWord},
        {"no supercar", &Row::noSuperCar, isYesWord},
        {"stars", [](Row& row, const SheetCell& cell) {
            // A blank cell keeps `noStar` (-1), "any" gives `drawnStar` (0), and a number is taken
            // as it is. Without the check for blank, a missing value could not be told from a
            // drawn one.
            if (!cell.text.empty()) row.star = cell.text == "any" ? Row::drawnStar : cell.asInt();
        }},
        {"king", [](Row& row, const SheetCell& cell) { if (!cell.text.empty()) row.king = cell.asInt(); }},
        {"part", &Row::part},
        {"only named", &Row::onlyNamed, isYesWord},
        {"yours", &Row::staysWithPlayer, isYesWord},
        {"repairs", [](Row& row, const SheetCell& cell) {
            // The numbers are cast to OpeType without a range check, so the sheet must use the
            // enum's own values.
            for (const std::string& number : piecesOf(cell))
                row.repairs.push_back(OpeType(cell.holding(number).asInt()));
        }},
        {"one repair list of", [](Row& row, const SheetCell& cell) { row.repairLists = piecesOf(cell); }},
        {"further cars", [](Row& row, const SheetCell& cell) { row.furtherLooks = looksOf(cell); }},
    }).by(&Row::group);
}

auto readStoryCues() {
    using Row = StoryCue;
    // `level` has no word in the list; it comes only from the default given first.
    const SheetWords<Cue> cues{Cue::level, {
        {"market card", Cue::marketCard},
        {"first repair", Cue::firstRepair},
        {"order", Cue::order},
        {"refusal", Cue::refusal},
    }};
    return Sheet("StoryCues").read<Row>({"cue", "chat"}, {
        {"cue", &Row::cue, cues},
        {"of", &Row::of},
        {"chat", &Row::group},
        {"seconds", &Row::seconds},
    }).list();
}

auto readLineFacts() {
    using Row = LineFacts;
    const SheetWords<Row::Use> uses{Row::Use::none, {
        {"cash", Row::Use::cash},
        {"pay", Row::Use::pay},
        {"bill", Row::Use::bill},
    }};
    // `one` is the default and has no word. A factor is then a share of one, so it is the sum
    // itself; with "price", a factor of 0.5 means half the price.
    const SheetWords<SumOf> bases{SumOf::one, {
        {"price", SumOf::price},
        {"worth", SumOf::worth},
        {"market", SumOf::market},
        {"sale", SumOf::sale},
        {"work", SumOf::work},
        {"parts", SumOf::parts},
        {"bill", SumOf::bill},
        {"reward", SumOf::reward},
        {"half-a-top-up", SumOf::halfATopUp},
    }};
    return Sheet("ChatLines").read<Row>({"line"}, {
        {"line", &Row::line},
        {"sum for", &Row::use, uses},
        {"factor", &Row::factor},
        {"of", &Row::of, bases},
        {"further car", &Row::furtherCar},
        {"may skip", &Row::maySkip, isYesWord},
        {"wish", [](Row& row, const SheetCell& cell) { row.wish = PartType(cell.asInt()); }},
        {"part", &Row::part},
        {"next job", &Row::nextJob},
    }).by(&Row::line);
}
// clang-format on
}

void GameTables::initOrderTables() {
    orderCars = readOrderCars();
    storyCues = readStoryCues();
    lineFacts = readLineFacts();
}
