#pragma once
#include "framework/popups/popup.h"
#include "framework/widgets/operation_control.h"

class ComCarCreateRT;

/// A chat's picture across the whole screen. A drag turns the car in a photo, a tap closes it.
class ComDialogTexturePopup : public ZubPopupBase {
public:
    BIND(Image, RawImage, BlurImage);
    BIND(GameOperationControl, OpeCtrl);
    BIND(Node, TurnHint);
    Ref<ComCarCreateRT> CarRt;  ///< the bubble's own, so its photo turns along; null for a plain picture

    void ProcessStart() override;

private:
    void OnUiPressEvent(bool pPress, const Pointer& pointer);
    void OnUiDragEvent(int pState, const Pointer& pointer);
};
