#pragma once
#include "engine/core/event.h"
#include <deque>
#include <functional>
#include <map>

struct Vibration {
    float seconds = 0;
    float intensity = 1, sharpness = 0.5f;  ///< 0 to 1
};

enum class Permission { granted, denied, deniedForGood };

/// What a phone offers to a game. A desktop has no vibrator of its own and asks for no permissions, so those are kept
/// here, where tests read and set them. The application fills in the facts of the real machine.
class DeviceServices {
public:
    std::string language = "en";  ///< the system's, as in "de" or "zh"
    std::string region;           ///< "US", "TW"; may be empty
    std::string version = "1.0.0";
    std::string uniqueId = "local-device";  ///< stays the same on one machine
    std::string saveFolder;                 ///< empty while the saved files are only in memory
    std::string cloudFolder;                ///< as the command line names it, if it does
    bool inRealTime = false;                ///< frames take their time, as in the window
    bool quitWanted = false;

    bool inFocus = true;  ///< false while the player is at another window, with the game still in sight
    Event<> focusLost;

    void setLocale(const std::string& locale);  ///< language and region from "de", "zh-TW" or "pt_BR.UTF-8"
    void quit() { quitWanted = true; }          ///< after this frame; `world().appQuit` is raised first
    void closeWindow();                         ///< the player does: quits, unless the game has a question first
    std::function<bool()> asksBeforeClosing;    ///< true: it asks, and quits itself if the player still wants to

    void openUrl(const std::string& url);  ///< only pages of the web and mail addresses
    std::function<void(const std::string&)> browser;
    std::deque<std::string> openedUrls;  ///< the latest, oldest first

    void vibrate(Vibration vibration);  ///< replaces a running one
    void stopVibration();
    bool vibrating() const;
    std::function<void(Vibration)> motors;  ///< one of no length stops them
    std::deque<Vibration> vibrations;       ///< the latest, oldest first

    bool hasPermission(const std::string& name) const;
    /// The answer comes in the next frame, unless the owner has died.
    void requestPermission(const std::string& name, Living* owner, std::function<void(Permission)> done);
    std::map<std::string, Permission> permissions;   ///< what is not listed is granted
    Permission playerAnswers = Permission::granted;  ///< when asked for one that was merely denied

private:
    double vibrationEnd = 0;  ///< on the real-time clock
};
DeviceServices& deviceServices();
