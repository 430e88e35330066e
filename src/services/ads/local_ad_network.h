#pragma once
#include "services/ads/ad_mediation.h"
#include <set>

/// The ad network of this machine: its one ad is a card of the game's own, marked as a test. It earns nothing.
class LocalAdNetwork : public AdMediation {
public:
    SETTING(float, delay, 0.5f);  ///< seconds that starting and loading take
    SETTING(bool, noFill);        ///< every load fails
    SETTING(bool, failsToShow);   ///< every showing fails

    std::string platformName() const override { return "Local"; }
    void initialise(const std::string& sdkKey) override;
    void load(Format format, const std::string& adUnit) override;
    bool isReady(Format format, const std::string&) const override { return loaded.contains(format); }
    void show(Format format, const std::string& adUnit) override { play(format, adUnit); }

private:
    Routine play(Format format, std::string adUnit);

    std::set<Format> loaded;
};
