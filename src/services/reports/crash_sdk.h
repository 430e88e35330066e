#pragma once
#include "core/analytics.h"
#include "engine/engine.h"

/// A crash reporter's kit: a component on the object of `GameCrashSdkInitControl`.
class CrashSdk {
public:
    static constexpr const char* available = "Available";

    virtual ~CrashSdk() = default;
    virtual void checkDependencies(std::function<void(std::string status)> done) = 0;  ///< `done` on any thread
    virtual void reportUncaughtAsFatal() = 0;
    virtual void logEvent(const std::string& name, const EventValues& values) = 0;
};

/// Starts the kit, and tells it of every ad that has earned something. `Analytics::crashSdkInited` says when it is up.
class GameCrashSdkInitControl : public Component {
public:
    static inline Ref<GameCrashSdkInitControl> Instance;

    void reportError(const std::string& message);  ///< one that the game lives through

    void onCreate() override { Instance = this; }
    void onFirstFrame() override;

private:
    CrashSdk& sdk() const { return *node().find<CrashSdk>(); }
    void onChecked(const std::string& status);
};
