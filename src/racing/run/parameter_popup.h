#pragma once
#include "framework/popups/popup.h"
#include "racing/run/car_parameters.h"

/// Edits the numbers of a running car. The race stands still meanwhile.
class DebugCarParamentPopup : public ZubPopupBase {
public:
    BIND(Node, FieldRoot);  ///< gets a field "Text_NAME" for each number

    std::string CarId;
    CarController* CarCtrlV3 = nullptr;  ///< of the scene, with which the popup goes
    ComCarParaments CarParas;

    void ProcessStart() override;
    void ProcessShowFinished() override;
    void ClosePopup() override;
    void ClickChildBtn(std::string pName) override;
    void onDestroy() override;

private:
    TextField& fieldOf(const std::string& name) const;
    void showValues();
    void apply();
    void save();

    CarController bench;  ///< what it edits when it is opened without a car
};
