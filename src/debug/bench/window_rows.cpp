/*
 * Keeps the scenes that the window bench plays, written as script text: a way to get there, the
 * part that is measured, and a goal for the reader. The strings are put together from shorter
 * ones, most of which begin with the launch into the yard, so a change to that line reaches all
 * that build on it. Two functions build the texts that differ only in a car, a gift or a pace. The
 * strings are made in the order in which they stand, so a piece must come before those that use
 * it. The two tables are made when they are first asked for, and the bench prints their rows in
 * the order given here.
 */
#include "debug/bench/window_rows.h"

namespace {

// The line break at the end is part of the contract: other strings are appended straight to it,
// and without it two commands would run together in one line.
const std::string inYard = "launch CarsSell step 100000 \n";
// The settings come before the launch, so the yard opens with them in force. This one ends without
// a line break, and whoever appends to it must bring one.
const std::string withEvents = "set GamePopCurLevelKey 8 \n set FireworksFtue2022 0 \n" + inYard +
                               "wait popup GameMixRewardPopup \n back \n wait 10";
const std::string inShop = inYard + "tap MainStoreBtn \n wait 1 \n";
const std::string inKingList = inYard + "open _Popup/GameCarKingListPopup \n wait 1 \n";
// Goes straight to the race instead of through the yard, so the settings of inYard do not hold
// here.
const std::string onGrid = "set Ftue_CarRace 20 \n set WinNums 2 \n open _Scene/CarRace \n boost after 1 \n";
// Waits until the car is on its stand, so that a measured part can turn it at once.
const std::string inShowroom = inYard + "give car 1028000 stars 5 \n enter CarsPort \n tap SelectYesBtn \n"
                                        "tap GameRefitCarListItem:1/SelectBtn \n wait stand 1028000 \n";
// Eight rounds of three gifts make 24, on top of the kings. The garage must be this full before
// measuring, as the rows that use it look at how long its lists take to open.
const std::string withManyCars = inYard + "give king all \n repeat 8 \n give car 1012000 stars 5 \n give car 1001000 \n"
                                          "give guest 1017000 \n end \n take icons \n wait 1 \n";
// Ends as soon as the tool is there, so the measured part can begin with using it.
const std::string atFoam = "repair 1001000 Bubble Water \n wait tool Bubble \n";

/// One car is owned, and chosen for the showroom's empty stand.
WindowRow posing(const std::string& name, const std::string& type, const std::string& gift) {
    // The gift belongs to the way there, and only choosing the car is measured. The type must be
    // that of the gift, because the measured part waits for just this car on the stand: "give king
    // 1017000 100" goes with "1017000".
    return {name, inYard + gift + "\n take icons \n enter CarsPort \n tap SelectYesBtn \n wait 1",
            "tap GameRefitCarListItem/SelectBtn \n wait stand " + type + "\n wait 2", "worst 50 ms"};
}

// Starts at the workshop and ends when the yard is back, with a line break, so that several can be
// strung together. An empty pace leaves "finish repair" without a word after it.
std::string repair(const std::string& job, const std::string& pace = "") {
    return "repair " + job + "\n finish repair " + pace + "\n tap EndRepairBtn \n wait scene CarsSell \n";
}
// The first word is the type of the car, the others are the jobs done on it. The three lists share
// no job.
const std::string body = "1001000 Bubble Water SheetMetal Rust Scratch Ignition";
const std::string engine = "1012000 AddOil GlassWater ChangeAirChip ChangeOilChip AddElectricity AntiFreeze";
const std::string parts = "1028000 ChangeBumper ChangeWheel";

/// Every tool once.
std::string repairs(const std::string& pace) { return repair(body, pace) + repair(engine, pace) + repair(parts, pace); }

}

// These rows are played without any word on the command line. The table is made once, and the
// reference stays good until the program ends.
const std::vector<WindowRow>& mainWindowRows() {
    // A row that names no cores is measured once with 8; {8, 4, 2} gives three lines. Only the
    // last row sets firstLaunch, for which printRow() turns off the cache of shaders.
    static const std::vector<WindowRow> rows{
        {"foaming", atFoam, "play tool slow for 8", "58 / 50 / 30 a second; gaps 5 %; view 0.67 on 8 and 4", {8, 4, 2}},
        {"title at rest", "boot \n wait reachable StartBtn \n wait 10", "wait 5", "10 % of a core"},
        {"yard at rest", inYard + "wait 10", "wait 10", "10 % of a core"},
        {"race, in the pack", onGrid, "drive average for 15", "as foaming", {8, 4, 2}},
        {"showroom, turning", inShowroom, "repeat 3 \n drag 600 600 200 600 in 1 \n drag 200 600 600 600 in 1 \n end",
         "as foaming"},
        {"tuning, views", "refit 1012000 \n wait 1",
         "repeat 4 \n tap Category_Empennage \n wait 0.6 \n tap Category_FrontBumper \n wait 0.6 \n end", "as foaming"},
        {"repairs, all tools", inYard, repairs(""), "2 % over 16.7 ms, none over 33"},
        posing("a king car, posed", "1017000", "give king 1017000 100"),
        posing("a decal, posed", "1028000", "give car 1028000 stars 5 part 40012"),
        {"a king car, given", inYard + "wait 1", "give reward Car 1 1017000 100 \n wait 2", "worst 50 ms"},
        {"a king car, crowned",
         "set GamePopCurLevelKey 3 \n" + inYard +
             "give car 1001000 stars 5 \n give car 1001000 stars 5 \n take icons \n" +
             "open _Popup/GameCarKingListPopup \n tap King_1001000_100/FixBtn \n" +
             "repeat 2 \n tap AddBtn \n wait 1 \n tap SelectBtn \n wait 1 \n end",
         "tap GameCarKingBlendPopup/FixBtn \n wait 6", "worst 50 ms"},
        {"first launch", inYard, repairs("fast"), "worst 50 ms", {8}, true},
    };
    return rows;
}

// Rows with an empty goal are there to be looked at, and nothing is printed beside them. "own: 33"
// speaks of the column "own", in milliseconds.
const std::vector<WindowRow>& furtherWindowRows() {
    // Names that belong together begin alike, so that one word picks the group: "full garage"
    // plays five rows, "a repair" three and "shop" two.
    static const std::vector<WindowRow> rows{
        {"a repair, body", inYard, repair(body), ""},
        {"a repair, engine", inYard, repair(engine), ""},
        {"a repair, parts", inYard, repair(parts), ""},
        {"a chat, with a photo", inYard + "give order S_Huracan",
         "open chat S_Huracan \n wait 3 \n play chat answers 0", ""},
        {"rinsing", atFoam + "play tool fast \n wait tool Water", "play tool slow for 8", "", {8, 4, 2}},
        {"showroom, earning", inShowroom + "wait 5", "wait 10", ""},
        {"full garage, cars", withManyCars, "tap CarBarnBtn \n wait 1", "own: 33"},
        {"full garage, kings", withManyCars + "tap CarBarnBtn \n wait 1", "tap KingsTab \n wait 1", "own: 33"},
        {"full garage, picker", withManyCars, "open _Popup/GameRefitCarListPopup \n wait 1", "own: 33"},
        {"full garage, sell list", withManyCars, "open _Popup/GameSellCarListPopup \n wait 1", "own: 33"},
        {"full garage, racers", withManyCars + "set Ftue_CarRace 20 \n open GameDriveCarSelectPopup \n wait 1",
         "tap MessageToggle \n wait 1", "own: 33"},
        {"king cars, scrolling", inKingList, "repeat 6 \n drag 384 1200 384 500 in 0.6 \n end", ""},
        {"king cars, one turns", inKingList + "tap King_1001000_100/FixBtn \n wait 2", "wait 5", ""},
        {"tuning at rest", "refit 1012000 \n wait 10", "wait 5", "10 % of a core"},
        {"market at rest", "launch BuyScene step 100000 \n wait 10", "wait 10", "10 % of a core"},
        {"events at rest", withEvents, "wait 15", "10 % of a core"},
        {"fireworks", withEvents, "repeat 5 \n tap Launcher \n wait gone Firework \n end", "58 a second"},
        {"shop, scrolling", inShop, "repeat 4 \n drag 384 1100 384 700 in 0.6 \n drag 384 700 384 1100 in 0.6 \n end",
         ""},
        {"shop, a box turns", inShop + "tap boxpack_001/IconImage \n wait 2", "wait 5", ""},
    };
    return rows;
}
