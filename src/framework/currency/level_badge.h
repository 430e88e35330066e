#pragma once
#include "core/popularity.h"
#include "framework/widgets/numbers.h"

/// The badge of the popularity level: its number, and the way to the next as a bar and in figures.
class GameCurPopularityLevel : public Component, public Popularity {
public:
    static inline Ref<GameCurPopularityLevel> Instance;  ///< the one that started last
    BIND(Text, levelTxt);
    BIND_OPTIONAL(GameProgressBar, ProgressBar);
    BIND_OPTIONAL(Text, ProgressText);

    void UpdateLevelTxt();
    void UpdateLevelTxt(double oldvalue);  ///< moves there once the flying icons have arrived

    void onFirstFrame() override;

private:
    void OnCurrencyChangedEvent(const std::string& pCurrency, double oldvalue);
    void showProgress(double amount, const CarPopularityLevelGLD& level);
    void moveProgress(double from, double to, const CarPopularityLevelGLD& level, float delay, float seconds);
};
