/*
 * Checks the life of popups: popping in, taking input, closing and leaving the list, and how the
 * back key, the background, queues and keys act on them. The tests open a small counting popup
 * from a template made in memory and let time run, because a popup takes touches only between its
 * two animations. Calls to close and clicks on keys are recorded in the popup itself, while events
 * are gathered in strings, so their order is checked along with their number.
 */
#include "core/events.h"
#include "engine/test/driver.h"
#include "framework/buttons/button.h"
#include "framework/popups/confirm_popup.h"
#include "framework/sound/sound_manager.h"
#include <gtest/gtest.h>

namespace {
/// Counts what the framework calls.
class CountingPopup : public ZubPopupBase {
public:
    int closeCalls = 0;
    std::vector<std::string> clicked;
    // Counts the call and then still closes, so the rest of the popup's life runs as usual.
    void ClosePopup() override {
        ++closeCalls;
        ZubPopupBase::ClosePopup();
    }
    void ClickChildBtn(std::string name) override { clicked.push_back(name); }
};
COMPONENT(CountingPopup);

class Popups : public testing::Test {
protected:
    Popups() {
        game.addFile("Counting.xml", R"(<Popup code="CountingPopup" popupKey="counting" title="x">
            <Key name="GoBtn" text="Go"/><Key name="BaseClosePop" text="All"/></Popup>)");
        // Without this service nothing would pass the back key on to the popups.
        game.world.root().addChild("Services")->add<ZubBackEventService>();
    }
    // Every test of this class also fails if the game recorded a fault while it ran.
    ~Popups() override { EXPECT_EQ(game.faults(), 0); }

    Ref<CountingPopup> open() { return ZubDialogManager::CreatePopup<CountingPopup>("Counting"); }
    // Opens a popup and waits for its animation to end; before that it refuses touches and is
    // spared when all are closed.
    Ref<CountingPopup> openFully() {
        auto popup = open();
        game.play(0.4);
        return popup;
    }
    void back() {
        game.world.keys.tap(KeyCode::back);
        game.frames(2);
    }

    TestGame game;
    Living listener;
};
}

TEST_F(Popups, TakesTouchesOnlyWhileFullyShownAndTellsEachStep) {
    std::string told;
    ZubEvents::popupShowedEvent.add(&listener, [&](auto& key) { told += "showed " + key; });
    ZubEvents::popupClosedEvent.add(&listener, [&](auto&) { told += ", closed"; });
    ZubEvents::popupDestroyedEvent.add(&listener, [&](auto&) { told += ", destroyed"; });
    auto popup = open();
    popup->popupCloseEvent.add(&listener, [&](auto) { told += ", gone"; });
    game.play(0.2);
    // Half-way through popping in the tap is refused; 0.2 later the same tap is taken.
    EXPECT_FALSE(game.tap("GoBtn"));
    game.play(0.2);
    EXPECT_TRUE(game.tap("GoBtn"));
    EXPECT_EQ(popup->clicked, std::vector<std::string>{"GoBtn"});

    EXPECT_TRUE(game.tap("CloseBtn"));
    // Closing refuses touches at once, but the popup stays in the list until its animation is
    // over.
    EXPECT_FALSE(game.tap("GoBtn"));
    EXPECT_TRUE(ZubDialogManager::hasPopup());
    game.play(0.4);
    EXPECT_FALSE(ZubDialogManager::hasPopup());
    EXPECT_EQ(told, "showed counting, closed, destroyed, gone");
}

TEST_F(Popups, TheNewestTakesTheBackKeyEvenWhileItCloses) {
    auto lower = openFully(), upper = openFully();
    back();
    // The upper popup is already closing but still takes this second press, without closing twice.
    // Otherwise a hasty double press would close both popups.
    back();
    EXPECT_EQ(upper->closeCalls, 1);
    EXPECT_EQ(lower->closeCalls, 0);
    game.play(0.4);
    back();
    EXPECT_EQ(lower->closeCalls, 1);
}

TEST_F(Popups, ATapBesideClosesUnlessSwitchedOff) {
    auto tapCorner = [&] {
        ui::finger({10, 10}, true);
        ui::finger({10, 10}, false);
        game.play(0.15);
    };
    auto popup = openFully();
    popup->setClosedByBackground(false);
    tapCorner();
    EXPECT_EQ(popup->closeCalls, 0);
    popup->setClosedByBackground(true);
    tapCorner();
    EXPECT_EQ(popup->closeCalls, 1);
}

TEST_F(Popups, ClosingAllSparesThoseThatStepAsideOrStillPopIn) {
    auto aside = openFully(), shown = openFully();
    // A popup whose content takes no input counts as stepped aside.
    aside->scaleParent->takesInput = false;
    auto poppingIn = open();
    game.frames(2);
    // The key named BaseClosePop closes the popups that are fully shown and leaves the one aside
    // open.
    ZubEvents::uiButtonClickEvent("BaseClosePop");
    EXPECT_EQ(aside->closeCalls, 0);
    EXPECT_EQ(shown->closeCalls, 1);

    // This event reaches further and closes the one aside too. The one already closing is not
    // called again, and the one popping in is still spared.
    ZubEvents::removeClosedEvent();
    EXPECT_EQ(aside->closeCalls, 1);
    EXPECT_EQ(shown->closeCalls, 1);
    EXPECT_EQ(poppingIn->closeCalls, 0);
}

TEST_F(Popups, NothingShinesThroughBetweenTwoPages) {
    game.addFile("Sheet.xml", R"(<Page><Text text="x"/></Page>)");
    auto open = [] { return ZubDialogManager::CreatePopup<ZubPopupBase>("Sheet"); };
    // True only if page and background together are fully opaque; anything less would let the
    // scene show through.
    auto covers = [](auto& page) { return page->node().template find<Widget>()->alpha * page->bgCanvas->alpha == 1; };
    auto first = open();
    game.play(0.4);
    first->ClosePopup();
    auto next = open();
    EXPECT_TRUE(covers(next));
    // The new page covers with its background from the first moment, while its content still has
    // to fade in.
    EXPECT_EQ(next->scaleParent->alpha, 0);
    game.frames();
    EXPECT_TRUE(covers(next));
    game.play(0.4);
    EXPECT_EQ(next->scaleParent->alpha, 1);
}

TEST_F(Popups, NobodyWaitsForAMissingOne) {
    auto missing = openPopup("_Popup/NoSuchPopup");
    // The caller gets a node with this name instead of a popup. It never enters the list and is
    // gone after a frame, so code that waits for its end goes on.
    EXPECT_EQ(missing->name, "prefab is null");
    EXPECT_FALSE(ZubDialogManager::hasPopup());
    game.frames();
    EXPECT_FALSE(missing);
}

TEST_F(Popups, AQueueServesByOrderOneAtATimeAndDropsWhatIsMissing) {
    auto entry = [](const char* path, int order, const char* info) {
        ZubPopQue made(path, order);
        made.Info = info;
        return made;
    };
    // Higher orders come first. The entry with 200 has no template and is dropped, so the first
    // call goes straight on to 101.
    std::vector queue{entry("Counting", 100, "second"), entry("Counting", 100, "third"), entry("Missing", 200, ""),
                      entry("Counting", 101, "first")};
    auto serve = [&] {
        ZubDialogManager::serveQueue(queue);
        return ZubDialogManager::existPopupList().back();
    };
    auto first = serve();
    EXPECT_EQ(first->PopQue->Info, "first");
    // The popup from the first call is still open, so the second call opens nothing.
    EXPECT_EQ(serve().get(), first.get());

    // The queue now holds second and third, so this marks third. It may open over the popup
    // already there and passes second, which has the same order but has to wait.
    queue.back().IgnorePop = true;
    EXPECT_EQ(serve()->PopQue->Info, "third");
    ASSERT_EQ(queue.size(), 1u);
    EXPECT_EQ(queue[0].Info, "second");
}

TEST_F(Popups, AQuestionIsAnsweredExactlyOnce) {
    // The expected text joins the answer and the number of the key: 1 for yes, -1 for no, 0 for
    // leaving without a key. An answer given twice would make the text longer.
    struct Case {
        std::function<void(Node&)> act;
        std::string answer;
    } cases[] = {{[&](Node&) { game.tap("YesBtn"); }, "yes 1"},
                 {[&](Node&) { game.tap("NoBtn"); }, "no -1"},
                 {[&](Node&) { back(); }, "no 0"},
                 {[&](Node& popup) { popup.destroy(); }, "no 0"}};
    // Lies under each question to show that the back key does not reach it.
    auto below = openFully();
    for (auto& each : cases) {
        std::string answer;
        auto question = ZubConfirmPopup::ShowPop();
        question->resAc.add(&listener, [&](bool yes) { answer += yes ? "yes " : "no "; });
        question->ClickBtnAc.add(&listener, [&](int key) { answer += std::to_string(key); });
        game.play(0.4);
        each.act(question->node());
        game.play(0.4);
        EXPECT_EQ(answer, each.answer);
        EXPECT_FALSE(question);
    }
    EXPECT_EQ(below->closeCalls, 0);
}

TEST_F(Popups, AKeyAlwaysSoundsButRefusesHastyClicksAlsoInAPause) {
    auto popup = openFully();
    auto key = popup->node().findNode("GoBtn")->find<ZubCommButtonView>();
    // This stops the game's time, so the pause between two clicks has to be measured on a clock
    // that goes on.
    game.world.clocks.scale = 0;
    key->tap();
    game.frames(3);
    key->tap();
    EXPECT_EQ(popup->clicked.size(), 1u);
    game.frames(3);
    // Six frames after the first click the key is free again. The event is raised directly here
    // and makes no sound.
    ZubEvents::handleUiButtonEvent("GoBtn");
    EXPECT_EQ(popup->clicked.size(), 2u);
    game.frames(6);
    ZubEvents::enableUiTouch = false;
    key->tap();
    EXPECT_EQ(popup->clicked.size(), 2u);
    // The three taps on the key sounded, including the hasty one and the one with touches switched
    // off.
    EXPECT_EQ(sounds().timesStarted("_Sounds/click_001"), 3);
}

TEST_F(Popups, OfTwoKeysThatAreDownTogetherOnlyTheLaterClicks) {
    game.addFile("TwoKeys.xml", R"(<Popup code="CountingPopup" title="x">
        <Key name="First" text="1"/><Key name="Second" text="2"/></Popup>)");
    auto popup = ZubDialogManager::CreatePopup<CountingPopup>("TwoKeys");
    game.play(0.4);
    auto touch = [&](int finger, bool down) {
        ui::finger(ui::pointAt(ui::placeOf(popup->node().findNode(finger ? "Second" : "First"))), down, finger);
        game.play(0.2);
    };
    // Both orders of lifting are tried: what counts is which key was pressed later, not which is
    // let go first.
    for (int liftsFirst : {0, 1}) {
        touch(0, true);
        touch(1, true);
        touch(liftsFirst, false);
        touch(1 - liftsFirst, false);
    }
    // A single touch afterwards clicks the first key, so it was held back only while the other was
    // down.
    game.tap("First");
    EXPECT_EQ(popup->clicked, (std::vector<std::string>{"Second", "Second", "First"}));
}
