#include "framework/currency/level_badge.h"
#include "core/events.h"
#include "core/selling/sell_yard.h"
#include "core/zub_keys.h"

COMPONENT(GameCurPopularityLevel);

namespace {
constexpr float moveStarts = 1, oldLevelFull = 1.2f, moveEnds = 1.5f;  // seconds after the change

/// What is filled of a level's bar. Its round start lies under the badge, beside which the counting begins.
class LevelFill : public Widget {
    void paint(Canvas& canvas, const Ground&) override {
        constexpr float least = 6;  // or the first steps would be a hair beside the badge
        if (fill <= 0) return;
        const float hidden = 2 * extent.y;
        canvas.pose.at = canvas.pose(vec2(-hidden, 0));
        styles::look("bar.blue").paint(canvas, {hidden + glm::mix(least, extent.x, fill), extent.y}, {});
    }
};
COMPONENT(LevelFill);
}

void GameCurPopularityLevel::onFirstFrame() {
    Instance = this;
    UpdateCurPopularityLevelAc.add(this, &GameCurPopularityLevel::OnCurrencyChangedEvent);
    ZubEvents::CurrencyForceInitAc.add(this, [this] { UpdateLevelTxt(); });
    UpdateLevelTxt();
}

void GameCurPopularityLevel::OnCurrencyChangedEvent(const std::string& pCurrency, double oldvalue) {
    if (pCurrency == ZubKeys::PopKey) UpdateLevelTxt(oldvalue);
}

void GameCurPopularityLevel::UpdateLevelTxt() {
    auto level = GetCurPopGld();
    if (!level) return;
    cancelTweens(&levelTxt->node());  // they would go on to show the amounts of a game that a cloud save has replaced
    levelTxt->text = std::to_string(level->Level);
    showProgress(ZubKeys::GetCurrency(ZubKeys::PopKey), *level);
}

void GameCurPopularityLevel::UpdateLevelTxt(double oldvalue) {
    auto before = GetCurPopGldByValue(oldvalue), now = GetCurPopGld();
    if (!before || !now) return;
    double amount = ZubKeys::GetCurrency(ZubKeys::PopKey);
    cancelTweens(&levelTxt->node());
    if (before->Level < now->Level) {
        moveProgress(oldvalue, amount, *before, moveStarts, oldLevelFull - moveStarts);
        moveProgress(oldvalue, amount, *now, oldLevelFull, moveEnds - oldLevelFull);
        after(moveEnds, [this] { levelTxt->text = std::to_string(CarPopularityLevel()); });
    } else {
        levelTxt->text = std::to_string(now->Level);
        moveProgress(oldvalue, amount, *now, moveStarts, moveEnds - moveStarts);
    }
    world().tweens.after(moveEnds, nullptr, SellYard::CurGamePopup);  // the level is due even if the badge is gone
}

void GameCurPopularityLevel::moveProgress(double from, double to, const CarPopularityLevelGLD& level, float delay,
                                          float seconds) {
    auto show = [this, &level](float amount) { showProgress(amount, level); };
    tween(levelTxt, float(from), float(to), seconds, Ease::linear, show).delay(delay);
}

void GameCurPopularityLevel::showProgress(double amount, const CarPopularityLevelGLD& level) {
    if (ProgressText) {
        ProgressText->text = formatText("{0}/{1}", int(level.progressAt(amount)), level.Delta);
        // The figures of late levels need smaller letters than a label shrinks to by itself.
        constexpr float usualSize = 22, lettersWithRoom = 10;
        ProgressText->size = std::floor(usualSize * std::min(1.0f, lettersWithRoom / float(ProgressText->text.size())));
    }
    if (ProgressBar) ProgressBar->SetProgress(level.shareAt(amount));
}
