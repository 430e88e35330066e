// The last lesson of the tutorial: four parts are tried on, and Pip pays.
#include "core/analytics.h"
#include "core/game_data.h"
#include "core/tutorial_steps.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "refit/screen/refit_screen.h"
#include "tutorial/guided_lesson.h"

namespace {
constexpr float handOffset = 60, spotRadius = 150;
// Counted from zero: the fifth cell of whatever category is open when the lesson starts.
constexpr size_t firstCell = 4;
// Both numbers count from zero: {3, 1} opens the fourth category and tries its second cell. The
// order matters to buy, which looks only at the price of the part tried last.
constexpr struct {
    size_t category, cell;
} laterCells[] = {{1, 3}, {3, 1}, {5, 1}};

class RefitLesson : public GuidedLesson {
public:
    Routine StartFtue() override {
        screen = GameRefitUiControl::Instance;
        if (GameData::CurFtueStep != TutorialStep::refit) co_return;
        Shield shield;
        co_await pause(0.3f);
        Analytics::SendEvent("RG_CarRefit_items_show");
        co_await tryPart(firstCell);
        Analytics::SendEvent("RG_CarRefit_items_ck");
        co_await pause(0.5f);
        for (auto [category, cell] : laterCells) {
            // A missing category is passed over and the lesson goes on with the next.
            if (category >= screen->AllCateUis.size()) continue;
            co_await openCategory(screen->AllCateUis[category]);
            co_await tryPart(cell);
            co_await pause(0.1f);
        }
        co_await pause(0.4f);
        co_await buy();
        co_await pause(0.3f);
        // Leaving here repeats nothing, since buy has already stored that the tutorial is over.
        if (!screen->BtnOkUi->shown()) co_return;
        Analytics::SendEvent("RG_CarRefit_done_show");
        co_await handOn(screen->BtnOkUi->child(0), handOffset / 2, spotRadius);
        Analytics::SendEvent("RG_CarRefit_done_ck");
        // optional: no such key is shown
        screen->ClickChildBtn("BtnOk_Ftue");
    }

private:
    Routine pointInto(Ref<Strip> strip, Ref<Node> cell) {
        // The cell is brought into view first and given half a second, so that the hand is not
        // placed while the strip is still moving.
        strip->reveal(cell, true);
        co_await pause(0.5f);
        co_await handOn(cell, handOffset, spotRadius);
    }

    Routine openCategory(Ref<GameRefitUiCategory> category) {
        co_await pointInto(screen->CategoryParent, &category->ImageBg->node());
        category->OnBtnClickEvent();
    }

    // A place beyond the list leaves lastPrice alone, so buy works with the last part that was
    // really tried, or with 0 if there was none.
    Routine tryPart(size_t place) {
        if (place >= screen->AllItemUis.size()) co_return;
        auto cell = screen->AllItemUis[place];
        co_await pointInto(screen->ItemParent, &cell->ImageBg->node());
        // The hand only waits for the tap; the key is worked from here.
        cell->ClickChildBtn("BtnReview");
        lastPrice = cell->SelfData->CostValue;
    }

    Routine buy() {
        const std::string place = "FTUE_改装间_改装购买";
        reportGuide(place);
        auto speech = say({"txt_ftue_dialog_60070"}, place, Stand::low);
        co_await hold(speech, 1);
        Analytics::SendEvent("RG_items_purchase_show");
        co_await spot(speech, screen->ImageBtnBuy, handOffset, 120);
        Analytics::SendEvent("RG_items_purchase_ck");
        co_await letGo(speech);

        // Nothing is charged, but each price must be there. The content check sees to it that the last is the highest.
        double lacking = lastPrice - ZubKeys::GetCurrency(ZubKeys::GoldKey);
        // Only the gap is filled, and before the purchase is confirmed: with a last price of 3000
        // and 1200 in hand, 1800 is added; with 3000 or more, nothing.
        if (lacking > 0) earn(ZubKeys::GoldKey, lacking, Money::unreported);
        screen->ClickChildBtn("BtnBuyYes");
        // Stored only after the purchase, so a lesson left before this point starts again from the
        // first part.
        GameData::CurFtueStep = TutorialStep::over;
    }

    Ref<GameRefitUiControl> screen;
    int lastPrice = 0;
};
COMPONENT(RefitLesson);
}
