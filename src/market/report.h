#pragma once
#include "core/cars/car_data.h"
#include "engine/engine.h"

/// Whether a repair's price comes off the car's, or only says what the work is worth.
enum class RepairPrices { takenOff, named };
/// Fills a list with its title and the car's repairs with their prices. Returns those rows.
RefList<Node> listRepairs(Node& list, const CarData& car, RepairPrices prices = RepairPrices::takenOff);
/// From nothing to its full size.
Tween popIn(Node* node, float delay = 0, Ease ease = Ease::backOut);

/// What an inspection has found: stars, age, repairs, the price that is left and the profit; or that it is a wreck.
class InspectionReport : public Component {
public:
    BIND_LIST(Node, ECDState);  ///< for a sound car, for a wreck
    BIND(Image, carIconImage);
    BIND(Text, CarNameTxt, carKmYearTxt, PriceTxt, FinalPriceTxt, BrokenCarDes);
    BIND(Node, ECDListItemParent, Knife, CutOffPlace, Warning, OtherCarBtn);
    BIND_LIST(Node, Knifes);
    BIND_LIST(Icon, StarImage);
    BIND_LIST(Node, PriceState);  ///< profit, loss
    BIND_LIST(Text, ProfitTxt);
    SETTING(std::vector<std::string>, StarColors);  ///< lit, unlit

    void InitECDUIState(const CarData& car);  ///< all of it at once
    /// A sound car, piece by piece: each repair cuts the price, then the stars light up. The report must be shown.
    Routine reveal(CarPtr car);
    Routine pulseWarning();

private:
    void lightStars(int count);
    Routine cutPrice(float cut, float rest, int cutsSoFar);
    Routine countStars(int count);

    RefList<Node> rows;
};
