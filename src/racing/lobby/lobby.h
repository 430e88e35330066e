#pragma once
#include "car/car_cell.h"
#include "framework/popups/popup.h"
#include "framework/widgets/numbers.h"
#include "racing/lobby/level_node.h"

/// A car of the lobby's list, or an empty place.
class GameDriveCarSelectItem : public CarCell {
public:
    BIND(Widget, BGImage);
    BIND(Node, RootCanvasGroup, Arrow);
    BIND(Text, IndexText);
    SETTING(std::vector<std::string>, BgSprites);  ///< looks: normal, selected, empty

    CarPtr SelfCar;
    Event<GameDriveCarSelectItem*> OnClickCallback;

    void Init(int pIndex, CarPtr pCar);
    void SetGray(bool pGray) { BGImage->grey = pGray; }  ///< a grey cell ignores taps
    bool canRace() const { return SelfCar && !BGImage->grey; }
    void showSelected(bool selected);
    void OnClick();
    ACTIONS(OnClick);
};

/// The race lobby: the map of levels or the race for fun, the cars that may run, and the start.
class GameDriveCarSelectPopup : public ZubPopupBase {
public:
    /// Of `BtnGroup`.
    enum Group { freeStart, freeNoCar, levelStart, levelNoCar, levelRewards };

    BIND(Scroll, LevelScroll);
    BIND(Widget, ScrollerTransform, LevelContentTransform, SelectCarCanvas);
    BIND(Node, Lines, LevelNodes, BannerGo, NoCarGo, RewardRoot);
    BIND(Toggle, MessageToggle, CompetitionToggle);  ///< the race for fun; the map
    BIND(Choice, RaceKinds);                         ///< between these two
    BIND(Strip, ItemParent);
    BIND_LIST(Node, BtnGroup);
    BIND(Text, CarNameText, CarLevelText, NoCarText, WinningPlaces, DateText);
    BIND(Widget, AccelerationAmount, MaxSpeedAmount, ControlAmount);
    BIND(TextAnim, AccelerationNumText, MaxSpeedNumText, ControlNumText, PropertyNumText);
    SETTING(int, ContentChildHeight, 285);

    RefList<GameDriveCarLevelItem> AllLevelListItems;
    RefList<GameDriveCarSelectItem> AllListItems;

    void RefreshLevelItemList();
    /// Without a class, not even the empty one, the list is that of the race for fun. It begins with the best car,
    /// which is chosen unless `racer` may run.
    void RefreshSelectItemList(bool playAnim, std::optional<std::string> pCarLevel, const CarPtr& racer = nullptr);
    void StartClick(int pDriveOilConsume);
    void onStartKey(std::string price) { StartClick(std::stoi(price)); }
    void NoCarClick();
    void OnCloseClick();
    ACTIONS(onStartKey, NoCarClick, OnCloseClick);

    void ProcessStart() override;
    void ProcessShowFinished() override;

private:
    void buildMap();
    float mapScale() const;
    float contentY() const;
    void placeMap(float y, float lowerOffset);
    void scrollToReachedLevel();
    void glideMap(float y, float lowerOffset, float seconds);
    void OnLevelClickBack(GameDriveCarLevelItem* pLevelItem);
    void CancelClick();
    void OnChangeMessageToggle(bool pValue);

    void renewCars();
    void showPrizes(const RaceLevel& level);
    Routine listCars(std::vector<CarPtr> cars, std::string carClass, CarPtr racer);
    void OnSelectClickBack(GameDriveCarSelectItem* pSelectItem);
    std::string raceKind() const;
    void reportWithLevel(const std::string& event) const;

    Ref<GameDriveCarLevelItem> m_LevelItem;
    Ref<GameDriveCarSelectItem> m_SelectCarItem;
    Routine listing;
    float ContentHeight = 0;
    float mapOffset = 0;  ///< the room below the map's window, in the map's units
};
