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
    /// With all its cells, which come a few a frame; again when the player gets a car, as in a shop opened above.
    virtual void fill() = 0;
    /// A cell for each guest, then one for each place. Both name their templates.
    Routine listCells(std::string guest, bool withKings, std::string place);
    Routine listing;
    /// Once all its cells have come, a list stands where the player looks first.
    Routine openAtWanted(Ref<Node> cells, Routine coming);

private:
    RefList<BarnCarCell> wantedCells(const Node& cells) const;
    void showNewPlace();
    Routine showNewCars();
    Routine teach();

    bool newCarsWait = false;
};

// The ways out of the barn. Each closes its list.
void lookAtBarnCar(CarPtr car);  ///< in the workshop; a king car in the viewer
void refitBarnCar(CarPtr car);
