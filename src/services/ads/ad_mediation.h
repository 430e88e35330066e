#pragma once
#include "engine/engine.h"

/// An ad network as `MediationAdControl` sees it. A real one derives from this, as `LocalAdNetwork` does.
class AdMediation : public Component {
public:
    enum class Format { rewarded, interstitial };
    struct Error {
        std::string code, message;
    };
    struct Impression {
        std::string network, adUnit, format;
        double revenue = 0;  ///< US$
    };
    /// What becomes of the ads of one format. All are raised on the main thread, and none within the call that asks.
    struct Callbacks {
        Event<> loaded, displayed, clicked, hidden;
        Event<const Error&> loadFailed, displayFailed;
        Event<const Impression&> rewardReceived, revenuePaid;
    };

    static inline Ref<AdMediation> Instance;
    /// The player's consents, as the network has been told them in this launch.
    static inline ClassWide<std::optional<bool>> ageRestrictedUser, doNotSell;
    Callbacks rewarded, interstitial;
    Event<> initialised;

    virtual std::string platformName() const = 0;
    virtual void initialise(const std::string& sdkKey) = 0;
    virtual void load(Format format, const std::string& adUnit) = 0;
    virtual bool isReady(Format format, const std::string& adUnit) const = 0;
    virtual void show(Format format, const std::string& adUnit) = 0;

    Callbacks& callbacksOf(Format format) { return format == Format::rewarded ? rewarded : interstitial; }
    static void showMediationDebugger();  ///< for developers: both slots and the consents
    void onCreate() override;
};
