/*
 * Logs in to the game's server and then reports play time, ad income and purchases under the token
 * it received. `initSDK` has to supply host, address and app id before anything is sent, and
 * `login` refuses until `isInit` is true. Reports are sent only after a successful login has set
 * `isServerLogin`. `sendPostJson` carries every request and reduces the HTTP response to a
 * `NetData`.
 */
#include "services/server/movra_game.h"
#include "config/platform_config.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/data/text.h"
#include "engine/device/http.h"
#include "engine/device/services.h"
#include "services/server/login_reply.h"
#include <ctime>

namespace {
constexpr const char* sdkVersion = "1.0.2";

std::string logLine(const std::string& tag, const std::string& content) {
    return "--------->>>>>>MovraGameSDK " + tag + " >>>>>> " + content;
}

std::string failure(int code, const std::string& message) { return formatText("[code={0},msg={1}]", code, message); }

int64_t unixSeconds() {
    auto now = world().clocks.device().calendar();
    // `std::tm` counts months from 0 and years from 1900, so March 2024 becomes 2 and 124. The -1
    // below leaves it to `mktime` to find out whether daylight saving applies.
    std::tm local{now.second, now.minute, now.hour, now.day, now.month - 1, now.year - 1900};
    local.tm_isdst = -1;
    return std::mktime(&local);
}

/// "0.0123", "5E-05".
std::string revenueText(double revenue) {
    char text[32];
    std::snprintf(text, sizeof text, "%.15G", revenue);
    // Under a locale with a decimal comma, `snprintf` writes "0,0123". This format never groups
    // digits, so a comma can only be the decimal mark.
    return replaceText(text, ",", ".");
}

NetData outcomeOf(const HttpResponse& response) {
    if (response.outcome != HttpResponse::Outcome::answered) return {.errMsg = response.error};
    if (response.status == 200) return {NetData::answered, response.body};
    // A 204 or 302 gives `otherStatus`, a 404 or 500 gives `failed`. A request without an answer
    // has returned above with the default status, also `failed`.
    return {response.status < 400 ? NetData::otherStatus : NetData::failed, "",
            formatText("HTTP {0}", response.status)};
}
}

void NetManager::sendPostJson(const std::string& path, const Texts& body, const Texts& headers,
                              std::function<void(const NetData&)> callBack) const {
    if (!mMono) return MovraGame::logE("NetManager", "sendPostJson: the host is missing");
    HttpRequest request{.url = address + path,
                        .method = "POST",
                        .headers = {{"Content-Type", "application/json"}},
                        .body = toJson(body),
                        .longestAnswer = LoginReply::longest};
    for (auto& [name, value] : headers) request.headers.emplace_back(name, value);
    http().send(std::move(request), mMono, [callBack](const HttpResponse& response) {
        // The reports pass no callback, and calling an empty `std::function` would throw.
        if (callBack) callBack(outcomeOf(response));
    });
}

std::string DeviceInfo::getUid() { return deviceServices().uniqueId; }

void MovraGame::logE(const std::string& tag, const std::string& content) { logs::error(logLine(tag, content)); }

void MovraGame::initSDK(Living* host, const std::string& address, const std::string& appid) {
    // The paths begin with a slash, so one at the end of the address is dropped; "host/" and
    // "/api" would otherwise join to "host//api".
    net = {address.ends_with('/') ? address.substr(0, address.size() - 1) : address, host};
    mAppId = appid;
    logs::info(logLine("MovraCore", "initSDK appid: " + appid));
}

NetManager::Texts MovraGame::getHeader(bool isLogin) const {
    NetManager::Texts headers{{"X-MOVRA-APP-ID", mAppId}, {"X-MOVRA-VERSION", deviceServices().version}};
    if (!isLogin) headers["X-MOVRA-TOKEN"] = mToken;
    return headers;
}

void MovraGame::login(LoginAction action) {
    if (!isInit) {
        logE("MovraGameServerLogin", "login: sdk do not init");
        return action(false, failure(-1, "sdk do not init"));
    }
    // Kept in the object because the later reports send the same id.
    mUid = DeviceInfo::getUid();
    NetManager::Texts body{{"uid", mUid},
                           {"country_code", DeviceInfo::getCountryCode()},
                           {"platform", PlatformConfig::Instance().Device == DeviceType::Android ? "android" : "ios"},
                           {"ua", DeviceInfo::getUserAgent()},
                           {"app_version", deviceServices().version},
                           {"os_version", DeviceInfo::getOSVerison()},
                           {"sdk_version", sdkVersion}};
    // The callback uses `this`, so the object must last until the answer has come or the host has
    // ended.
    net.sendPostJson("/api/v1.index/token", body, getHeader(true), [this, action](const NetData& outcome) {
        // Failure has two layers. An HTTP 500 ends here as "[code=1002,msg=HTTP 500]"; a 200 whose
        // body is no JSON object fails below with code -2.
        if (outcome.status != NetData::answered) return action(false, failure(outcome.status, outcome.errMsg));
        LoginReply reply = LoginReply::read(outcome.text);
        if (reply.status != LoginReply::accepted) return action(false, failure(reply.status, reply.message));
        mToken = reply.token;
        mUserId = reply.userId;
        // Token and id are stored before `action` runs, so it may send reports straight away.
        isServerLogin = true;
        action(true, mUserId);
    });
}

void MovraGame::gameActive(bool isActive) {
    if (isActive) {
        // `isRefresh` makes repeated calls harmless. Once logged in, an activation at second 100
        // starts the clock, another at 130 changes nothing, a pause at 160 reports 60, and a
        // second pause finds the flag set and sends nothing.
        if (std::exchange(isRefresh, false)) inAppTime = unixSeconds();
    } else if (isServerLogin && !std::exchange(isRefresh, true)) {
        // The device's clock can be set back during play, which would give a negative length; that
        // is reported as 0.
        std::string length = std::to_string(std::max<int64_t>(unixSeconds() - inAppTime, 0));
        net.sendPostJson("/api/v1.index/online", {{"uid", mUid}, {"length", length}}, getHeader(false));
    }
}

void MovraGame::unifyEvent(const std::string& eventType, const std::string& member, double revenue) {
    if (!isServerLogin) return logE("MovraBI", eventType + "Event: user do not login");
    // The event type is the last part of the path: `rewardEvent(0.0123)` posts to
    // "/api/v1.user/ads" with "ecpm" as "0.0123".
    net.sendPostJson("/api/v1.user/" + eventType,
                     {{"uid", mUid}, {member, revenueText(revenue)}, {"currency", DeviceInfo::getCurrencyCode()}},
                     getHeader(false));
}
