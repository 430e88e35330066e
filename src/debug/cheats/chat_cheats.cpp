/*
 * Puts buttons and two text fields over the calls of `Messages`. A click arrives by its name, and
 * the text of a field goes along as the id of a group. Both ids are saved on the click that uses
 * them and fill the fields when the page is next created.
 */
#include "core/messages/messages.h"
#include "engine/engine.h"

namespace {
const Saved<std::string> LastAddMessage{"DebugAddMessage"}, LastRmMessage{"DebugRmMessage"};

/// The cheat panel's page for the customers' chats, which go by the ids of their groups.
class ChatCheats : public Component {
public:
    BIND(TextField, AddDialogText, RmDialogText);

    void onCreate() override {
        AddDialogText->value = LastAddMessage.get();
        RmDialogText->value = LastRmMessage.get();
    }

    void ClickChildBtn(std::string pName) {
        // The assignment saves the id before anything looks it up, so an unknown id is remembered
        // too.
        if (pName == "AddMessage") add(LastAddMessage = AddDialogText->value);
        else if (pName == "RmMessage") Messages::RmMessage(LastRmMessage = RmDialogText->value);
        else if (pName == "CleanMessage") Messages::CleanMessages();
        else if (pName == "AddAllMessage") addAll();
        else if (pName == "AddDialogOrder") GameData::MixOrderFinishNum += 1;
    }
    ACTIONS(ClickChildBtn);

private:
    // An id that `DialogGroupDic` lacks ends in an error line and never reaches `AddMessage`.
    static void add(const std::string& group) {
        if (GameData::DialogGroupDic.has(group)) Messages::AddMessage(group);
        else logs::error("there is no chat \"" + group + "\"");
    }
    static void addAll() {
        for (auto& [group, chat] : GameData::DialogGroupDic) Messages::AddMessage(group);
    }
};
COMPONENT(ChatCheats);
}
