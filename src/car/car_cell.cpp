/*
 * Puts an owned car into a list cell and paces the making of such cells. showCar fills the parts
 * that the template has, with the king's name ahead of the model's.
 */
#include "car/car_cell.h"
#include "car/pictures/car_icon.h"
#include "config/localization.h"

std::string shownName(const CarData& car) {
    const CarKingGld* king = CarKingGld::find(car.Type, car.TrumpIndex);
    return king ? king->GetName() : GameLocalization::Get(car.configuration().NameKey());
}

// True after 3, 6 or 9 cells, but not at 0, so the first ones come without a wait.
bool nextCellWaits(size_t cells) {
    constexpr size_t aFrame = 3;
    return cells > 0 && cells % aFrame == 0;
}

void CarCell::showCar(CarPtr car) {
    SelfCarType = car;
    showCarIcon(IconImage, *car);
    if (LevelIcon) LevelIcon->sprite = car->configuration().GetLevelSpritePath();
    if (NameText) NameText->text = shownName(*car);
    if (CarKingIcon) CarKingIcon->show(car->isKingCar());
    if (NewTips) NewTips->show(car->IsAlerts);
    if (auto stars = node().findBelow<Stars>()) {
        stars->lit = car->Stars();
        // A king car keeps its stars where the template has no icon to replace them.
        stars->node().show(!CarKingIcon || !car->isKingCar());
    }
}
