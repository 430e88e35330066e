#pragma once
#include "core/cars/car_data.h"
#include "framework/popups/popup.h"

/// One operation on the strip: still to come, in hand, or done.
class GameRepairListItem : public Component {
public:
    OpePtr SelfData;
    bool Finished = false;
    BIND(Node, ScaleRoot, CurrentUi, NamePlate, FinishedUi);
    BIND(Widget, LinkUi);  ///< leads to the next row
    BIND(Text, NameText);
    BIND(Image, IconImage);
    SETTING(std::vector<std::string>, LinkLooks);  ///< below an open row, below a finished one
    SETTING(std::vector<Colour>, ChangeColors);    ///< of the icon: plain, in hand
    SETTING(float, ScaleFactor, 1.3f);

    void Init(OpePtr pData);
    void SetAsFocus();
    void ProcessFinished();

private:
    void showFinished(bool finished);
};

/// The strip at the left edge that shows how far the repair has come.
class GameRepairListPanel : public Component {
public:
    BIND(Node, RepairListRoot);

    void InitRepairList(const CarData& pCar);
    void ShowOrHideUi(bool pShow);
    Ref<GameRepairListItem> rowOf(const OpePtr& operation) const;
    void finishAll();

private:
    RefList<GameRepairListItem> rows;
};

/// The job sheet: pops up with all of the car's operations, flies away and closes by itself.
class GameStartRepairPopup : public ZubPopupBase {
public:
    CarPtr SelfCar;
    BIND(Widget, RepairListParent);
    BIND(Node, Rows);

    void ProcessStart() override;
    void ProcessShowFinished() override;

private:
    Routine ProcessShowEffect();
};
