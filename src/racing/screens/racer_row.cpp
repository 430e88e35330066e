/*
 * Writes the race's ranking into rows of text and pictures, and animates changes of place in a
 * live list. `showRanks` hands the racer at each rank to the row of the same index, so rows belong
 * to places and only their contents change hands. `followRanks` does that first, then shifts each
 * row that got another racer back to where that racer was last seen, and lets it glide home.
 */
#include "racing/screens/racer_row.h"
#include "car/pictures/car_icon.h"
#include "core/cars/car_data.h"
#include "core/game_data.h"
#include "core/tables/market_tables.h"

COMPONENT(RacerInfoUI);

void RacerInfoUI::showRanks(const RefList<RacerInfoUI>& rows, const Race& race) {
    const auto& ranked = race.ranks.racerRanks;
    for (size_t place = 0; place < rows.size(); ++place) {
        rows[place]->node().show(place < ranked.size());
        if (place < ranked.size())
            rows[place]->show(static_cast<const Rundo::Statistics&>(*ranked[place]), race.rules.raceType);
    }
}

void RacerInfoUI::followRanks(const RefList<RacerInfoUI>& rows, const Race& race) {
    constexpr float seconds = 0.25f;
    showRanks(rows, race);
    const auto& ranked = race.ranks.racerRanks;
    // With as many rows as racers and no change of place it ends here, and glides under way run on
    // undisturbed.
    if (std::ranges::equal(rows, ranked, {}, &RacerInfoUI::followed)) return;
    std::map<const Racer*, float> heights;
    // All heights are taken before the loop below moves a row or rewrites `followed`; a racer
    // could otherwise be looked up at a place already changed.
    for (auto& row : rows) heights[row->followed] = row->heightNow();
    for (size_t place = 0; place < std::min(rows.size(), ranked.size()); ++place) {
        RacerInfoUI& row = *rows[place];
        const Racer* before = std::exchange(row.followed, ranked[place]);
        // A racer whom no row followed before has no old height, so he appears in place without a
        // glide.
        if (before == row.followed || !heights.contains(row.followed)) continue;
        cancelTweens(&row.node());
        // Position counts upwards, heights downwards. A row resting at 120 whose racer was seen at
        // 180 gets 120 - 180 = -60, so it starts at 180 and rises to 0. A glide cut short goes on
        // from where it was seen.
        row.node().position.y += row.heightNow() - heights[row.followed];
        Widget::of(row.node())->layer = row.node().position.y < 0;  // who overtakes passes above
        moveYTo(&row.node(), 0, seconds, Ease::quadOut);
    }
}

float RacerInfoUI::heightNow() const { return Widget::of(node())->corner.y - node().position.y; }

void RacerInfoUI::show(const Rundo::Statistics& racer, RaceType type) {
    const Rundo::RacerDetails& details = racer.racerDetails;
    Widget::of(node())->look = looks.at(racer.IsPlayer);
    Widget::of(node())->alpha = racer.knockedOut ? 0.5f : 1;
    position->text = std::to_string(racer.rank);
    name->text = details.racerName;
    if (type == RaceType::SpeedTrap) name->text += formatText(" [{0:F0} mph]", racer.speedRecord);
    if (vehicleName) vehicleName->text = details.vehicleName;
    if (bestLapTime) bestLapTime->text = racer.bestLapCounter > 0 ? formatRaceTime(racer.bestLapCounter) : "--:--:--";
    if (totalTime)
        totalTime->text = racer.finishedRace ? racer.totalRaceTime()
                          : racer.knockedOut ? "ui_race_out"
                                             : "scene_race_running";
    // Ranks count from 1: with three looks, rank 2 takes index 1, and ranks 3 and 5 both take
    // index 2.
    if (RankImage) RankImage->look = RankSprites.at(std::min<size_t>(racer.rank, RankSprites.size()) - 1);

    // The texts above are renewed at each call, the pictures only when the row gets another racer.
    // A template with `Avatar` must have `CarImage` too.
    if (!Avatar || std::exchange(pictured, &racer) == &racer) return;
    Avatar->sprite = details.AvatarSprite;
    CarImage->picture = nullptr;
    CarImage->sprite = details.CarSprite;
    if (!racer.IsPlayer) return;
    const CarData& car = *GameData::CurCar;
    if (auto king = CarKingGld::find(car.Type, car.TrumpIndex)) CarImage->sprite = king->GetIcon();
    else showCarIcon(CarImage, car);
}
