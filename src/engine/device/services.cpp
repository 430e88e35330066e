/*
 * Keeps the device's state in plain fields and hands the real work to hooks, `browser` and
 * `motors`, where these are set. Links and vibrations are noted first, so they can be read back
 * without any hook. Vibration is timed by the world's real clock, and answers about permissions
 * travel through its mailbox.
 */
#include "engine/device/services.h"
#include "engine/core/log.h"
#include "engine/core/world.h"

template<class Item> static void remember(std::deque<Item>& latest, const Item& item) {
    constexpr size_t mostRemembered = 200;
    if (latest.size() == mostRemembered) latest.pop_front();
    latest.push_back(item);
}

// "pt_BR.UTF-8" is cut at the dot to "pt_BR", then parted at index 2 into "pt" and "BR". "de" has
// no mark, so all of it is the language.
void DeviceServices::setLocale(const std::string& locale) {
    std::string name = locale.substr(0, locale.find_first_of(".@"));
    size_t mark = name.find_first_of("_-");
    language = name.substr(0, mark);
    region = mark == name.npos ? "" : name.substr(mark + 1);
}

void DeviceServices::closeWindow() {
    if (!asksBeforeClosing || !asksBeforeClosing()) quit();
}

void DeviceServices::openUrl(const std::string& url) {
    if (!url.starts_with("https://") && !url.starts_with("http://") && !url.starts_with("mailto:"))
        return logs::warning("\"" + url + "\" is no page of the web; it is not opened");
    remember(openedUrls, url);
    if (browser) browser(url);
}

void DeviceServices::vibrate(Vibration vibration) {
    remember(vibrations, vibration);
    vibrationEnd = world().clocks.real + vibration.seconds;
    if (motors) motors(vibration);
}

void DeviceServices::stopVibration() {
    vibrationEnd = 0;
    if (motors) motors({});
}

bool DeviceServices::vibrating() const { return world().clocks.real < vibrationEnd; }

bool DeviceServices::hasPermission(const std::string& name) const {
    auto found = permissions.find(name);
    return found == permissions.end() || found->second == Permission::granted;
}

void DeviceServices::requestPermission(const std::string& name, Living* owner, std::function<void(Permission)> done) {
    // A reference into the map: a name not yet listed is entered as granted, and a changed answer
    // is there for `hasPermission` before `done` runs. `deniedForGood` stays, whatever
    // `playerAnswers` says.
    Permission& state = permissions.try_emplace(name, Permission::granted).first->second;
    if (state == Permission::denied) state = playerAnswers;
    world().mailbox.post([owner = Ref<Living>(owner), done = std::move(done), answer = state] {
        if (owner) done(answer);
    });
}

DeviceServices& deviceServices() {
    static ClassWide<DeviceServices> only;
    return *only;
}
