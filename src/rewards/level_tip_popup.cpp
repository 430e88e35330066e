/*
 * Shows the popularity level with its progress, and fades the small badge of the currency bar for
 * as long as the popup stands. In the CarsSell scene it also slides the main canvases away on
 * opening and back on closing. ShowPopText and slidAway hold what has to be undone, so opening and
 * closing must stay in step.
 */
#include "core/game_data.h"
#include "core/popularity.h"
#include "core/scene_id.h"
#include "core/zub_keys.h"
#include "framework/currency/currency_bar.h"
#include "framework/game/game_manager.h"
#include "framework/popups/popup.h"
#include "framework/widgets/ui_layer.h"

namespace {
/// Explains popularity. Its large badge stands in for the small one of the main screen.
class GameLevelUpgradeTipsPopup : public ZubPopupBase {
public:
    BIND(Text, LevelTxt, NextLevelTxt, ProgressTxt, DesText);
    BIND(Widget, ProgressFill);

    void ProcessStart() override {
        ZubPopupBase::ProcessStart();
        topBar.raise();
        ShowPopText(true);
        showProgress();
        // Remembered, so that ClosePopup brings the canvases back only if they were slid away
        // here.
        slidAway = GameManager::inScene(SceneId::CarsSell);
        if (!slidAway) return;
        ZubEvents::MoveCanvasAc(ZubKeys::AllCanvas, false, slideTime);
        ZubEvents::MoveCanvasAc("TopCenter_1", true, slideTime);
    }

    void ClosePopup() override {
        if (!handleBackEvent) return;
        ZubPopupBase::ClosePopup();
        topBar.lower();
        ShowPopText(false);
        // The scene is asked again, as it may have changed while the popup stood.
        if (slidAway && GameManager::inScene(SceneId::CarsSell))
            ZubEvents::MoveCanvasAc(ZubKeys::AllCanvas, true, slideTime);
    }

    void onDestroy() override {
        // Covers a popup that is destroyed without ClosePopup; after a normal close it sets the
        // same alpha once more.
        ShowPopText(false);
        ZubPopupBase::onDestroy();
    }

private:
    static constexpr float slideTime = 0.2f;

    /// The small badge fades instead of hiding, so that the bars beside it keep their places.
    static void ShowPopText(bool show) {
        // show speaks of the popup's badge, so the small one gets the opposite: true gives alpha
        // 0.
        if (auto badge = ZubCurrencyBarControl::GetCurrencyBar(ZubKeys::PopKey))
            badge->node().find<Widget>()->alpha = show ? 0 : 1;
    }

    void showProgress() {
        const CarPopularityLevelGLD* level = Popularity::GetCurPopGld();
        if (!level) return;
        double amount = ZubKeys::GetCurrency(ZubKeys::PopKey);
        // A level counts as the highest when the table has no entry for the next one.
        bool highest = !GameData::AllPopularityLvDic.find(level->Level + 1);
        LevelTxt->text = std::to_string(level->Level);
        NextLevelTxt->text = highest ? "txt_com_title_full" : "txt_com_unlock_by_lv";
        if (highest) DesText->text = "ui_level_tip_highest";
        NextLevelTxt->with = std::to_string(level->Level + 1);
        ProgressTxt->text = formatText("{0}/{1}", int(level->progressAt(amount)), level->Delta);
        fillTo(ProgressFill, level->shareAt(amount), 0.6f, Ease::cubicOut).delay(0.2f);
    }

    RaisedLayer topBar;
    bool slidAway = false;
};
COMPONENT(GameLevelUpgradeTipsPopup);
}
