#include "framework/currency/sale_cheer.h"
#include "core/zub_keys.h"
#include "framework/popups/dialog_manager.h"
#include "framework/sound/sound_manager.h"

namespace {
constexpr float stampTime = 0.12f, countTime = 0.7f, shownTime = 1.5f, fadeTime = 0.25f;
constexpr float stampSize = 2.6f;  // before it comes down
constexpr float rise = 150;        // of the receipt over the finger
constexpr vec2 margin{236, 300};   // of its middle from the screen's sides, and from the bars

class SaleCheer : public Component {
public:
    BIND(Widget, Receipt);
    BIND(Node, Stamp);
    BIND(Text, Sum);

    Routine play(float sum, vec2 place) {
        Node* receipt = &Receipt->node();
        ui::setPlace(&node(), place);
        vec2 room = ui::screen().size / 2.f - margin;
        receipt->position = vec3(glm::clamp(place + vec2(0, rise), -room, room) - place, 0);

        playSound("_Sounds/sale");
        receipt->scale = vec3(0.4f);
        scaleTo(receipt, 1, 2 * stampTime, Ease::backOut);
        Stamp->scale = vec3(stampSize);
        scaleTo(Stamp, 1, stampTime, Ease::quadIn);
        tween(this, 0, 1, countTime, Ease::quadOut, [this, sum](float share) {
            Sum->text = "+" + ZubKeys::GetStringStr(std::round(sum * share));
        }).then([this] { scaleTo(&Sum->node(), 1.15f, stampTime).times(2, true); });

        co_await tweenDelay(this, shownTime);
        co_await fadeTo(Receipt, 0, fadeTime);
        node().destroy();
    }
};
COMPONENT(SaleCheer);
}

void cheerSale(float sum, vec2 place) {
    create<SaleCheer>("_Hud/SaleCheer", ZubDialogManager::uiParent())->play(sum, place);
}
