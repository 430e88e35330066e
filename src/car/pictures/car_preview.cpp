/*
 * Sets up the filming stand and switches its camera between two poses, bringing the orbit to a
 * whole turn each time.
 */
#include "car/pictures/car_preview.h"

COMPONENT(ShowCarItem);

namespace {

// Keeps the turns already made, so that the orbit need not unwind them: 350 becomes 360, and 530
// does too.
float wholeTurn(float angle) {
    float rest = std::fmod(angle, 360.f);
    return angle - rest + (rest > 180 ? 360 : 0);
}

}

Ref<ShowCarItem> ShowCarItem::Create(Node* tParent, CarPtr carData) {
    auto preview = create<ShowCarItem>("ShowCarItem", tParent);
    preview->SelfCarData = std::move(carData);
    preview->SetCarmreVector(false);
    return preview;
}

void ShowCarItem::SetCarmreVector(bool full) {
    CarmreTransform->position = full ? FullCarmrePos : InitCarmrePos;
    CarmreTransform->angles = full ? FullCarmreRota : InitCarmreRota;
    CamYaw->pitch = wholeTurn(CamYaw->pitch);
    CamYaw->yaw = wholeTurn(CamYaw->yaw);
}
