#pragma once
#include "engine/data/checksum.h"
#include "engine/data/json.h"
#include <optional>

/// One saved file as the cloud keeps it. Its bytes are a line that names the form, a line with the checksum of all that
/// follows, a line of JSON with the `Header`, the content, the earlier content and the cover.
struct Snapshot {
    static constexpr size_t largest = 16 << 20;  ///< bytes

    struct Header {
        std::string name, description;
        DateTime modified;  ///< on the writer's clock
        int playedSeconds = 0;
        std::string writer;  ///< the id of that device
        /// Of the key store: the checksum of each record's content as it was when both were saved. A sync tool copies
        /// one file after the other, and money must not meet the cars of another moment.
        OrderedMap<std::string, std::string> belongsWith;
        int contentBytes = 0, earlierBytes = 0;
        /// Of the key store: the writer keeps its mark, and so tells its own game from that of a copied save folder.
        /// Older builds go by the writer's id alone.
        bool isKnownByMark = false;

        MEMBERS(name, description, modified, playedSeconds, writer, belongsWith, contentBytes, earlierBytes,
                isKnownByMark);
    } header;
    std::string content;  ///< of an icon, the Base64 text of the cover
    std::string cover;    ///< a PNG file; only icons have one
    /// Of a record: what it replaces. Until the new key store has arrived too, the old game is still whole.
    std::string earlier;
    std::string mark;  ///< as it was read: tells its bytes from any others

    /// With `content` the file as it lies in the save folder; the key store is not scrambled.
    static Snapshot ofFile(Header header, std::string content);
    /// That file again. None for an icon that is no picture of the icons' size.
    std::optional<std::string> file() const;

    std::optional<std::string> contentThatBelongsTo(const Header& keyStore) const;  ///< of a record

    std::string toBytes() const;
    static std::optional<Snapshot> fromBytes(std::string_view bytes);  ///< none when they are cut short or changed
};
