#pragma once
#include "car/car_handler.h"

/// A car that stands somewhere to be looked at: in the market, the yard, the barn, a preview.
class GameUsedCarItem : public Component {
public:
    /// Its node is named "Car_TYPE_NUMBER"; the car itself is that node's first child, with its nose along +x.
    static Ref<GameUsedCarItem> Create(Node* tParent, CarPtr carData, bool pSmallTex, int pTexSize,
                                       CarForm form = CarForm::fine);

    CarPtr m_SelfCarData;
    Ref<GameCarHandler> CarHandler;
};
