// The shop for developers: its page of the cheat panel, the list of all products, and its words for scripts.
#include "core/shop/shop.h"
#include "debug/script_names.h"
#include "engine/data/files.h"
#include "engine/script/player.h"
#include "framework/analytics/event_recorder.h"
#include "framework/popups/popup.h"
#include "services/store/iap_button.h"
#include "services/store/test_account.h"
#include "shop/rules/quota.h"

namespace {
class ZubTestStorePopup : public ZubPopupBase {
public:
    BIND(Node, ItemParent);

    void ProcessStart() override {
        ZubPopupBase::ProcessStart();
        Node* list = &ItemParent->findBelow<Scroll>()->node();
        for (auto& [id, product] : GameData::StoreDataDic)
            create<ZubIapButtonView>("ZubTestStoreItem", list, {{"name", id}})->StoreId = id;
    }
};
COMPONENT(ZubTestStorePopup);

class ShopCheats : public Component {
public:
    void renewQuotas() {
        for (auto& [id, pack] : GameData::AllGameStoreGLDDic) PackQuota(pack).GetRemainCount() = 1;
    }
    void emptyAccount() { savedFiles().remove(TestAccount::fileName); }
    ACTIONS(renewQuotas, emptyAccount);
};
COMPONENT(ShopCheats);

/// preview pack ID
const ScriptWord previewPack("preview pack", [](ScriptLine& line, ScriptPlayer& player) {
    const std::string pack = line.keyOf(GameData::AllGameStoreGLDDic, "a pack");
    line.expectEnd();
    player.run("wait playing");
    Shop::showPreviewAc(pack);
    player.frames();
});

/// offer after repair|blend TYPE
const ScriptWord offerAfter("offer after", [](ScriptLine& line, ScriptPlayer& player) {
    const std::string deed = line.oneOf({"repair", "blend"}, "a deed that brings an offer"),
                      carType = readCarType(line);
    line.expectEnd();
    if (deed == "repair") {
        Shop::AddCarGiftPop(carType);
    } else {
        Shop::AddKingCarAc(carType);
        Shop::CheckKingCarGiftPopup();
    }
    player.frames();
});

/// reported EVENT: the analytics file beside the save holds it. The file follows within a second.
const ScriptCondition reported("reported", [](ScriptLine& line) {
    auto holds = [event = line.word()] {
        std::string log;
        return savedFiles().read(AnalyticsRecorder::fileName, log) && log.find(event) != std::string::npos;
    };
    return Condition{holds};
});
}
