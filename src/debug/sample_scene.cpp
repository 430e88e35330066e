// The smallest scene that uses all of the engine: a place, a car, a popup, a routine and a tween. Try it with
// `./play --open _Debug/Sample`; `tests/scripts/engine/sample.play` plays it.
#include "car/car_handler.h"
#include "framework/popups/popup.h"

namespace {
class SamplePopup : public ZubPopupBase {
public:
    Event<> onStart;

    void ClickChildBtn(std::string /*pName*/) override {
        onStart();
        ClosePopup();
    }
};
COMPONENT(SamplePopup);

class SampleScene : public Component {
public:
    BIND(Node, Stand);
    BIND(Text, TurnsText);
    SETTING(std::string, carType);
    SETTING(float, turnTime, 1);  ///< seconds for a quarter of a turn

    void onCreate() override { showCar(); }
    void askToTurn() {
        auto popup = ZubDialogManager::CreatePopup<SamplePopup>("_Debug/SamplePopup");
        popup->onStart.add(this, [this, popup] { turnAfter(popup); });
    }
    ACTIONS(askToTurn);

private:
    Routine showCar() {
        auto record = std::make_shared<CarData>();
        record->Type = carType;
        record->Init(false);
        auto car = GameCarHandler::Create(Stand);
        car->InitCar(record, false, 64);
        co_await car->built();
        TurnsText->text = "0";
    }

    Routine turnAfter(Ref<SamplePopup> popup) {
        InputLock noTouches;
        co_await gone(popup);
        co_await turnTo(Stand, Stand->angles + vec3(0, 90, 0), turnTime, Ease::quadInOut);
        TurnsText->text = std::to_string(++turns);
    }

    int turns = 0;
};
COMPONENT(SampleScene);
}
