/*
 * Ranks three racers anew while their rows are on screen and compares the heights at which the
 * names are seen before, during and after the move. The fixture fills the rows and remembers the
 * resting heights; rank() has to run before heights(), as followRanks hands the racers to the
 * rows.
 */
#include "race_fixture.h"
#include "racing/screens/racer_row.h"

namespace {
class Standings : public OnTrack {
protected:
    void SetUp() override {
        OnTrack::SetUp();
        for (const char* name : {"Ada", "Ben", "Cem"}) add(*name == 'C').racerDetails.racerName = name;
        game.addFile("Rows.xml", "<Column><Racing.Standing/><Racing.Standing/><Racing.Standing/></Column>");
        rows = createTemplate("Rows")->findAll<RacerInfoUI>();
        rank({0, 1, 2});
        game.play(1);
        home = heights();
    }
    void rank(std::vector<int> order) {
        race->ranks.racerRanks.clear();
        for (int racer : order) race->ranks.racerRanks.push_back(race->racers[racer].get());
        // Places count from 1, so {0, 2, 1} gives Ada 1, Cem 2 and Ben 3.
        for (int place = 0; auto* racer : race->ranks.racerRanks) racer->rank = ++place;
        RacerInfoUI::followRanks(rows, *race);
    }
    /// Of each name as it is seen, y down.
    std::map<std::string, float> heights() {
        game.frames();
        std::map<std::string, float> all;
        for (auto& row : rows) all[row->name->text] = -ui::placeOf(&row->node()).y;
        return all;
    }

    RefList<RacerInfoUI> rows;
    std::map<std::string, float> home;
};
}

TEST_F(Standings, NamesChangePlacesAtOnceAndGlideThere) {
    rank({0, 2, 1});
    EXPECT_EQ(rows[1]->name->text, "Cem");
    EXPECT_EQ(rows[1]->position->text, "2");
    auto now = heights();
    // Rows 1 and 2 have swapped names, yet each name is still seen near where it stood, as the
    // glide has just begun.
    EXPECT_NEAR(now["Cem"], home["Cem"], 12);
    EXPECT_NEAR(now["Ben"], home["Ben"], 12);
    EXPECT_EQ(now["Ada"], home["Ada"]);

    game.play(0.1);
    now = heights();
    rank({2, 1, 0});  // two at once, while they are on their way
    auto next = heights();
    for (auto& [name, height] : now) EXPECT_NEAR(next[name], height, 20) << name;
    game.play(0.3);
    now = heights();
    EXPECT_EQ(std::tuple(now["Cem"], now["Ben"], now["Ada"]), std::tuple(home["Ada"], home["Ben"], home["Cem"]));
}
