// The cheat panel's page for ads and the cloud, and the keys that ask for an ad.
#include "core/game_data.h"
#include "core/store/cloud_save.h"
#include "framework/ads/ads_manager.h"
#include "framework/buttons/button.h"
#include "framework/game/game_manager.h"
#include "services/cloud/social_manager.h"

namespace {
// Fills its texts and fields once, on creation, and acts on them by the name of the clicked
// button.
class ServiceCheats : public Component {
public:
    BIND(Text, LastUploadTime);
    BIND(TextField, AbtestText, PageAdsDurationText, RvDurationText);

    void onCreate() override {
        auto now = float(world().clocks.game);
        // The two ad times are points on the game clock. With 95 stored and 80 on the clock it
        // shows 15, and a time gone by shows as negative. Nothing counts down while the page is
        // open.
        LastUploadTime->text =
            formatText("最后上传时间:[{0}]\n插屏冷却：{1} 插屏冷却_视频:{2}", SocialManager::LastUploadTime(),
                       GameManager::PageAdsTime_Interstitial - now, GameManager::PageAdsTime_Rv - now);
        AbtestText->value = GameData::AbtestValue.get();
        PageAdsDurationText->value = std::to_string(GameManager::PageAdsDuration());
        RvDurationText->value = std::to_string(GameManager::PageAdsDuration_RV());
    }

    void ClickChildBtn(std::string pName) {
        // Text that is no number counts as a duration of 0. For `RmTexture` the name is typed
        // without its ending, which is added here.
        if (pName == "AbtestChange") changeGroup(AbtestText->value);
        else if (pName == "PageAdDuration")
            GameManager::setPageAdsDuration(parseInt(PageAdsDurationText->value).value_or(0));
        else if (pName == "RmTexture") removeIcon(RvDurationText->value + ".png");
    }
    ACTIONS(ClickChildBtn);

private:
    static void changeGroup(const std::string& letter) {
        // The length is tested as well because strings compare letter by letter: "bc" also lies
        // between "a" and "d". Other input is dropped without a word.
        if (letter.size() == 1 && letter >= "a" && letter <= "d") GameData::SetAbtestRes(true, letter);
    }
    // The name is checked before the removal, so a slip of the keyboard cannot delete some other
    // saved file. The event follows once the file has been dealt with.
    static void removeIcon(const std::string& name) {
        if (!CloudSave::isIconName(name))
            return logs::error(name + " is no icon's name, such as ico_1001000_10001.png");
        savedFiles().remove(name);
        ZubEvents::DeleteDataAc(name);
    }
};
COMPONENT(ServiceCheats);

// The pointer is not tested, so the ads manager must exist before one of these keys is clicked.
ZubAdsManager& ads() { return *ZubAdsManager::Instance; }

// Does nothing on a click while no ad is ready.
class ZubAdsBtnPageAds : public ZubCommButtonView {
public:
    void OnBtnClickEvent() override {
        if (ads().IsPageAdsReady()) ads().ShowPageAds();
    }
};
COMPONENT(ZubAdsBtnPageAds);

class ZubAdsBtnFullScreen : public ZubCommButtonView {
public:
    SETTING(std::string, FullScreenAdsKey, "DebugFullScreen");

    void OnBtnClickEvent() override { ads().ShowFullScreenAds({FullScreenAdsKey, 1}); }
};
COMPONENT(ZubAdsBtnFullScreen);

class ZubAdsBtnBanner : public ZubCommButtonView {
public:
    // One class serves two keys: true makes a key that shows the banner, false one that hides it.
    SETTING(bool, ShowOrHide, true);

    void OnBtnClickEvent() override { ShowOrHide ? ads().ShowBanner() : ads().HideBanner(); }
};
COMPONENT(ZubAdsBtnBanner);

class ZubAdsBtnFeed : public ZubCommButtonView {
public:
    SETTING(bool, ShowOrHide, true);

    void OnBtnClickEvent() override { ShowOrHide ? ads().ShowFeedAds() : ads().HideFeedAds(); }
};
COMPONENT(ZubAdsBtnFeed);
}
