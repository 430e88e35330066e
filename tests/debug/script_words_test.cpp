/*
 * Checks that the script language refuses a wrong line with a helpful message and without side
 * effects. The fixture opens the yard and prepares some state, and fails runs one wrong line,
 * compares the error and makes sure that nothing in a snapshot of the game has moved. Three tests
 * feed it tables of lines: words too many, names that do not exist, and numbers or values that do
 * not fit. Since a refused line must change nothing, the lines can share one game, and each starts
 * from the state that the one before it found.
 */
#include "core/store/player_prefs.h"
#include "framework/game/game_manager.h"
#include "support/yard_game.h"
#include <gmock/gmock.h>

namespace {
/// A script's words in the running game. A mistyped line fails, says why, and has not done anything.
class MistypedLine : public testing::Test {
protected:
    // Prepares a rental stock, an owned car and a stored level, so that commands needing these
    // have something to work on. The script must go through, as the tests rely on a game in which
    // the lines would work but for their mistake.
    MistypedLine() {
        game.openYard();
        EXPECT_EQ(game.script("stock rental \n give car 1001000 \n set GamePopCurLevelKey 8"), "");
    }

    // Runs a line that must fail and looks for the message as a part of the error, so the text
    // around it is free to differ. The checks are EXPECTs: one bad line does not stop a table, and
    // the output names the line.
    void fails(const std::string& line, const std::string& message) {
        // Gathers what a command could have touched: the frame number and the game's time, so not
        // even one frame may be played, the contents of three saved files, and whether a first
        // scene has been forced. It is a lambda so that the same reading can be taken before and
        // after. A new command with effects elsewhere needs its state added here, or the check
        // will not see them.
        const auto state = [&] {
            return std::tuple(world().frameNumber, game.savedFile(ZubPlayerPrefs::FileName),
                              game.savedFile(GameData::CarRecordFile), game.savedFile(GameData::MessageRecFile),
                              GameManager::forcedFirstScene->has_value(), game.now);
        };
        // Must be taken before the script runs, since the comparison below is against this copy.
        const auto before = state();
        EXPECT_THAT(game.script(line), testing::HasSubstr(message)) << line;
        // The tuple is compared as a whole, so a failure says that something changed but not which
        // part; the line printed with it is the clue.
        EXPECT_TRUE(state() == before) << "something was done by: " << line;
    }
    YardGame game;
};

TEST_F(MistypedLine, HasAWordTooMany) {
    // Each line would be a proper command without the word added at its end. So the parser has to
    // read a command to its end, optional parts included, before it acts on it: with drag 1 2 3 4
    // in 1 hold 1, both the time and the hold must be consumed before surplus is reported as the
    // word too many. Lines such as kill, restart and sleep matter here, because acting too early
    // would show in the snapshot. A new command or option belongs in this list.
    for (const char* line : {"wait 5",
                             "wait playing",
                             "expect playing",
                             "expect chat",
                             "expect log \"launch\"",
                             "patience 20",
                             "clock +2h",
                             "clock 2022/05/01 10:00:00",
                             "open _Popup/GameSettingPopup",
                             "picture yard",
                             "look",
                             "pause",
                             "resume",
                             "sleep +2h",
                             "kill",
                             "restart",
                             "restart on 2",
                             "tap 40 40",
                             "tap TaskBtn",
                             "tap twice TaskBtn",
                             "press 40 40",
                             "move 40 40 in 1",
                             "release",
                             "hold 40 40 for 1",
                             "drag 1 2 3 4 in 1 hold 1",
                             "circle 300 300 radius 50 turns 2 in 1",
                             "wheel 300 300 1",
                             "back",
                             "key left",
                             "key press left",
                             "key release left",
                             "type \"Jo\"",
                             "set GamePopCurLevelKey 8",
                             "boot",
                             "launch CarsSell step 100000",
                             "enter CarsPort",
                             "give currency Gold 500",
                             "give level 3",
                             "cloud shared",
                             "give car 1001000 stars 5 part 60006",
                             "give king 1001000 100",
                             "give king all",
                             "give guest 1001000 order",
                             "take icons",
                             "start king lesson short",
                             "give order S_Fat",
                             "open chat S_Fat",
                             "play chat answers 1",
                             "preview pack vip_01",
                             "offer after repair 1001000",
                             "monkey 5 seed 1 restless from \"back\"",
                             "trade 5 quick",
                             "offer inspection",
                             "stock rental",
                             "rent out 1",
                             "rent event 1 bonus",
                             "play tool fast for 5",
                             "finish repair slow",
                             "refit 1012000 king 100",
                             "drive good for 5",
                             "boost after 1",
                             "give reward Gold 5",
                             "give reward RefitKey 1 60006",
                             "give reward Car 1 1001000 100",
                             "show card CardBroken 500"})
        fails(std::string(line) + " surplus", "the line should end before: surplus");
}

TEST_F(MistypedLine, NamesWhatIsNotThere) {
    // Pairs a line with a part of its message. A wrong name is quoted along with names that do
    // exist; where the name is missing, the message says that it is needed at the end. Some names
    // depend on an earlier one: king variant 100 exists for car 1001000, so 7 is refused there.
    // The negated lines need the check most: expect not popup GameSetingPopup would hold for ever,
    // since no popup of that misspelt name can open, and the mistake would pass for a success.
    const std::pair<const char*, const char*> cases[] = {
        {"give currency Glod 500", R"(a currency is needed in place of "Glod"; there are: Gold, Gem)"},
        {"give currency", "a currency is needed at the end; there are: Gold"},
        {"give reward Carr 1", R"(a reward is needed in place of "Carr"; there are: Car)"},
        {"give reward Car 1", "a car type is needed at the end"},
        {"give reward Car 1 1001000 7", R"(a king variant of 1001000 is needed in place of "7"; there are: 100)"},
        {"give reward RefitKey 1 6006", R"(a part is needed in place of "6006"; there are, among others: 60006, )"},
        {"show card CardBrokn 5", "there are: CardBroken"},
        {"preview pack nothing", R"(a pack is needed in place of "nothing")"},
        {"offer after repair 9999", R"(a car type is needed in place of "9999")"},
        {"offer after sale 1001000", "there are: blend, repair"},
        {"refit 1012000 king 5", R"(a king variant of 1012000 is needed in place of "5"; there are: 100)"},
        {"refit 1012", "there are: 1012000"},
        {"repair 1001000 Rusty", "there are: Rust"},
        {"repair 1001000 None", "an operation is needed"},
        {"repair 1001000 ChangeWheel:", R"(behind the colon of "ChangeWheel:" stands one wheel, 0 to 3)"},
        {"repair 1001000 ChangeWheel:12", "one wheel, 0 to 3"},
        {"repair 1001000 Bubble SheetMetal:3", "one place or more, each 0 to 2"},
        {"repair king 7 1001000", "a king variant of 1001000 is needed"},
        {"call dealers 1001000 Rusty", "there are: Rust"},
        {"give car 1001000 part 1", "a part is needed"},
        {"give king 1001000", "a king variant of 1001000 is needed at the end"},
        {"give guest 9", "a car type is needed"},
        {"give order S_Fatt", ": S_Fat,"},
        {"open chat S_Fatt", "an order is needed"},
        {"rent out 9", "there are: 1, 2, 3, 4, 5, 6"},
        {"drive god", "there are: good"},
        {"launch CarSell", "a room is needed in place of \"CarSell\"; there are: CarsSell, "},
        {"enter Init", "a room is needed"},
        {"key Enter", R"(a key is needed in place of "Enter"; there are: enter, )"},
        {"key A", ", a to z"},
        {"expect not popup GameSetingPopup", "among others: GameSettingPopup, "},
        {"expect gone _Popup/GameSettingPopup", "_Popup/GameSettingPopup is a template"},
        {"expect not scene CarSell", R"(a scene is needed in place of "CarSell"; there are: CarsSell, )"},
        {"expect not sound _Sounds/clik_001", "among others: _Sounds/click_001, "},
        {"expect not fitted 6006", "a part is needed"},
        {"expect owns 0 9999", "a car type is needed"},
        {"expect not stand \"1001000 9999\"", "a car type is needed"},
        {"expect not tool Rusty", "an operation is needed"},
        {"expect not test car Rusty 0.5", "an operation is needed"},
        {"open GameSettingPopup", "among others: _Popup/GameSettingPopup, "},
        {"expect text \"\"", "a name or text is needed in place of \"\""},
        {"tap \"\"", "a name or text is needed"},
    };
    // Every row runs in the same game, so a line that did something after all could also upset the
    // rows after it.
    for (auto [line, message] : cases) fails(line, message);
}

TEST_F(MistypedLine, HasAnUnfitNumberOrValue) {
    // The limits are tried just outside: 100001 steps where 100000 is the most, 6 stars of 5,
    // object 0 where counting starts at 1. A number must also be read to its last character, so 5s
    // and 12O, which ends in a letter, are refused instead of being taken as 5 and 12, and nan is
    // no number here. A stored value keeps its kind: GamePopCurLevelKey holds a whole number, so
    // neither 8.5 nor a quoted 8 will do, whether it is set or compared.
    const std::pair<const char*, const char*> cases[] = {
        {"wait -5", R"(a number from 0 on is needed in place of "-5")"},
        {"wait nan", "a number from 0 on"},
        {"wait 5s", "a number from 0 on"},
        {"patience -1", "a number from 0 on"},
        {"back within -1", "a number from 0 on"},
        {"repeat 0 \n back \n end", "a whole number from 1 to 10000"},
        {"sleep -10h", "a machine sleeps for a while"},
        {"restart on 0", "a whole number from 1 on"},
        {"drag 1 2 3 4 in fast", "a number from 0 on"},
        {"hold 40 40 for -1", "a number from 0 on"},
        {"circle 300 300 radius -5", "a number from 0 on"},
        {"tap TaskBtn:0", "objects are counted from 1"},
        {"expect gone TaskBtn:-1", "objects are counted from 1"},
        {"expect gone TaskBtn:x", "objects are counted from 1"},
        {"launch CarsSell step 100001", "a whole number from 0 to 100000"},
        {"give currency Gold 0.5", R"(a whole number is needed in place of "0.5")"},
        {"give car 1001000 stars 6", "a whole number from 1 to 5"},
        {"give car 1001000 stars", "a whole number from 1 to 5 is needed at the end"},
        {"give reward Car 0 1001000", "a whole number from 1 on"},
        {"play chat answers -1", "a whole number from 0 to 100"},
        {"monkey -5", "a whole number from 1 on"},
        {"trade -5", "a number from 0 on"},
        {"drive good for -1", "a number from 0 on"},
        {"play tool for -1", "a number from 0 on"},
        {"rent event 1 7", "a whole number from 1 to 4"},
        {"expect not rank 0", "a whole number from 1 on"},
        {"expect not owned cars -1", "a whole number from 0 on"},
        {"set GamePopCurLevelKey 12O", R"(a number, true, false or a text in quotes is needed in place of "12O")"},
        {"set GamePopCurLevelKey 8.5", "GamePopCurLevelKey holds a whole number, not a fraction"},
        {"set GamePopCurLevelKey \"8\"", "GamePopCurLevelKey holds a whole number, not a text"},
        {"expect value GamePopCurLevelKey != \"8\"", "GamePopCurLevelKey holds a whole number, not a text"},
    };
    for (auto [line, message] : cases) fails(line, message);

    // The decimal point makes -5.0 a fraction, so the boot in the middle goes through. The 5 set
    // after it is a whole number; set accepts it, and the script as a whole succeeds.
    EXPECT_EQ(game.script("set ComCurrencyAm_CardBroken_1 -5.0 \n boot \n set ComCurrencyAm_CardRepair_1 5"), "");
    // The wrong kind comes to light with the next boot, which has to refuse before it does
    // anything and name the key, since the line at fault is an earlier one.
    fails("boot", "ComCurrencyAm_CardRepair_1 must be set as a fraction");
}
}
