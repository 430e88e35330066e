/*
 * Loads the festival's chats from their own file, or makes and stores them when it gives none.
 * They draw their numbers from the same counter as other orders, `MessageItem::CurMessageIndex`,
 * so reading must never leave that counter lower than before.
 */
#include "core/activities/winter.h"
#include "core/messages/messages.h"
#include "core/store/record_file.h"
#include "engine/data/files.h"
#include <algorithm>

namespace {
constexpr const char* groups[] = {"R_Winter_Games", "Q_Winter_Game1", "Q_Winter_Game2", "Q_Winter_Game3"};

std::vector<MessagePtr> makeMessages() {
    std::vector<MessagePtr> messages;
    for (const char* group : groups) {
        MessagePtr message = Messages::GetMessage(group);
        // A group that yields no message is left out, so the list can be shorter than `groups`.
        if (!message) continue;
        message->CurGroup().AppearedCount() += 1;
        MessageItem::CurMessageIndex += 1;
        messages.push_back(message);
    }
    return messages;
}
}

std::vector<MessagePtr> WinterEvent::readMessages() {
    std::vector<MessagePtr> messages;
    // Remembered before the file is read, because reading can set the counter back.
    int ordersMade = MessageItem::CurMessageIndex;
    bool stored = openRecordFile(MessageRecFile, "[]", [&](const std::string& text) {
        // An empty list counts as unusable too, and the chats are made anew.
        return MessageItem::readList(text, messages, MessageRecFile) && !messages.empty();
    });
    // The file's counter is as old as its last change, and later orders must not get used numbers.
    if (MessageItem::CurMessageIndex < ordersMade) MessageItem::CurMessageIndex = ordersMade;

    if (!stored) messages = makeMessages();
    for (const MessagePtr& message : messages) message->IsNew = false;
    if (!stored) writeMessages(messages);
    return messages;
}

void WinterEvent::writeMessages(const std::vector<MessagePtr>& messages) {
    savedFiles().write(MessageRecFile, MessageItem::listText(messages));
}

bool WinterEvent::isOwnChat(const std::string& group) { return std::ranges::count(groups, group) > 0; }
