#pragma once
#include "core/game_data.h"
#include "framework/ads/video_button.h"
#include "framework/popups/popup.h"

/// A question about a rented car. It tells its result once, as it begins to close.
class RentDialog : public ZubPopupBase {
public:
    enum Result { undecided, accepted, declined };
    Event<int> SelectResultAc;
    CarPtr SelfCar = GameData::CurCar;

    void ClosePopup() override;

protected:
    void closeWith(Result result);
    static bool tryToTake(const std::string& currency, int amount, Node* key);  ///< who is short gets a tip

private:
    Result SelectResult = undecided;
};

/// What has happened on the road. The first key declines a reward or pays a penalty; the video wins the one or spares
/// the other.
class GameCarRentEventPopup : public RentDialog {
public:
    BIND(Text, TextEvent, TextReward, BtnNo, BtnYes);
    BIND(ZubAdsBtnRv, RvBtn);
    BIND(Image, ImageCar, ImageReward);
    BIND(Icon, ImageAddOrSub);
    BIND(Widget, ImageBg);
    SETTING(std::vector<std::string>, ColorReward);  ///< reward, penalty
    SETTING(std::vector<std::string>, SpriteBg);     ///< looks for the same

    void ProcessStart() override;
    void ClickChildBtn(std::string pName) override;

private:
    void showStake();
    void grant();

    const RentEventData* SelfEvent = nullptr;
};
