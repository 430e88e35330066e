/*
 * Shows a popup of stars, saves how many were given and thanks those who gave fewer than five.
 * RatingService passes the level from Rewards::askForRating to Create, which decides whether to
 * open it. lightStars marks the choice and CheckStars reads it back from the nodes that are shown,
 * so until it is submitted those nodes are the one record of it.
 */
#include "services/settings/rate_us.h"
#include "core/analytics.h"
#include "core/clock_ahead.h"
#include "core/rewards/rewards.h"
#include <algorithm>

COMPONENT(GameRateUsPopup);
COMPONENT(RatingService);

namespace {
constexpr int levelThatAsks = 2, fullRating = 5;
enum Page { stars, thanks };
}

void GameRateUsPopup::Create(int pLv) {
    if (starsGiven > 0 || pLv != levelThatAsks || hasBegunToday(ComRateUsTime)) return;
    // Saved before the popup opens, so closing it unanswered still uses up the day.
    ComRateUsTime = GameData::Today();
    openPopup("_Popup/GameRateUsPopup");
}

void GameRateUsPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    Analytics::SendEvent("RateUsPopupShow");
    UiPanels[stars]->show();
    UiPanels[thanks]->hide();
    SubmitBtn->look = "key.grey";
}

void GameRateUsPopup::lightStars(std::string count) {
    // "3" lights stars 0, 1 and 2; text that is no number counts as 0 and lights none.
    for (int star = 0; star < int(StarUis.size()); ++star) StarUis[star]->show(star < parseInt(count).value_or(0));
    SubmitBtn->look = "key.green";
}

void GameRateUsPopup::ClickChildBtn(std::string pName) {
    if (pName == "SubmitBtn") CheckStars();
    else if (pName == "CloseBtn") ClosePopup();
}

void GameRateUsPopup::CheckStars() {
    int count = int(std::ranges::count_if(StarUis, [](auto& star) { return star->shown(); }));
    if (count == 0) return;
    starsGiven = count;
    Analytics::SendEventByDic("RateUsStar", {{"Count", std::to_string(std::min(count, fullRating))}});
    // Five stars end it here, while 4 leads on to the thanks.
    if (count >= fullRating) return ClosePopup();
    UiPanels[stars]->hide();
    UiPanels[thanks]->show();
}

void RatingService::onCreate() {
    Rewards::askForRating.add(this, [](int level) { GameRateUsPopup::Create(level); });
}
