#pragma once
#include "engine/engine.h"
#include "engine/space/studio.h"
#include "framework/widgets/movers.h"

/// A box in a studio of its own, for a popup to show: it drops in, turns, and opens.
///     box = GiftBox::showIn(BoxImage, "_Popup/GameGiftBoxPrefab", &node());
///     co_await box->drop();
class GiftBox : public Component {
public:
    /// It goes with `owner`, which must keep its size: the root of a popup, not its panel.
    static Ref<GiftBox> showIn(Image* image, const std::string& path, Node* owner);

    Routine drop();  ///< it turns from then on
    Routine open();

private:
    Routine boxOpen();

    BIND(Studio, Film);
    BIND(ZubRotateByAxis, RotateAxis);
    BIND(Node, Lift, BoxAnim, Lid, openbox_02);
};
