// The older list of the market's levels: chapters that fold open. It passes every lock but that of popularity.
#include "config/localization.h"
#include "core/cars/car_types.h"
#include "core/market/market.h"
#include "core/market/market_visit.h"
#include "core/popularity.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "framework/game/game_manager.h"
#include "framework/popups/popup.h"
#include "market/rules/purchase.h"

namespace {
class GameCurListItem;

// Two class-wide events tie the rows to the popup, so that they need no pointer to it. A chapter
// that unfolds sends its node through StatisticScrollMove and is slid to the top; a level that is
// entered fires ShouCloseAc, which closes the list.
class GameCurListPopup : public ZubPopupBase {
public:
    static inline Event<> ShouCloseAc;
    static inline Event<Node*> StatisticScrollMove;  ///< a chapter has opened: its row

    BIND(Scroll, StatisticScrollRect);
    BIND(Node, ItemParent);
    BIND(Widget, Tail);  ///< room behind the last chapter, so that any can get to the top
    RefList<GameCurListItem> GameCurListItems;

    void ProcessStart() override;

private:
    void StatisticMoveAnim(Node* row);
};
COMPONENT(GameCurListPopup);

/// A level, and the key that pays its deposit.
class GameCurItem : public Component {
public:
    BIND(Text, NameTxt, CurPriceTxt, CarName, CurTxt);
    BIND(Image, CarIcon);
    BIND(Node, GoBtn);
    CurGLD SelfCur;

    static void Create(Node* parent, const CurGLD& row) {
        create<GameCurItem>("_Popup/GameCurItem", parent)->InitUI(row);
    }

    void InitUI(const CurGLD& row) {
        constexpr const char* noBreak = "\u00A0";
        SelfCur = row;
        CurTxt->text = formatText("#{0}", row.CurID);
        // No-break spaces keep a name of several words from being split over two lines.
        NameTxt->text = replaceText(row.CurName, " ", noBreak);
        CurPriceTxt->text = ZubKeys::GetStringStr(float(row.CurPrice));
        const CarConfiguration* model = GameData::AllCarConfigurationDic.find(row.CarTypeID);
        if (!model) return;
        CarName->text = model->NameKey();
        CarIcon->sprite = "cars/ico_" + row.CarTypeID;
        // The level's own name is hidden when it equals the translated name of the model, which
        // CarName shows already.
        NameTxt->node().show(row.CurName != GameLocalization::Get(model->NameKey()));
    }

    void GotoCur() {
        // The check is made against the whole price, although only the deposit is spent below.
        if (GameManager::InLoading || !canAfford(ZubKeys::GoldKey, SelfCur.CurPrice)) return;
        // The same truncated sum is spent and handed to MarketVisit, so the two cannot differ by a
        // fraction.
        float deposit = std::trunc(Purchase::deposit(SelfCur));
        spend(ZubKeys::GoldKey, deposit, "收车定金", GoBtn);
        MarketVisit::begin(deposit, "");
        GameCurListPopup::ShouCloseAc();
        GameManager::EnterScene(RoomVisit::market(SelfCur.CarTypeID, Deposit::paid));
    }
    ACTIONS(GotoCur);
};
COMPONENT(GameCurItem);

/// A chapter.
class GameCurListItem : public Component {
public:
    BIND(Text, CurNameTxt, CurTitleTxt, LockTxt);
    BIND(Node, SelectImage, CurItemParent);
    BIND(Widget, BGImage);
    SETTING(std::vector<std::string>, BgSprites);  ///< looks: open, locked
    bool IsLock = false;

    static Ref<GameCurListItem> Create(Node* parent, const std::vector<CurGLD>& rows) {
        auto chapter = create<GameCurListItem>("_Popup/GameCurListItem", parent);
        chapter->InitUI(rows);
        return chapter;
    }

    void InitUI(const std::vector<CurGLD>& rows) {
        const CurGLD& first = rows.front();
        // A popularity level of 2 leaves chapters 1 and 2 open and locks 3 and up.
        IsLock = Popularity::CarPopularityLevel() < first.CurGroupID;
        CurNameTxt->text = first.ChapterName();
        CurTitleTxt->text = LockTxt->with = std::to_string(first.CurGroupID);
        BGImage->look = BgSprites.at(IsLock);
        SelectImage->parent()->show(!IsLock);
        LockTxt->node().parent()->show(IsLock);
        // A locked chapter gets no level rows at all, so there is no key in it to pay a deposit
        // with.
        if (IsLock) return;
        for (const CurGLD& row : rows) GameCurItem::Create(CurItemParent, row);
    }

    void ClickChildBtn(std::string name) {
        if (name != "ShowBdInfo" || IsLock) return;
        bool opens = !CurItemParent->shown();
        CurItemParent->show(opens);
        turnTo(SelectImage, {0, 0, opens ? 0 : 180}, 0.2f, Ease::quadOut);
        // Fired after the levels are shown, because the listener measures the row in its unfolded
        // state.
        if (opens) GameCurListPopup::StatisticScrollMove(&node());
    }
    ACTIONS(ClickChildBtn);
};
COMPONENT(GameCurListItem);

bool sellsNoCars(const CurGLD& level) { return level.CurID <= 0 || isKingOnly(level.CarTypeID); }

void GameCurListPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    // Bound by value, so that the filter thins out a copy and leaves the shared table whole.
    for (auto [chapter, levels] : GameData::AllCurGLDDic) {
        std::erase_if(levels, sellsNoCars);
        // A chapter without a level left gets no row; InitUI relies on this, as it reads the first
        // level unasked.
        if (!levels.empty()) GameCurListItems.push_back(GameCurListItem::Create(ItemParent, levels));
    }
    StatisticScrollMove.add(this, &GameCurListPopup::StatisticMoveAnim);
    ShouCloseAc.add(this, &GameCurListPopup::ClosePopup);
}

void GameCurListPopup::StatisticMoveAnim(Node* row) {
    constexpr float slideTime = 0.2f;
    // The sizes read below would otherwise date from before the chapter unfolded.
    ui::layout();
    Scroll& list = *StatisticScrollRect;
    float top = row->find<Widget>()->corner.y, rest = ui::sizeOf(ItemParent).y - top;
    // The tail fills what the content lacks for the row to reach the top. With a view of 1000,
    // padding of 40 and 600 from the row to the end, it becomes 360; with 1200 to the end it is 0.
    Tail->h = std::max(list.extent.y - rest - list.pad.both().y, 0.f);
    // Dragging is off during the slide, so that the player and the tween do not pull against each
    // other. A second chapter opened meanwhile cancels the first slide, and the end of its own
    // turns dragging on again.
    list.scrolls = false;
    cancelTweens(ItemParent);
    tween(ItemParent, list.scrolled, top, slideTime, Ease::quadOut, [this](float units) {
        StatisticScrollRect->scrollTo(units);
    }).then([this] { StatisticScrollRect->scrolls = true; });
}
}
