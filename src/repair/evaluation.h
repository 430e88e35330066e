#pragma once
#include "core/cars/car_data.h"
#include "framework/popups/popup.h"
#include "framework/widgets/numbers.h"

/// What a repair has earned.
struct RepairResult {
    explicit RepairResult(const CarData& car);

    int value = 0;               ///< of the repaired car
    int profit = 0;              ///< over what was paid
    std::optional<int> percent;  ///< of what was paid, rounded down; none for a car that cost nothing
    std::string verdict;         ///< a text's key: praise only for what deserves it
};

/// The reward for a repair: the value rolls up, the stars light, the profit counts. It cannot be closed meanwhile.
class GameEvaluatePopup : public ZubPopupBase {
public:
    CarPtr SelfCar;  ///< set by the opener

    BIND(Text, NameText, YearText, DesText, PriceText, BenifitText, PercentText);
    BIND(Image, LevelIcon);
    BIND(Widget, Stamp);  ///< holds `PercentText`
    BIND(Node, Odometer, CoinShower, StarRow);
    BIND(Node, Hush);       ///< goes when all has been counted: until then, the level's note would lie over it
    BIND_LIST(Text, Dots);  ///< left of the last three wheels, and of the last six
    BIND_LIST(Node, Btns);
    SETTING(std::vector<std::string>, StarColors);  ///< unlit, lit
    SETTING(Colour, UnusedDigitTint);
    SETTING(std::string, LossColour, "minus");
    SETTING(std::string, LossLook, "burst.red");

    void ProcessStart() override;
    void ProcessShowFinished() override;
    void ClickChildBtn(std::string pName) override;
    void ClosePopup() override;

private:
    void describeCar();
    Routine MoveUI();
    Routine rollOdometer(int from, int to);
    Routine lightStars();
    Routine countProfit(int profit);
    Routine stampResult(RepairResult result);
    Routine popButtons();
    Routine moveTutorialOn();

    RefList<ComNumberScroll> tScrolls;  ///< from the left
    RefList<Icon> StarImages;
    bool tappedEarly = false;  ///< while the key was still popping in
};

/// One score of a car: a bar for what it has by itself in its condition, and a longer one with its parts.
class GameEvaluateListItem : public Component {
public:
    BIND(Text, NameTxt, ScoreTxt);
    BIND(Widget, FillAmountScore, FillAmountaddition);
    SETTING(float, PercentFactor, 100);
    SETTING(float, MaxFactor, 250);  ///< the score that fills a bar
    std::string ScoreType;           ///< a key of `ZubKeys::CarScoreKeys`
    int ScoreValue = 0, AddValue = 0;
    CarPtr SelfCar;

    static Ref<GameEvaluateListItem> Create(const std::string& pType, int pBaseScore, int pAddScore, CarPtr carData,
                                            Node* tParent);
    void InitUI(const std::string& pType, int pScoreValue, int pAddValue);
    void UpdateUI(float pAnimTime);  ///< from the values last shown to those stored

private:
    void showScores(vec2 scores);

    float PreScore = 0, PreAdd = 0;
};
