#include "services/settings/rate_us.h"
#include "core/analytics.h"
#include "core/game_data.h"
#include "core/rewards/rewards.h"
#include <algorithm>

COMPONENT(GameRateUsPopup);
COMPONENT(RatingService);

namespace {
constexpr int levelThatAsks = 2, fullRating = 5;
enum Page { stars, thanks };
}

void GameRateUsPopup::Create(int pLv) {
    if (starsGiven > 0 || pLv != levelThatAsks || ComRateUsTime >= GameData::Today()) return;
    ComRateUsTime = GameData::Today();
    openPopup("_Popup/GameRateUsPopup");
}

void GameRateUsPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    Analytics::SendEvent("RateUsPopupShow");
    UiPanels[stars]->show();
    UiPanels[thanks]->hide();
}

void GameRateUsPopup::ProcessShowFinished() {
    ZubPopupBase::ProcessShowFinished();
    handleBackEvent = false;
}

void GameRateUsPopup::lightStars(std::string count) {
    for (int star = 0; star < int(StarUis.size()); ++star) StarUis[star]->show(star < parseInt(count).value_or(0));
}

void GameRateUsPopup::ClickChildBtn(std::string pName) {
    if (TapClose) return;
    if (pName == "SubmitBtn") CheckStars();
    else if (pName == "CloseBtn") TryForceClose();
}

void GameRateUsPopup::CheckStars() {
    int count = int(std::ranges::count_if(StarUis, [](auto& star) { return star->shown(); }));
    starsGiven = count;
    Analytics::SendEventByDic("RateUsStar", {{"Count", std::to_string(std::min(count, fullRating))}});
    if (count >= fullRating) return TryForceClose();
    UiPanels[stars]->hide();
    UiPanels[thanks]->show();
}

void GameRateUsPopup::TryForceClose() {
    TapClose = handleBackEvent = true;
    ClosePopup();
}

void RatingService::onCreate() {
    Rewards::askForRating.add(this, [](int level) { GameRateUsPopup::Create(level); });
}
