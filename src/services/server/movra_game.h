#pragma once
#include "engine/core/life.h"
#include "engine/data/ordered_map.h"
#include <functional>

// The client of the maker's server. Every request is a POST of a JSON object of texts; only the login's reply is read.

/// The outcome of one request.
struct NetData {
    enum Status { answered = 0, otherStatus = 1001, failed = 1002 };
    Status status = failed;
    std::string text, errMsg;
};

class NetManager {
public:
    using Texts = OrderedMap<std::string, std::string>;
    std::string address;  ///< scheme and host
    Ref<Living> mMono;    ///< no answer comes after its end

    void sendPostJson(const std::string& path, const Texts& body, const Texts& headers,
                      std::function<void(const NetData&)> callBack = {}) const;
};

/// What a desktop tells of itself: nothing but an id that was drawn by chance.
struct DeviceInfo {
    static std::string getUid();
    static std::string getCountryCode() { return "US"; }
    static std::string getCurrencyCode() { return "USD"; }
    static std::string getOSVerison() { return "10"; }
    static std::string getUserAgent() { return "null"; }
};

class MovraGame {
public:
    using LoginAction = std::function<void(bool success, const std::string& result)>;
    bool isInit = false;

    void initSDK(Living* host, const std::string& address, const std::string& appid);
    void login(LoginAction action);  ///< the result is the user's id, or "[code=…,msg=…]"
    bool isLogin() const { return isServerLogin; }

    void gameActive(bool isActive);  ///< a pause reports the stretch of play before it
    void forgetStretch() { isRefresh = true; }
    void rewardEvent(double ecpm) { unifyEvent("ads", "ecpm", ecpm); }
    void purchaseEvent(double price) { unifyEvent("purchase", "amount", price); }

    static void logE(const std::string& tag, const std::string& content);

private:
    NetManager::Texts getHeader(bool isLogin) const;
    void unifyEvent(const std::string& eventType, const std::string& member, double revenue);

    NetManager net;
    std::string mAppId, mUid, mUserId, mToken;  // the token is never stored or logged
    bool isServerLogin = false;
    bool isRefresh = true;  ///< the next activation starts the clock
    int64_t inAppTime = 0;  ///< when it did, in seconds since 1970
};
