#pragma once
#include "framework/start/service.h"

/// An adapter to a store's or console's own services: a component on or below the service object.
class ZubPlatformSdkBase {
public:
    virtual ~ZubPlatformSdkBase() = default;
    virtual void Init() = 0;
    virtual void RequestPermissionIfNecessary() = 0;
    virtual void Exit() = 0;
    virtual void Login() = 0;
    virtual void JumpGameCenter() = 0;
};

/// Hands each platform call to all adapters. The game ships with none.
class ZubPlatformSdkManager : public ZubBasicService {
public:
    static inline Ref<ZubPlatformSdkManager> Instance;
    RefList<ZubPlatformSdkBase> AllSdkBase;

    void InitService() override;
    void Init() { callAll(&ZubPlatformSdkBase::Init); }
    void Login() { callAll(&ZubPlatformSdkBase::Login); }
    void RequestPermissionIfNecessary() { callAll(&ZubPlatformSdkBase::RequestPermissionIfNecessary); }
    void JumpGameCenter() { callAll(&ZubPlatformSdkBase::JumpGameCenter); }
    void Exit();  ///< the back key leaves the game on Android only

private:
    void callAll(void (ZubPlatformSdkBase::*operation)());
};
