#pragma once
#include "engine/engine.h"

/// A social network's kit: a component on the object of `GameSocialSdkInitControl`.
class SocialSdk {
public:
    virtual ~SocialSdk() = default;
    virtual bool isInitialised() const = 0;
    virtual void initialise(std::function<void()> done) = 0;  ///< `done` is called whether or not it has worked
    virtual void activateApp() = 0;
    virtual void setAdvertiserTracking(bool enabled) = 0;
};

/// Starts the kit and reports the game as activated.
class GameSocialSdkInitControl : public Component {
public:
    static inline Ref<GameSocialSdkInitControl> Instance;

    void onCreate() override { Instance = this; }
    void onFirstFrame() override;

private:
    void activate();
};
