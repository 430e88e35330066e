#include "core/store/save_check.h"
#include "engine/data/files.h"
#include "framework/game/game_manager.h"
#include "framework/popups/dialog_manager.h"
#include "framework/widgets/tip_message.h"

namespace {
/// Tells the player of trouble with the save: that it went back at this launch, or that the disk takes nothing.
class SaveWatch : public Component {
public:
    void onFrame() override {
        if (!GameManager::Instance) return;
        if (std::exchange(*SaveCheck::wentBack, false)) openPopup("_Popup/SaveWentBackPopup");
        bool behind = savedFiles().isBehind();
        if (behind && !told) ZubTipMessage::Show("ui_save_fails");
        told = behind;
    }

private:
    bool told = false;
};
COMPONENT(SaveWatch);
}
