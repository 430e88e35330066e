/*
 * Drives a launched game through popups that misbehave or ask questions. Two small components,
 * registered here, serve as the `code` of popup files the tests add at run time; one faults while
 * starting, the other suspends on a question. The tests then count faults, read the captured log
 * or tap through the answer.
 */
#include "engine/test/play_script.h"
#include "framework/currency/payment.h"
#include "framework/popups/confirm_popup.h"
#include "support/launched_game.h"
#include <gtest/gtest.h>

namespace {
class FailingPopup : public ZubPopupBase {
public:
    void ProcessStart() override {
        // This class gives `missing` no target, so the write faults and the base's start is not
        // reached.
        missing->text = "";
        ZubPopupBase::ProcessStart();
    }

private:
    Ref<Text> missing;
};
COMPONENT(FailingPopup);

class AskingPopup : public ZubPopupBase {
public:
    Routine ask() {
        Question question("Really?");
        // The routine is suspended here while the question is open, so the popup may be destroyed
        // before an answer comes.
        co_await question.answered();
        if (question.confirmed()) ClosePopup();
    }
    ACTIONS(ask);
};
COMPONENT(AskingPopup);
}

TEST(PopupTraps, AQuestionLiesAboveThePopupThatAsksIt) {
    LaunchedGame game;
    game.launch();
    openPopup("_Popup/GameSettingPopup");
    game.play(1);
    Question question("Really?");
    game.play(1);
    EXPECT_TRUE(game.tap("YesBtn"));
}

TEST(PopupTraps, OneThatFailsAsItStartsDoesNotBlockTheGame) {
    LaunchedGame game;
    game.launch();
    game.addFile("_Popup/Failing.xml", R"(<Popup code="FailingPopup"/>)");
    logs::Capture log;
    auto popup = openPopup("_Popup/Failing");
    game.frames(3);
    EXPECT_FALSE(popup);
    EXPECT_EQ(game.faults(), 1);
}

TEST(PopupTraps, AKeyThatWouldPayTwiceAtTwoQuickTapsIsNamed) {
    LaunchedGame game;
    game.launch();
    game.addFile("_Popup/Price.xml", R"(<Popup><Key name="PriceBtn" text="?"/></Popup>)");
    auto key = openPopup("_Popup/Price")->findNode("PriceBtn");
    // Neither a price of 0 with a key nor a price of 10 without one is a fault; it takes both a
    // price and a key.
    spend("Gold", 0, "test", key);
    spend("Gold", 10, "test");
    EXPECT_EQ(game.faults(), 0);
    logs::Capture log;
    spend("Gold", 10, "test", key);
    EXPECT_TRUE(log.has("PriceBtn takes money, but lacks LosesSecondTap"));
    EXPECT_EQ(game.faults(), 1);
}

TEST(PopupTraps, AKeyMayAskAndWait) {
    LaunchedGame game;
    game.launch();
    game.addFile("_Popup/Asking.xml", R"(<Popup code="AskingPopup"><Key name="AskBtn" text="?" press="ask"/></Popup>)");
    openPopup("_Popup/Asking");
    EXPECT_EQ(playScript(game, "tap AskBtn \n tap YesBtn \n wait gone Asking"), "");

    auto asking = openPopup("_Popup/Asking");
    EXPECT_EQ(playScript(game, "tap AskBtn \n wait popup ComDialogLeavePopup"), "");
    // Destroying the asker must take its open question along.
    asking->destroy();
    game.frames(2);
    EXPECT_FALSE(ZubDialogManager::hasPopup()) << "nobody is left to hear the answer";
}
