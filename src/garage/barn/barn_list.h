#pragma once
#include "framework/popups/popup.h"
#include "garage/barn/barn_cells.h"

/// What the barn's two lists share: the guests, a cell for each place, and the count of the places in use.
/// A `Lesson` beside it is started once the list stands.
class BarnList : public ZubPopupBase, public Barn {
public:
    static inline Event<> CloseAc;  ///< closes the open one

    BIND(Node, ItemParent);
    BIND(Text, CarBarnTxt);
    RefList<BarnPlaceCell> BarnItemList;  ///< in the order of the places

    void UpdateUI();
    void ProcessStart() override;
    void ProcessShowFinished() override;
    void ClosePopup() override;

protected:
    virtual void fill() = 0;  ///< with all its cells; again when the player gets a car, as in a shop opened above
    void addGuests(const std::string& cell, bool withKings);
    void addPlaces(const std::string& cell);

private:
    void showNewPlace();
    Routine showNewCars();

    bool newCarsWait = false;
};

// The ways out of the barn. Each closes its list.
void lookAtBarnCar(CarPtr car);  ///< in the workshop; a king car in the viewer
void refitBarnCar(CarPtr car);
