#pragma once
#include <glm/vec2.hpp>
#include <memory>
#include <optional>
#include <string_view>

/// Unpacks Ogg Vorbis from memory, which must outlive it. Bytes that are no sound read as a sound of no length.
class VorbisReader {
public:
    explicit VorbisReader(std::string_view bytes);
    ~VorbisReader();
    double seconds() const;
    int rate() const;                 ///< samples a second
    std::optional<glm::vec2> next();  ///< left and right; none at the end
    void seek(double seconds);

private:
    struct Stream;
    std::unique_ptr<Stream> stream;
};
