// The words with which scripts read and answer the customers' chats.
#include "debug/chat_words.h"
#include "debug/script_names.h"
#include "engine/script/player.h"
#include "messages/chat/answers.h"
#include "messages/chat/reward_panel.h"
#include "messages/phone.h"

namespace {
// False as well while the phone is put away for a job, so a script that plays a chat takes this
// for its end. The first test keeps the others from a phone that is not there.
bool chatIsOnScreen() {
    auto phone = ComDialogPopup::Instance;
    return phone && phone->handleBackEvent && phone->chatIsOpen() && !phone->isAwayForJob();
}

// Judged by the kind of the line that the answer leads to, not by its text.
bool endsBadly(const ConDialogSelectItem& answer) {
    DialogType type = GameData::DialogLineDic.at(answer.SelfSelect.Content).Type;
    return type == DialogType::EndRefuse || type == DialogType::WrongAnswer;
}

// An answer shows one of two keys; the second is taken when the first is not active.
Ref<Node> keyOf(const ConDialogSelectItem& answer) {
    return answer.OkBtn->active() ? &answer.OkBtn->node() : &answer.RvBtn->node();
}

/// The key that a willing player taps next; null while the chat runs by itself.
Ref<Node> nextKey() {
    // The phone must exist: callers ask chatIsOnScreen() first.
    Node& phone = ComDialogPopup::Instance->node();
    // The reward goes before all else, then a single key, then the answers.
    if (auto reward = phone.findBelow<ComDialogMessageReward>(); reward && reward->ShouldWait)
        return reward->node().findNode("ClaimBtn");
    if (auto only = phone.findBelow<ComBtnHandler>()) return &only->OkBtn->node();
    // The first answer that does not end badly decides. While it still waits there is no key,
    // rather than another answer in its place.
    for (auto& answer : phone.findAll<ConDialogSelectItem>())
        if (!endsBadly(*answer)) return answer->isWaiting() ? nullptr : keyOf(*answer);
    return nullptr;
}

// The whole line is read before anything is done, so one with words left over changes nothing.
void giveOrder(ScriptLine& line, ScriptPlayer& player) {
    std::string group = readOrder(line);
    line.expectEnd();
    if (!Messages::AddMessage(group)) throw ScriptFailure("no order " + group + " can be made now");
    player.frames();
}

void openChat(ScriptLine& line, ScriptPlayer& player) {
    const std::string group = readOrder(line);
    line.expectEnd();
    // Tapped only when there is no phone yet; the chat is then picked from its list by the name of
    // the order.
    if (!ComDialogPopup::Instance) player.run("tap MessageBtn");
    player.run("tap " + group + "/ViewBtn");
}

// Taps the willing answers until the chat closes, or until the given number of them is done.
// "answers 0" stops at the first key without tapping it, which leaves the chat open.
void playChat(ScriptLine& line, ScriptPlayer& player) {
    constexpr int mostTaps = 100;
    int taps = line.accept("answers") ? line.whole(0, mostTaps) : mostTaps;
    line.expectEnd();
    player.waitFor({chatIsOnScreen}, "an open chat");
    for (int tapped = 0;; ++tapped) {
        // The end is asked first, because nextPointInChat() needs the phone.
        player.waitFor({[] { return !chatIsOnScreen() || nextPointInChat(); }},
                       "an answer to tap, or the end of the chat");
        if (!chatIsOnScreen()) return;
        // Guards against a chat that leads round in a circle: one still open after 100 taps fails
        // the script.
        if (tapped == mostTaps) throw ScriptFailure("the chat does not end");
        player.pass(0.5);  // until the keys stand still
        if (tapped == taps) return;
        // Asked again after the pause, for the key may have moved or gone. Then nothing is tapped,
        // but the round counts.
        if (auto point = nextPointInChat()) player.tap(*point);
        player.pass(0.3);
    }
}

const ScriptWord giveOrderWord("give order", giveOrder), openChatWord("open chat", openChat),
    playChatWord("play chat", playChat);
const ScriptCondition chatCondition("chat", [](ScriptLine&) { return Condition{chatIsOnScreen}; });
}

// Also nothing while the screen takes no touches, so a script waits instead of tapping in vain.
std::optional<vec2> nextPointInChat() {
    Ref<Node> key = nextKey();
    return key && ui::takesTouches() ? ui::reach(*key) : std::nullopt;
}
