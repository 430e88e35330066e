/*
 * Sends and receives lists of strings over a stream socket: their count, then the length and the
 * bytes of each. Numbers travel as 8 bytes in the machine's own order, so both ends must agree on
 * it. A parcel with just `look` takes 8 + 8 + 4 = 20 bytes.
 */
#include "services/cloud/parcel.h"
#include <cerrno>
#include <cstdint>
#include <sys/socket.h>

namespace {
template<class Byte> bool passAll(ssize_t (*pass)(int, Byte*, size_t, int), int socket, Byte* bytes, size_t count) {
    auto at = static_cast<std::conditional_t<std::is_const_v<Byte>, const char*, char*>>(bytes);
    while (count > 0) {
        // One call may pass only a part, so the loop goes on with the rest. `MSG_NOSIGNAL` turns
        // writing to a closed socket into an error, where a signal would end the process.
        ssize_t passed = pass(socket, at, count, MSG_NOSIGNAL);
        if (passed < 0 && errno == EINTR) continue;
        // From `recv`, 0 means that the other side has closed.
        if (passed <= 0) return false;
        at += passed;
        count -= size_t(passed);
    }
    return true;
}

bool sendNumber(int socket, uint64_t number) { return passAll<const void>(send, socket, &number, sizeof number); }
bool receiveNumber(int socket, uint64_t& number) { return passAll<void>(recv, socket, &number, sizeof number); }
}

bool sendParcel(int socket, const Parcel& parcel) {
    if (!sendNumber(socket, parcel.size())) return false;
    for (const std::string& text : parcel)
        if (!sendNumber(socket, text.size()) || !passAll<const void>(send, socket, text.data(), text.size()))
            return false;
    return true;
}

std::optional<Parcel> receiveParcel(int socket) {
    uint64_t count = 0, length = 0;
    if (!receiveNumber(socket, count)) return {};
    Parcel parcel(count);
    for (std::string& text : parcel) {
        if (!receiveNumber(socket, length)) return {};
        text.resize(length);
        if (!passAll<void>(recv, socket, text.data(), length)) return {};
    }
    return parcel;
}
