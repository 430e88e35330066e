/*
 * Fits a chat's picture to the screen's width and tells turning the car from the tap that closes
 * it. CarRt must be set before ProcessStart, which reads it for the turn hint.
 */
#include "messages/chat/picture_viewer.h"
#include "car/pictures/car_photo.h"

COMPONENT(ComDialogTexturePopup);

void ComDialogTexturePopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    RawImage->w = BlurImage->w = ui::screen().size.x;
    TurnHint->show(bool(CarRt));
    OpeCtrl->OnPressEvent.add(this, &ComDialogTexturePopup::OnUiPressEvent);
    OpeCtrl->OnDragEvent.add(this, &ComDialogTexturePopup::OnUiDragEvent);
}

void ComDialogTexturePopup::OnUiPressEvent(bool pPress, const Pointer& pointer) {
    if (CarRt) CarRt->AutoRotate = !pPress;
    const bool turns = CarRt && pointer.farthest > 24 && pointer.seconds > 0.3f;  // by a few degrees; taps slip faster
    // With a photo, a slip of 30 in 0.2 seconds can still close as a tap; over 0.4 seconds it
    // counts as turning.
    if (pPress || turns || !pointer.isTap) return;
    if (CarRt && CarRt->IsStaticImage) CarRt->ResetEulr();
    ClosePopup();
}

void ComDialogTexturePopup::OnUiDragEvent(int, const Pointer& pointer) {
    if (!CarRt) return;
    CarRt->CamYaw->enabled = true;  // a still photo's orbit rests until somebody turns it
    CarRt->CamYaw->rotate(pointer.delta * 0.5f);
}
