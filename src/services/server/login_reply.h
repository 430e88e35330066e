#pragma once
#include <string>

/// What the server has answered to a login. Nothing in it is trusted: the token goes into a header, the message into
/// the log.
struct LoginReply {
    static constexpr size_t longest = 64 << 10, longestToken = 2048, longestMessage = 120;  ///< bytes
    static constexpr int accepted = 200, unreadable = -2;

    int status = unreadable;
    std::string message;
    std::string token, userId;  ///< only when accepted

    static LoginReply read(const std::string& text);
};
