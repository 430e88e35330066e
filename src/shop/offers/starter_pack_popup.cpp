// The offer of the starter pack, with its king car. Nothing in play opens it.
#include "core/analytics.h"
#include "core/cars/car_stock.h"
#include "core/selling/sell_yard.h"
#include "core/shop/shop.h"
#include "core/zub_keys.h"
#include "rewards/car_showcase.h"
#include "rewards/reward_look.h"
#include "rewards/reward_sequence.h"
#include "shop/entries/gift_cells.h"
#include "shop/offers/offer_popup.h"

namespace {
constexpr const char* shownKing = "1017000";
constexpr int shownEdition = 100;
// Places 1 to 3 between these are for names of cars.
constexpr size_t ticketsText = 0, firstCarText = 1, gemsText = 4;  // places in `RewardTexts`
constexpr int amountWithoutLine = 100, thingsOfGroupB = 10;
constexpr float widthForName = 196;  // of a cell with a car

// On opening, it spreads the pack's lines over fixed texts and a row of cells. After the grant the
// base class has already locked it and ended the offer, so what remains is to play the lines and
// close.
class GameGuideGiftPopup : public TimedOfferPopup {
public:
    BIND(Text, PackTipsText, DiscountValueText);
    BIND_LIST(Text, RewardTexts);  ///< the parent of each is shown with it
    BIND(Node, RewardRoot);
    BIND(CarShowcase, Showcase);

    void ProcessStart() override {
        // The base class looks up `StoreGLD`, so it has to run first. The showing is counted even
        // when the pack is missing.
        TimedOfferPopup::ProcessStart();
        GameData::ShowGuideGiftNum += 1;
        Analytics::SendEvent("Store_Starterpack_Popup_Show");
        if (!StoreGLD) return;
        DiscountValueText->text = formatText("{0}<size=28>%</size>", StoreGLD->DiscountPer);
        if (StoreGLD->gift() && !StoreGLD->gift()->GiftList.empty()) listContents();
        // The showcase does not depend on the gift's lines: it shows this fixed king if the tables
        // have it.
        if (CarKingGld::find(shownKing, shownEdition))
            Showcase->InitShowCarItem(CarStock::makeReward(shownKing, shownEdition));
    }

    void ClickChildBtn(std::string pName) override {
        if (pName != "CloseBtn") return;
        Analytics::SendEventByDic("GiftPopup", {{"action", "close"}});
        ClosePopup();
    }

    void ClosePopup() override {
        // From the grant until its lines have been played this flag is off, and a call to close
        // does nothing.
        if (!handleBackEvent) return;
        Shop::CheckGiftBtn();
        ZubPopupBase::ClosePopup();
    }

private:
    const Saved<DateTime>& offerEnd() const override { return Shop::GuideGiftTimer; }

    // Tickets and unlocked cars go to the fixed texts in both groups. Gems and owned-car lines do
    // so only outside group B; in group B they become cells. Lines of the five-star card are left
    // out, and the rest become cells.
    void listContents() {
        bool groupB = GameData::Abtest_GP_ABCTest == 1;
        // These amounts stay in the tips text when the gift has no line of gems or tickets.
        int gems = amountWithoutLine, tickets = amountWithoutLine;
        size_t nextCar = firstCarText;
        for (const GiftData& line : StoreGLD->gift()->GiftList) {
            const std::string& kind = line.AssetType;
            std::string amount = ZubKeys::GetStringStr(float(line.AssetAmount));
            if (kind == ZubKeys::GemKey && !groupB) {
                gems = line.AssetAmount;
                write(gemsText, "+" + amount);
            } else if (kind == ZubKeys::RvTicketKey) {
                tickets = line.AssetAmount;
                write(ticketsText, "x" + amount);
            } else if ((kind == ZubKeys::CarKey && !groupB) || kind == ZubKeys::CarUnlockKey) {
                // Three names fit: they take places 1, 2 and 3, and then `nextCar` is 4, the place
                // of the gems, so a fourth car is dropped rather than written over them.
                if (RewardLook::isCar(line) && nextCar < gemsText) write(nextCar++, RewardLook::Name(line));
            } else if (kind != ZubKeys::Card5StarCarKey) {
                auto cell = addLineCell(RewardRoot, line, PackOrigin::starterPack);
                if (RewardLook::isCar(line)) cell->node().find<Widget>()->w = widthForName;
            }
        }
        PackTipsText->text = groupB ? formatText(texts::of("txt_buy_guide_gift_refit_pack_b"), thingsOfGroupB)
                                    : formatText(texts::of("txt_buy_guide_gift_refit_pack"), gems, tickets);
    }

    // The parent is shown only here, so a text without a line is not shown by this class. A place
    // beyond the list throws.
    void write(size_t place, const std::string& words) {
        RewardTexts.at(place)->text = words;
        RewardTexts.at(place)->node().parent()->show();
    }

    Routine ProcessRewardEffect(Lines pRewardList) override {
        Shop::CheckGiftBtn();
        scaleParent->node().hide();
        // The popup has to outlive the sequence, since the steps below still use it.
        co_await gone(RewardSequence::Show(pRewardList));
        animTime = 0;
        // This must come before `ClosePopup`, which returns at once while the flag is off.
        handleBackEvent = true;
        ClosePopup();
        if (StoreGldId == ZubKeys::StoreKey_starter_pack) SellYard::CheckCarKingFtueByStarterPack();
    }
};
COMPONENT(GameGuideGiftPopup);
}
