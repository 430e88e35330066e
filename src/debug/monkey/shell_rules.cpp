// What the monkey may never do to the shell. A room adds its own rules in a file beside this one.
#include "core/zub_keys.h"
#include "debug/monkey/monkey.h"
#include "engine/ui/inspect.h"
#include "framework/game/game_manager.h"
#include "framework/popups/dialog_manager.h"
#include "framework/widgets/ui_layer.h"
#include <cmath>

namespace {
std::string moneyIsSound() {
    for (auto currency : {ZubKeys::GoldKey, ZubKeys::GemKey, ZubKeys::PopKey})
        if (double amount = ZubKeys::GetCurrency(currency); !std::isfinite(amount) || amount < 0)
            return formatText("{0} is {1}", currency, amount);
    return "";
}

std::string inputIsFree() {
    if (world().inputLocks != 0) return formatText("{0} input locks are held", world().inputLocks);
    if (!ui::input().enabled) return "touches are switched off";
    if (!ZubEvents::enableUiTouch) return "keys are switched off";
    if (world().clocks.scale != 1) return "the game's clock does not run at its usual pace";
    for (auto key : {"SettingBtn", "RecycleCarBtn", "BtnMainStoreGold", "OperationControl"})
        if (!ui::reach(key)) return formatText("no finger gets to {0}", key);
    return "";
}

std::string noLayerIsRaised() {
    int raised = ZubUiLayer::AsTopCount;
    return raised == 0 ? "" : formatText("raises and lowerings of layers differ by {0}", raised);
}

std::string nothingIsLeftOver() {
    if (auto left = ZubDialogManager::uiParent()->child(0)) return left->path() + " is left over";
    std::set<std::string> lasting;
    for (Node* node : world().root().childList())
        if (!lasting.insert(node->name).second) return node->name + " outlives scenes more than once";
    return lasting.contains("GameLoadingPopup") ? "a loading screen is left over" : "";
}

/// A scene takes its objects along when it goes; what outlives scenes must not grow.
std::string objectsDoNotPileUp() {
    constexpr size_t leeway = 60;  // a few keys of the main screen come and go
    static ClassWide<size_t> atFirstRest;
    size_t now = world().root().descendants().size() - world().scene().descendants().size();
    if (atFirstRest == 0) atFirstRest = now;
    return now <= atFirstRest + leeway ? "" : formatText("{0} lasting objects have become {1}", *atFirstRest, now);
}

const MonkeyRule rules[] = {{MonkeyRule::always, moneyIsSound},
                            {MonkeyRule::atRest, inputIsFree},
                            {MonkeyRule::atRest, noLayerIsRaised},
                            {MonkeyRule::atRest, nothingIsLeftOver},
                            {MonkeyRule::atRest, objectsDoNotPileUp}};
}
