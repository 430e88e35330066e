#include "core/activities/activities.h"
#include "core/game_data.h"
#include "core/store/cloud_save.h"
#include "framework/buttons/button.h"
#include "framework/popups/dialog_manager.h"
#include <map>
#include <set>

namespace {
/// Gives each running activity its key on the main screen. An event's controller is a part of that key, and so lives
/// exactly as long as the event runs.
class GameActivityControl : public Component {
public:
    BIND_LIST(Node, BtnRoots);  ///< by the rows' `ParentIndex`

    /// Not at start-up: which sheet is read depends on the test group, and the first scene stores that.
    void onCreate() override {
        GameData::InitActivityGld();
        CloudSave::takenAc.add(this, [this](bool replaced) {
            if (replaced) removeKeys();
        });
    }

    void onFrame() override {
        if (Timer >= world().clocks.game) return;
        Timer = world().clocks.game + 1;
        UpdateState();
    }

private:
    /// They show what the old game had won and counted. The next check makes new ones.
    void removeKeys() {
        for (auto& [name, key] : BtnDic)
            if (key) key->destroy();
    }

    void UpdateState() {
        for (auto& [name, row] : GameData::ActivityDic) {
            Ref<Node>& key = BtnDic[name];
            bool running = Activities::isRunning(row);
            if (running && !key) key = createKey(row);
            else if (!running && key) key->destroy();
        }
    }

    Ref<Node> createKey(const ComActivity& row) {
        if (row.ParentIndex < 0 || row.ParentIndex >= int(BtnRoots.size())) {
            if (misplaced.insert(row.Id).second)
                logs::error(
                    formatText("特殊活动: 父级索引 of {0} is {1}, but the main screen has {2} places; it gets no key",
                               row.Id, row.ParentIndex, BtnRoots.size()));
            return nullptr;
        }
        Ref<Node> key = createIfExists(row.BtnPrefab, BtnRoots[row.ParentIndex]);
        if (!key) return nullptr;
        if (auto buttons = key->findAll<ZubCommButtonView>(); !buttons.empty()) {
            buttons.front()->buttonName = row.Id;
            buttons.front()->OnClickWithBtnAc.set(this, [this](ZubCommButtonView* button) { OnBtnClickEvent(button); });
        }
        return key;
    }

    void OnBtnClickEvent(ZubCommButtonView* button) {
        const ComActivity* row = Activities::find(button->buttonName);
        if (row && !row->PopPrefab.empty()) openPopup(row->PopPrefab);
    }

    std::map<std::string, Ref<Node>> BtnDic;
    std::set<std::string> misplaced;  ///< rows that have been reported
    double Timer = 0;                 ///< game time of the next check
};
COMPONENT(GameActivityControl);
}
