// The timed gift: a box that a video opens, and the popup that shows what was in it.
#include "core/analytics.h"
#include "core/cars/part_data.h"
#include "core/game_data.h"
#include "core/rewards/rewards.h"
#include "core/rewards/timed_gift.h"
#include "core/zub_keys.h"
#include "framework/ads/video_button.h"
#include "framework/currency/payment.h"
#include "framework/game/game_manager.h"
#include "framework/popups/popup.h"
#include "framework/sound/sound_manager.h"
#include "rewards/celebration.h"
#include "rewards/gift/gift_box.h"
#include "rewards/reward_cells.h"
#include "rewards/reward_look.h"

namespace {
constexpr float step = 0.3f;    // seconds
constexpr float cellGap = 150;  // from the middle

void report(const char* action) { Analytics::SendEventByDic("GiftPopup", {{"action", action}}); }

/// Shows lines that are stored already. Their money reaches the bar when it closes.
class GameGiftRewardPopup : public Component, public IBackEventLister {
public:
    BIND(Widget, RootCanvas, TitleTip, BtnCanvas);
    BIND(Node, RewardRoot);
    BIND(Celebration, RewardEiffct);

    // One cell is made for each line, in the same order; ClosePopup relies on the two lists
    // sharing their indices. Title and key start unseen and at no size, ready for growIn.
    void InitUis(const std::vector<RewardData>& rewards) {
        RewardList = rewards;
        for (const RewardData& line : RewardList) RewardHandlers.push_back(makeCell(line));
        for (Widget* part : {TitleTip.get(), BtnCanvas.get()}) {
            part->alpha = 0;
            part->node().scale = vec3(0);
        }
        ProcessAnim();
    }

    // Acts once, however often the key is tapped. If a line is money, the first such line flies to
    // the bar from its own icon. The sum is stored already, so the bar only has to show the gain.
    void ClosePopup() {
        if (std::exchange(m_ClosePop, true)) return;
        auto money = std::ranges::find_if(RewardList, RewardLook::isMoney);
        if (money != RewardList.end()) {
            flyToBar(money->AssetType, ui::placeOf(&RewardHandlers[money - RewardList.begin()]->IconImage->node()));
            ZubCurrencyBarControl::showStoredGain(money->AssetType, money->AssetAmount, GameData::ComFlyTime);
        }
        fadeTo(RootCanvas, 0, 0.2f).then([this] { node().destroy(); });
    }
    ACTIONS(ClosePopup);

    // The back key is always used up here, so it does not reach what lies below. It closes the
    // popup only once the key has begun to fade in.
    bool ProcessBackKeyEvent() override {
        if (BtnCanvas->alpha > 0) ClosePopup();
        return true;
    }

    void onCreate() override { ZubBackEventService::AddListener(this); }

private:
    // Fills a cell and leaves it unseen, with its parts at no size, for ProcessAnim to bring in.
    Ref<ComRewardHandler> makeCell(const RewardData& line) {
        auto cell = create<ComRewardHandler>("_Popup/GameGiftRewardItem", RewardRoot, {{"pin", "middle"}});
        cell->RewardType = line.AssetType;
        cell->RewardValue = line.AssetAmount;
        cell->AutoAdjust = false;
        cell->IconImage->sprite =
            line.AssetType == ZubKeys::GoldKey ? "Icons/ico_money_daily_02" : RewardLook::Icon(line, RewardLook::large);
        // Parts show their plain count; other amounts go through the currency format.
        std::string amount =
            RewardLook::Part(line) ? std::to_string(line.AssetAmount) : ZubKeys::GetStringStr(float(line.AssetAmount));
        // Money is written with a plus, anything else with an X: two of a part read "X2".
        cell->AmountText->text = (RewardLook::isMoney(line) ? "+" : "X") + amount;
        if (line.AssetType == ZubKeys::Card5StarCarKey)
            cell->node().findNode("DesText")->find<Text>()->text = RewardLook::modelName(line.AssetId);
        cell->node().find<Widget>()->alpha = 0;
        for (auto& part : partsOf(*cell)) part->scale = vec3(0);
        return cell;
    }

    // The parts that makeCell shrinks and ProcessAnim grows again. Both use this list, so a part
    // added here is handled at both ends.
    static RefList<Node> partsOf(ComRewardHandler& cell) {
        return {&cell.IconImage->node(), &cell.AmountText->node(), cell.node().findNode("DesText")};
    }

    // Expects a part at alpha 0 and scale 0, as InitUis leaves it.
    static void growIn(Widget* part) {
        scaleTo(&part->node(), 1, step, Ease::backOut);
        fadeTo(part, 1, step);
    }

    // The empty cells come in at 0.3 s. At 0.9 s the title and the contents grow and the confetti
    // starts, and at 1.2 s the key follows.
    Routine ProcessAnim() {
        co_await seconds(step);
        for (auto& cell : RewardHandlers) {
            fadeTo(cell->node().find<Widget>(), 1, step);
            // Made for one or two lines: a lone cell stays in the middle, while of two the first
            // goes to -150 and the second to 150. The index is that among the children of
            // RewardRoot, so nothing else may stand before the cells there.
            if (RewardHandlers.size() > 1) moveXTo(&cell->node(), cell->node().index() == 0 ? -cellGap : cellGap, step);
        }
        co_await seconds(2 * step);
        playSound("_Sounds/levelupg");
        growIn(TitleTip);
        for (auto& cell : RewardHandlers)
            for (auto& part : partsOf(*cell)) scaleTo(part, 1, step, Ease::backOut);
        RewardEiffct->play();
        co_await seconds(step);
        growIn(BtnCanvas);
    }

    std::vector<RewardData> RewardList;
    RefList<ComRewardHandler> RewardHandlers;
    bool m_ClosePop = false;
};
COMPONENT(GameGiftRewardPopup);

class GameGiftPopup : public ZubPopupBase {
public:
    BIND(ZubAdsBtnRv, TapRvBtn);
    BIND(Widget, RewardCavas);  ///< the hint at what is inside
    BIND(Text, Heading);
    BIND(Image, BoxImage);

    void ProcessStart() override {
        ZubPopupBase::ProcessStart();
        TapRvBtn->offer("Rv_GiftTimeLimit", "内容_限时礼包", this, [this] { ProcessRewardEffect(); });
        report("show");
        RewardCavas->alpha = 0;
        // The key is shrunk through its parent, which ShowUiEffect later grows, so the button's
        // own scale is left alone.
        keyHolder()->scale = vec3(0);
        BoxParentRefab = GiftBox::showIn(BoxImage, "_Popup/GameGiftBoxPrefab", &node());
    }

    // The base is not called here; ShowUiEffect does that at its end, when the box has landed and
    // the key is there.
    void ProcessShowFinished() override { ShowUiEffect(); }

    // A tap on the video key is only reported here. The gift itself comes from the callback given
    // to offer().
    void ClickChildBtn(std::string pName) override {
        if (pName == "TapRvBtn") report("tap_RV");
        if (pName != "CloseBtn") return;
        report("close");
        ClosePopup();
    }

    void onDestroy() override {
        // Set back however the popup goes, by the close key or after the gift. The manager may be
        // gone already when a scene ends.
        if (GameManager::Instance) GameManager::Instance->GiftTimer = 0;
        ZubPopupBase::onDestroy();
    }

private:
    Ref<Node> keyHolder() const { return TapRvBtn->node().parent(); }

    Routine ShowUiEffect() {
        co_await BoxParentRefab->drop();
        fadeTo(RewardCavas, 1, step);
        co_await seconds(0.5);
        playSound("_Sounds/effect_pop");
        co_await scaleTo(keyHolder(), 1, step, Ease::backOut);
        // The call held back by the override above.
        ZubPopupBase::ProcessShowFinished();
    }

    // Opens the box and hands over to the reward popup. The flag checked first is cleared at once,
    // so a second callback during the animation draws no second gift, and neither touches nor the
    // back key reach the popup meanwhile.
    Routine ProcessRewardEffect() {
        if (!handleBackEvent) co_return;
        handleBackEvent = scaleParent->takesInput = false;
        std::vector<RewardData> rewards = drawTimedGift();
        // Stored before the first wait, so the player keeps the gift even if the animation is cut
        // short. The popup below only shows these same lines.
        Rewards::grant(rewards, {.label = "限时礼包"});
        scaleTo(keyHolder(), 0, step, Ease::backIn);
        fadeTo(RewardCavas, 0, step);
        fadeTo(Heading, 0, step);  // the lid and the coins fly there
        co_await BoxParentRefab->open();
        ZubDialogManager::CreatePopup<GameGiftRewardPopup>("_Popup/GameGiftRewardPopup")->InitUis(rewards);
        // Gives the reward popup a frame to appear before this one goes, so that the screen behind
        // them does not flash through.
        co_await nextFrame();
        animTime = 0;
        handleBackEvent = true;
        ClosePopup();
    }

    Ref<GiftBox> BoxParentRefab;
};
COMPONENT(GameGiftPopup);
}
