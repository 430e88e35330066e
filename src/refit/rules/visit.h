#pragma once
#include "core/cars/repair.h"
#include <array>

/// One visit of the refit screen, without the screen: what is tried on, what that costs, and the purchase.
class RefitVisit : public Repair {
public:
    using Stance = std::array<int, 3>;  ///< body height, wheel width and wheel angle, in thousandths
    /// A choice: the part to show, and the one that it replaces. Either may be null.
    struct Swap {
        PartPtr on, off;
    };
    struct Receipt {
        float spentGold = 0, spentGem = 0;
        std::vector<PartType> putBack;     ///< the groups that must be shown as they are fitted
        std::vector<std::string> lacking;  ///< currencies
    };
    enum class Checkout {
        pay,
        lesson,   ///< the money must be there, but stays with the player
        discard,  ///< no part is bought; work on the suspension is done and is charged
    };
    using Charge = std::function<void(const std::string& currency, float price)>;

    CarPtr SelfCar;
    Stance stance{};  ///< where the sliders stand
    float PreviewCost_Gold = 0, PreviewCost_Gem = 0;
    std::vector<PartType> NewChangeTypes;  ///< since the visit began; on a customer's car, since it came

    void begin(CarPtr car);
    Swap GetOnOffData(const PartData& pData) const;
    /// Only a clean part is fitted at once, and a spare that displaces nothing paid. Neither costs anything.
    Swap tryOn(const PartPtr& part);
    bool isShown(const PartData& part) const;
    bool isSpare(const PartData& part) const;  ///< paid for on this car and taken off: it goes back for nothing
    bool isPaid(const PartData& part) const;   ///< it is this car's, fitted or not, or a copy lies on the shelf
    bool SuspensionChanged() const { return stance != fittedStance(); }
    bool canRestoreStance() const;             ///< the factory's has replaced one that was paid for
    std::vector<PartPtr> unpaidParts() const;  ///< the work on the suspension is the last of them
    void sumUp();                              ///< into the two costs

    Receipt checkOut(Checkout way, const Charge& charge);
    bool IsChange() const;  ///< true when the car has *only* its factory parts
    bool fulfilsOrder() const;
    void finish();  ///< marks the car as refitted, or as no longer so

private:
    Stance fittedStance() const { return {SelfCar->BodyHeight, SelfCar->WheelWide, SelfCar->WheelEulr}; }
    Stance factoryStance() const;
    bool isOfCar(const PartData& part) const;  ///< the factory's, fitted, or a spare
    void fitStance();
    void swapStance();
    void fit(PartType group, const PartPtr& part);  ///< null empties the group
    bool buy(const PartData& part, Checkout way, const Charge& charge, Receipt& receipt);
    void settle(PartType group, Checkout way, const Charge& charge, Receipt& receipt);
    void listChanges();

    PartMap RecordPartDic;  ///< what `NewChangeTypes` compares with
    Stance recordStance{};
};
