/*
 * Turns the text of a login answer into a `LoginReply`, checking size, form, status and data in
 * that order and stopping at the first failure. A malformed reply keeps the status `unreadable`,
 * while a refusal carries the server's own status and cleaned message.
 */
#include "services/server/login_reply.h"
#include "engine/data/json.h"
#include "engine/data/text.h"
#include <algorithm>

namespace {
bool isPrintable(char sign) { return sign >= ' ' && sign <= '~'; }

/// Without anything that a terminal would take for a command.
std::string cleaned(std::string_view text) {
    std::string clean;
    for (size_t at = 0, from = 0; at < text.size(); from = at) {
        auto sign = takeUtf8(text, at);
        // `at` already stands behind the sign just read. A two-byte sign that starts at offset 119
        // ends at 121, over the limit of 120, and is dropped whole instead of being cut in half.
        if (at > LoginReply::longestMessage) break;
        bool isControl = !sign || *sign < ' ' || (*sign >= 0x7F && *sign < 0xA0);
        clean += isControl ? " " : text.substr(from, at - from);
    }
    return clean;
}

// A null object gives null, so lookups can be chained: without "data", both token and user come
// out null.
const Json* memberOf(const Json* object, const char* name, Json::Kind kind) {
    const Json* member = object ? object->find(name) : nullptr;
    return member && member->kind == kind ? member : nullptr;
}
}

LoginReply LoginReply::read(const std::string& text) {
    using Kind = Json::Kind;
    Json reply;
    if (text.size() > longest) return {.message = "the reply is too large"};
    if (!Json::read(text, reply) || reply.kind != Kind::object) return {.message = "the reply is no JSON object"};
    const Json *code = memberOf(&reply, "status", Kind::number), *words = memberOf(&reply, "message", Kind::text);
    auto status = code ? parseInt(code->text) : std::nullopt;
    if (!status) return {.message = "the reply has no status"};
    if (*status != accepted) return {*status, words ? cleaned(words->text) : ""};

    const Json *data = memberOf(&reply, "data", Kind::object), *token = memberOf(data, "token", Kind::text);
    const Json* user = memberOf(data, "userid", Kind::number);
    // The number 42 and the text "42" give the same id.
    if (!user) user = memberOf(data, "userid", Kind::text);
    if (!token || !user) return {.message = "the reply lacks token or userid"};
    // The token is refused rather than cleaned, since a changed token would no longer be the one
    // the server issued.
    if (token->text.empty() || token->text.size() > longestToken || !std::ranges::all_of(token->text, isPrintable))
        return {.message = "the token is empty, too long or no plain text"};
    return {accepted, "", token->text, cleaned(user->text)};
}
