#pragma once
#include "framework/ads/video_button.h"
#include "garage/rent/car_facts.h"
#include "garage/rent/map_marker.h"

/// One slot in the rental's list: locked, free, or with its car and what that waits for.
class GameCarRentOutItem : public RentCarFacts {
public:
    BIND(Node, NormalUi, EmptyUi, LockUi, BtnEmpty, BtnChange, BtnRecall, BtnReward, BtnEvent, BtnUnlock);
    BIND(Widget, ImageBg, ImageState);
    BIND(Text, TextState, TextPopularityLock, TextRvUnlockTime);
    BIND(ZubAdsBtnRv, RvBtn);
    SETTING(std::vector<std::string>, SpriteBg);    ///< looks: open, locked
    SETTING(std::vector<std::string>, StrState);    ///< text keys: at work, in care, event, free, locked
    SETTING(std::vector<std::string>, ColorState);  ///< looks for the same
    RentSlotData* SelfData = nullptr;
    Ref<GameCarRentMapItem> SelfItem;

    void Init(RentSlotData& slot, Ref<GameCarRentMapItem> marker);
    void ClickChildBtn(std::string name);
    ACTIONS(ClickChildBtn);

    void onFrame() override { UpdateTimers(); }

private:
    void UpdateUis();
    void UpdateRentBtnState();
    void UpdateTimers();
    void ClickItemStateBtn();
    void chooseCar();
    void OnSelectCarEvent(CarPtr car);
    void collectBonus();
    void answerEvent();
};
