// The barn as the player knows it: one tab for the places, one for the king cars.
#include "core/analytics.h"
#include "core/cars/car_save_data.h"
#include "core/cars/car_stock.h"
#include "core/tasks/tasks.h"
#include "framework/widgets/tip_message.h"
#include "garage/barn/barn_list.h"
#include "garage/slot_unlock_popup.h"

namespace {
// A place sold in the currency of its own row. With `Abtest_GP_ABCTest` at 0 the unlock popup
// takes over the sale; with any other value the price is paid at once.
class GameCarBarnListAllItem : public BarnPlaceCell {
    std::string currency() const override { return SelfCarBarnPort->spaceGld.MoneyType; }
    void buy() override {
        if (GameData::Abtest_GP_ABCTest != 0) payAndOpen();
        else GameSellCarPortLockPopup::Show(SelfCarBarnPort->spaceGld.Index, CarSpaceType::Barn);
    }
};
COMPONENT(GameCarBarnListAllItem);

/// All its keys open the preview.
class GameCarBarnListAllCarKingItem : public BarnCarCell {
public:
    void InitUI(CarPtr car) {
        showCar(car);
        offerShowOrRefit();
    }
    void ClickBtn(std::string) override {
        // Until king cars are enabled, a tap only brings up the tip.
        if (!Tasks::EnableCarKing()) return ZubTipMessage::Show("popup_carlist_tip_unlock_4");
        const CarKingGld* king = CarKingGld::find(SelfCarType->Type, SelfCarType->TrumpIndex);
        // Reports the name from the king's row, not the shown name as other cells do, and an empty
        // one if there is no such row.
        openPreview(king ? king->CarName : "");
    }
};
COMPONENT(GameCarBarnListAllCarKingItem);

// The barn in two tabs. The places are listed at each `fill`, but the kings only when their tab is
// open, or else when it is next chosen; an empty `CarKingItemParent` is the sign that they are
// still to be listed.
class GameCarBarnListAllPopup : public BarnList {
public:
    enum Tab { places, kings };
    static inline ClassWide<int> TabIndex;  ///< the one shown last

    BIND(Choice, TabBtns);
    BIND_LIST(Node, TabUiParents);
    BIND(Node, CarKingItemParent, NewKingPoint);

    void ProcessStart() override {
        auto kingCount =
            std::ranges::count_if(GameData::SaveData->AllCarDic, [](auto& owned) { return owned.second->isKingCar(); });
        Analytics::SendEventByDic("Garage_button_show", {{"car_number", std::to_string(kingCount)}});
        // Calls `fill` while `m_CurTab` is still -1, so the kings are not listed yet.
        BarnList::ProcessStart();
        SelectTab(places);
        // Added after the first `SelectTab`, which is called directly, but before `choose` below,
        // whose change has to arrive there.
        TabBtns->onChange.add(this, &GameCarBarnListAllPopup::SelectTab);
        // `PopQue->Info` holds the number of the car that the player comes back from. For a king
        // the popup turns to the kings' tab.
        CarPtr seen = PopQue ? CarStock::find(PopQue->Info) : nullptr;
        if (seen && seen->isKingCar()) TabBtns->choose(kings);
    }

    void SelectTab(int pIndex) {
        // Choosing the open tab again does nothing and reports nothing. The initial -1 equals no
        // tab, so the first choice always passes.
        if (std::exchange(m_CurTab, pIndex) == pIndex) return;
        TabIndex = pIndex;
        TabUiParents[places]->show(pIndex == places);
        TabUiParents[kings]->show(pIndex == kings);
        CarBarnTxt->node().parent()->show(pIndex == places);
        if (pIndex == kings && !CarKingItemParent->child(0)) fillKings();
        markNewKings();
        Analytics::SendEventByDic("Garage_tab_tap", {{"tab", pIndex == places ? "普通车" : "王牌车"}});
    }

private:
    void fill() override {
        // `false` keeps king cars out of the guests, since they have a tab of their own.
        listing = listCells("_Popup/GameCarBarnListAllSpecialItem", false, "_Popup/GameCarBarnListAllItem");
        openAtWanted(ItemParent, listing);
        // The old routine is stopped before its cells are destroyed, or it would go on filling the
        // emptied parent. If the other tab is open the parent stays empty, and `SelectTab` fills
        // it later.
        kingListing.stop();
        CarKingItemParent->destroyChildren();
        if (m_CurTab == kings) fillKings();
        markNewKings();
    }

    /// The main screen's red point calls for them, too, and the page opens on the other tab.
    void markNewKings() {
        // One cell is enough to count as listed, and puts the point out.
        bool listed = CarKingItemParent->child(0);
        NewKingPoint->show(!listed && hasNewKing());
    }

    void fillKings() {
        kingListing = listKings();
        openAtWanted(CarKingItemParent, kingListing);
    }

    /// Empty thrones fill the last row, or make a new one: there is always room for one more.
    Routine listKings() {
        constexpr size_t perRow = 3;
        // Copied before the first pause, so that a change of `AllCarDic` between two frames cannot
        // upset the walk.
        std::vector<CarPtr> owned;
        for (auto& [number, car] : GameData::SaveData->AllCarDic)
            if (car->isKingCar()) owned.push_back(car);
        for (const CarPtr& car : owned) {
            if (nextCellWaits(CarKingItemParent->childList().size())) co_await nextFrame();
            create<GameCarBarnListAllCarKingItem>("_Popup/GameCarBarnListAllCarKingItem", CarKingItemParent)
                ->InitUI(car);
        }
        // The first throne is added before the row is checked. Four kings get two thrones, which
        // makes 6 cells; three kings get a whole new row of three, also 6; without kings there are
        // three thrones.
        do createTemplate("_Popup/GameCarBarnListNoneCarKingItem", CarKingItemParent);
        while (CarKingItemParent->childList().size() % perRow != 0);
    }

    int m_CurTab = -1;
    Routine kingListing;
};
COMPONENT(GameCarBarnListAllPopup);
}
