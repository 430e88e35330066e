/*
 * Puts a car on display by building a named node with a car handler beneath it, under the scene
 * itself when no parent is given.
 */
#include "car/used_car_item.h"

COMPONENT(GameUsedCarItem);

Ref<GameUsedCarItem> GameUsedCarItem::Create(Node* tParent, CarPtr carData, bool pSmallTex, int pTexSize,
                                             CarForm form) {
    Node& parent = tParent ? *tParent : world().scene();
    auto item =
        parent.addChild("Car_" + carData->Type + "_" + std::to_string(carData->BuyCarNum))->add<GameUsedCarItem>();
    item->m_SelfCarData = carData;
    item->CarHandler = GameCarHandler::Create(&item->node(), form);
    // The last use of `carData`: the item's copy and the node's name are taken above, so the move
    // has to stay behind them.
    item->CarHandler->InitCar(std::move(carData), pSmallTex, pTexSize);
    return item;
}
