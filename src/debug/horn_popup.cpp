/*
 * A popup that shows a saved number of honks; each honk adds ten, counts the text up from the old
 * number to the new and plays a sound.
 */
#include "framework/popups/popup.h"
#include "framework/sound/sound_manager.h"

namespace {
class HornPopup : public ZubPopupBase {
public:
    static inline const Saved<int> honks{"HornHonks"};
    BIND(Text, CountTxt);

    void ProcessStart() override {
        ZubPopupBase::ProcessStart();
        CountTxt->text = std::to_string(honks);
    }
    void honk() {
        int before = honks;
        honks += 10;
        countTo(CountTxt, before, honks);
        playSound("_Sounds/money");
    }
    ACTIONS(honk);
};
COMPONENT(HornPopup);
}
