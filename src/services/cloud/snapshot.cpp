/*
 * Turns a save file into a snapshot and back, and a snapshot into checksummed bytes and back. Data
 * files travel as they are; an icon travels as PNG bytes in the cover with their Base64 text as
 * content, and `file` hands it out only if the two agree. `toBytes` and `fromBytes` must keep the
 * same order of parts, since only the two lengths in the header tell where one ends.
 */
#include "services/cloud/snapshot.h"
#include "core/store/cloud_save.h"
#include "engine/data/picture.h"

namespace {
constexpr std::string_view form = "gasket snapshot 1";
constexpr int iconSide = 256;

std::string toBase64(std::string_view bytes) {
    constexpr std::string_view letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string text;
    for (size_t at = 0; at < bytes.size(); at += 3) {
        size_t count = std::min<size_t>(3, bytes.size() - at);
        uint32_t bits = 0;
        for (size_t i = 0; i < count; ++i) bits |= uint32_t(uint8_t(bytes[at + i])) << (16 - 8 * i);
        // One byte left over gives two letters and two signs of padding: "M" becomes "TQ==".
        for (size_t i = 0; i < 4; ++i) text += i <= count ? letters[bits >> (18 - 6 * i) & 63] : '=';
    }
    return text;
}

/// The size is read from the file's head first, so that a huge picture is never unpacked.
bool isIcon(const std::string& png) {
    using namespace std::string_view_literals;
    static_assert(iconSide == 0x100);
    // Width and height follow the chunk name as four bytes each, highest first, so 256 is 0 0 1 0.
    // The literal needs its suffix, or it would end at the first zero.
    constexpr std::string_view head = "IHDR\0\0\1\0\0\0\1\0"sv;
    constexpr size_t headAt = 12;
    return png.size() > headAt && png.compare(headAt, head.size(), head) == 0 && Picture::fromPng(png);
}

std::string_view takeLine(std::string_view& bytes) {
    std::string_view line = bytes.substr(0, bytes.find('\n'));
    // The last line may lack its line break; then there is one byte less to drop.
    bytes.remove_prefix(std::min(line.size() + 1, bytes.size()));
    return line;
}
}

Snapshot Snapshot::ofFile(Header header, std::string content) {
    if (!CloudSave::isIconName(header.name)) return {std::move(header), std::move(content)};
    return {std::move(header), toBase64(content), content};
}

std::optional<std::string> Snapshot::file() const {
    if (!CloudSave::isIconName(header.name)) return content;
    return content == toBase64(cover) && isIcon(cover) ? std::optional(cover) : std::nullopt;
}

std::optional<std::string> Snapshot::contentThatBelongsTo(const Header& keyStore) const {
    for (const std::string* text : {&content, &earlier})
        if (keyStore.belongsWith.valueOr(header.name) == checksum(*text)) return *text;
    return {};
}

std::string Snapshot::toBytes() const {
    Header sized = header;
    sized.contentBytes = int(content.size());
    sized.earlierBytes = int(earlier.size());
    std::string body = toJson(sized) + "\n" + content + earlier + cover;
    return std::string(form) + "\n" + checksum(body) + "\n" + body;
}

std::optional<Snapshot> Snapshot::fromBytes(std::string_view bytes) {
    const std::string_view all = bytes;
    if (bytes.size() > largest || takeLine(bytes) != form) return {};
    if (std::string_view sum = takeLine(bytes); sum != checksum(bytes)) return {};
    Snapshot snapshot;
    if (!fromJson(std::string(takeLine(bytes)), snapshot.header)) return {};
    // A negative length turns into a huge one here, and the next line refuses it; subtracting
    // there instead of adding keeps the sum from overflowing.
    auto length = size_t(snapshot.header.contentBytes), earlierLength = size_t(snapshot.header.earlierBytes);
    if (length > bytes.size() || earlierLength > bytes.size() - length) return {};
    snapshot.content = bytes.substr(0, length);
    snapshot.earlier = bytes.substr(length, earlierLength);
    snapshot.cover = bytes.substr(length + earlierLength);
    // Taken over all bytes, the first two lines included, so it is not the sum that is stored
    // inside.
    snapshot.mark = checksum(all);
    return snapshot;
}
