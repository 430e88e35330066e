#pragma once
#include "car/used_car_item.h"
#include "engine/space/orbit.h"
#include "engine/space/studio.h"

/// A stand that films a car for a popup, which destroys it again.
///     preview = ShowCarItem::Create(nullptr, car);
///     GameUsedCarItem::Create(preview->tCarItemParent, car, false, 64);
///     TargetCarImage->sprite = preview->Film->sprite();
class ShowCarItem : public Component {
public:
    static Ref<ShowCarItem> Create(Node* tParent, CarPtr carData);

    /// The camera's usual pose, or the one for a screen held sideways. The orbit goes to its nearest whole turn.
    void SetCarmreVector(bool full);

    CarPtr SelfCarData;
    BIND(Studio, Film);
    BIND(Orbit, CamYaw);  ///< for the player's drags
    BIND(Node, tCarItemParent, CarmreTransform);
    BIND(Node, Panle);  ///< the pool of light below the car
    SETTING(vec3, InitCarmrePos, vec3(0, 2.4f, 7));
    SETTING(vec3, InitCarmreRota, vec3(8, 180, 0));
    SETTING(vec3, FullCarmrePos, vec3(0, 2.5f, 6));
    SETTING(vec3, FullCarmreRota, vec3(20, 180, 90));
};
