/*
 * Hooks the ad events to two things: the times on the game clock kept for interstitials and
 * videos, and the sound. Each time is the current moment plus a delay in seconds read from the
 * device settings. On iOS the sound is muted when a video shows and restored when its result
 * arrives.
 */
#include "config/platform_config.h"
#include "core/store/player_prefs.h"
#include "framework/game/game_manager.h"
#include "framework/sound/sound_manager.h"

namespace {
constexpr const char *afterInterstitialKey = "PageAdsDuration", *afterVideoKey = "PageAdsDuration_RV";

/// There the game goes on sounding under a video, unless it mutes itself.
bool videosShareSound() { return PlatformConfig::Instance().Device == DeviceType::iOS; }
}

int GameManager::PageAdsDuration() { return ZubPlayerPrefs::deviceSettings().getInt(afterInterstitialKey, 120); }

int GameManager::PageAdsDuration_RV() { return ZubPlayerPrefs::deviceSettings().getInt(afterVideoKey, 30); }

void GameManager::setPageAdsDuration(int seconds) {
    ZubPlayerPrefs::deviceSettings().setInt(afterInterstitialKey, seconds);
}

void GameManager::listenToAds() {
    ZubEvents::pageAdsCloseEvent.add(this, [this] {
        // With the default of 120, an interstitial closed at game time 300 sets this to 420.
        PageAdsTime_Interstitial = float(world().clocks.game + PageAdsDuration());
        m_ShouldShowPageAd = false;
        PageAdsAllCount += 1;
    });
    // A failed ad must clear the flag too, for the loading screen stays up as long as it is set.
    ZubEvents::PageAdsFailPlayEvent.add(this, [this] { m_ShouldShowPageAd = false; });
    ZubEvents::rewardVideoResultEvent.add(this, [](const AdsItemData&, bool rewarded) {
        if (rewarded) PageAdsTime_Rv = float(world().clocks.game + PageAdsDuration_RV());
        // Outside the test for the reward, or a video without one would leave the game mute.
        if (videosShareSound()) restoreSoundOptions();
    });
    ZubEvents::RvShowedEvent.add(this, [] {
        if (videosShareSound()) ZubSoundManager::MuteSoundAll(true);
    });
}
