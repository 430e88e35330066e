/*
 * Puts a car's facts into whichever parts the template has.
 */
#include "garage/rent/car_facts.h"
#include "car/car_card.h"
#include "car/car_cell.h"
#include "car/pictures/car_icon.h"
#include "core/cars/wear.h"

COMPONENT(RentCarFacts);

void RentCarFacts::showCar(CarPtr car) {
    // The car is stored even when it is null, but then the parts keep what they showed. The same
    // car again changes nothing.
    if (std::exchange(SelfCar, car) == car || !car) return;
    CarAttrition wear = wearOf(*car);
    showCarIcon(ImageIcon, *car);
    TextName->text = shownName(*car);
    if (ImageLevel) ImageLevel->sprite = car->configuration().GetLevelSpritePath();
    if (TextYear) TextYear->text = ageText(wear.years);
    if (TextRoad) TextRoad->text = mileageText(wear.mileage);
    if (TextRentPrice) TextRentPrice->text = std::to_string(car->GetRentPrice());
}
