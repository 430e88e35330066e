#pragma once
#include "core/message_item.h"

/// The snow festival's four chats. They are no part of the phone's list, and have a file of their own.
struct WinterEvent {
    static constexpr const char* MessageRecFile = "olpcmrf80.rec";

    static std::vector<MessagePtr> readMessages();  ///< without a usable file they are made, and stored
    static void writeMessages(const std::vector<MessagePtr>& messages);
    static bool isOwnChat(const std::string& group);
};
