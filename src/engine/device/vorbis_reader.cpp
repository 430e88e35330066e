/*
 * Lets the Vorbis library read from memory as if from a file, through callbacks that move a place
 * within the bytes. The library unpacks a block at a time, and `next` hands it out sample by
 * sample, asking for another when it is used up. If opening fails, length and rate are 0 and
 * `next` gives nothing.
 */
#include "engine/device/vorbis_reader.h"
#include <algorithm>
#define OV_EXCLUDE_STATIC_CALLBACKS
#include <vorbis/vorbisfile.h>

struct VorbisReader::Stream {
    std::string_view bytes;
    size_t place = 0;
    OggVorbis_File file{};
    bool open = false;
    int rightChannel = 0;
    float** block = nullptr;  ///< by channel; the library's own memory
    long blockLength = 0, taken = 0;

    static size_t read(void* into, size_t size, size_t count, void* self) {
        auto& stream = *static_cast<Stream*>(self);
        size_t copied = stream.bytes.copy(static_cast<char*>(into), size * count, stream.place);
        stream.place += copied;
        return copied / size;
    }
    static int seek(void* self, ogg_int64_t offset, int whence) {
        auto& stream = *static_cast<Stream*>(self);
        ogg_int64_t size = stream.bytes.size();
        ogg_int64_t origin = whence == SEEK_SET ? 0 : whence == SEEK_END ? size : ogg_int64_t(stream.place);
        // Kept within the bytes, because `copy` throws when it starts beyond their end.
        stream.place = std::clamp<ogg_int64_t>(origin + offset, 0, size);
        return 0;
    }
    static long tell(void* self) { return long(static_cast<Stream*>(self)->place); }
};

VorbisReader::VorbisReader(std::string_view bytes) : stream(new Stream{bytes}) {
    ov_callbacks memory{Stream::read, Stream::seek, nullptr, Stream::tell};
    stream->open = ov_open_callbacks(stream.get(), &stream->file, nullptr, 0, memory) == 0;
}

VorbisReader::~VorbisReader() {
    if (stream->open) ov_clear(&stream->file);
}

double VorbisReader::seconds() const { return stream->open ? ov_time_total(&stream->file, -1) : 0; }
int VorbisReader::rate() const { return stream->open ? int(ov_info(&stream->file, -1)->rate) : 0; }

std::optional<glm::vec2> VorbisReader::next() {
    Stream& from = *stream;
    if (!from.open) return std::nullopt;
    if (from.taken >= from.blockLength) {
        from.blockLength = ov_read_float(&from.file, &from.block, 1024, nullptr);
        from.taken = 0;
        // 0 is the end and a negative number an error; both give no sample.
        if (from.blockLength <= 0) return std::nullopt;
        // A mono sound gives its one channel to both ears.
        from.rightChannel = ov_info(&from.file, -1)->channels > 1 ? 1 : 0;
    }
    long index = from.taken++;
    return glm::vec2(from.block[0][index], from.block[from.rightChannel][index]);
}

void VorbisReader::seek(double seconds) {
    if (stream->open) ov_pcm_seek(&stream->file, ogg_int64_t(seconds * rate()));
    // Drops the rest of the old block, so that `next` reads one from the new place.
    stream->blockLength = 0;
}
