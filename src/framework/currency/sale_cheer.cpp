#include "framework/currency/sale_cheer.h"
#include "core/events.h"
#include "core/zub_keys.h"
#include "framework/popups/dialog_manager.h"
#include "framework/sound/sound_manager.h"

namespace {
constexpr float stampTime = 0.12f, countTime = 0.7f, shownTime = 1.5f, fadeTime = 0.25f;
constexpr float stampSize = 2.6f;  // before it comes down
constexpr float rise = 150;        // of the receipt over the finger
constexpr vec2 margin{236, 300};   // of its middle from the screen's sides, and from the bars
constexpr int belowPopups = 9;     // its order, once another popup opens

class SaleCheer : public Component {
public:
    BIND(Widget, Receipt);
    BIND(Node, Stamp);
    BIND(Text, Sum, Count);
    static inline Ref<SaleCheer> latest;

    void onCreate() override {
        ZubEvents::popupShowedEvent.add(this,
                                        [this](auto&) { Receipt->order = node().find<Widget>()->order = belowPopups; });
    }

    Routine play(float sum, vec2 place) {
        Node* receipt = &Receipt->node();
        float before = takeOver();
        total = before + sum;
        ui::setPlace(&node(), place);
        vec2 room = ui::screen().size / 2.f - margin;
        receipt->position = vec3(glm::clamp(place + vec2(0, rise), -room, room) - place, 0);

        playSound("_Sounds/sale");
        receipt->scale = vec3(0.4f);
        scaleTo(receipt, 1, 2 * stampTime, Ease::backOut);
        Stamp->scale = vec3(stampSize);
        scaleTo(Stamp, 1, stampTime, Ease::quadIn);
        tween(this, before, total, countTime, Ease::quadOut, [this](float counted) {
            Sum->text = "+" + ZubKeys::GetStringStr(std::round(counted));
        }).then([this] { scaleTo(&Sum->node(), 1.15f, stampTime).times(2, true); });

        co_await tweenDelay(this, shownTime);
        co_await fadeTo(Receipt, 0, fadeTime);
        node().destroy();
    }

private:
    /// Of cars that are sold in a row, the latest receipt goes on with what the one before it says: they would cover
    /// each other, and a quick hand would see no sum to its end.
    float takeOver() {
        Ref<SaleCheer> last = std::exchange(latest, this);
        if (!last) return 0;
        cars += last->cars;
        Count->text = formatText("×{0}", cars);
        Count->node().show();
        last->Receipt->node().hide();
        return last->total;
    }

    float total = 0;
    int cars = 1;
};
COMPONENT(SaleCheer);
}

void cheerSale(float sum, vec2 place) {
    create<SaleCheer>("_Hud/SaleCheer", ZubDialogManager::uiParent())->play(sum, place);
}

bool isCheering() { return bool(SaleCheer::latest); }
