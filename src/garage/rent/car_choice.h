#pragma once
#include "framework/popups/popup.h"
#include "garage/rent/car_facts.h"

/// Chooses the car for a slot of the rental. One that needs repairs may be sent to the workshop instead.
class GameCarRentSelectPopup : public ZubPopupBase {
public:
    static inline Ref<GameCarRentSelectPopup> Instance;
    Event<CarPtr> SelectCarAc;
    CarPtr SelfCar;

    BIND(RentCarFacts, CarInfoRoot);
    BIND(Node, CarItemParent, OkBtn);

    void ProcessAwake() override;
    void ProcessStart() override;
    void ClickChildBtn(std::string pName) override;

private:
    void SelectCarItem(CarPtr car);
    bool CheckGoRepairPopup();  ///< true when it has asked
    void goToRepair(CarPtr car);

    bool m_Init = false;  ///< the first car is selected without a question
};
