/*
 * Enlarges one corner of a drawn picture into a texture on the processor, mixing the four nearest
 * source pixels for each target pixel. The target is made in strips: the source rows a strip needs
 * are read back, widened to the target's width, and mixed in pairs by height. The two last widened
 * rows outlive their strip, so no source row is widened twice, and rows have to be made in rising
 * order.
 */
#include "engine/draw/stretch.h"
#include <cstring>

namespace {

using Bytes = uint8_t __attribute__((vector_size(8)));  // two pixels
using Words = uint16_t __attribute__((vector_size(16)));

/// Between which two neighbours of the small picture a column or row of the large one lies.
struct Source {
    int first;
    uint16_t second;  ///< its weight, of 256
};

Source sourceOf(int index, int small, int large) {
    // Compares the centres of pixels, hence the halves. With small 2 and large 4, index 1 lies at
    // 1.5 * 2 / 4 - 0.5 = 0.25, which gives first 0 and second 64.
    const float place = std::clamp((float(index) + 0.5f) * float(small) / float(large) - 0.5f, 0.f, float(small - 1));
    // Keeps first + 1 inside the picture: the last pixel is reached with the full weight of 256
    // instead.
    const int first = std::min(int(place), small - 2);
    return {first, uint16_t((place - float(first)) * 256 + 0.5f)};
}

Words pairAt(const uint32_t* pixels) {
    Bytes pair;
    std::memcpy(&pair, pixels, sizeof pair);
    return __builtin_convertvector(pair, Words);
}

/// Widens rows, two pixels at a time.
class Widener {
public:
    Widener(int small, int large) {
        // Pixels are written in pairs, so an odd width gets one more column, which is not mixed
        // later.
        for (int x = 0; x < large + large % 2; ++x) {
            const auto [first, b] = sourceOf(x, small, large);
            const auto a = uint16_t(256 - b);
            firsts.push_back(first);
            weights.push_back(Words{a, a, a, a, b, b, b, b});
        }
    }

    void operator()(const uint32_t* from, std::vector<uint32_t>& row) const {
        row.resize(firsts.size());
        uint32_t* to = row.data();
        const int* first = firsts.data();
        const Words* weight = weights.data();
        for (size_t x = 0, end = firsts.size(); x < end; x += 2) {
            const Words left = pairAt(from + first[x]) * weight[x], right = pairAt(from + first[x + 1]) * weight[x + 1];
            // Puts the left neighbours of both target pixels into one vector and the right ones
            // into the other.
            const Words sum = __builtin_shufflevector(left, right, 0, 1, 2, 3, 8, 9, 10, 11) +
                              __builtin_shufflevector(left, right, 4, 5, 6, 7, 12, 13, 14, 15);
            // 128 rounds; the sum is at most 255 * 256 + 128 = 65408 and fits 16 bits.
            const Bytes pair = __builtin_convertvector((sum + 128) >> 8, Bytes);
            std::memcpy(to + x, &pair, sizeof pair);
        }
    }

private:
    std::vector<int> firsts;
    std::vector<Words> weights;
};

void mixRows(const uint8_t* __restrict a, const uint8_t* __restrict b, uint16_t weight, uint8_t* __restrict to,
             int bytes) {
    for (int i = 0; i < bytes; ++i) to[i] = uint8_t(uint16_t(a[i] * (256 - weight) + b[i] * weight + 128) >> 8);
}

uint8_t* bytesOf(uint32_t* pixels) { return reinterpret_cast<uint8_t*>(pixels); }

}

void stretch(const Target& from, glm::ivec2 corner, const Target& into) {
    constexpr int stripRows = 48;  // so that all stays in the cache
    const Widener widen(corner.x, into.width);
    std::vector<uint32_t> small, large(size_t(into.width) * stripRows), lower, upper;
    int upperRow = -1;
    glBindFramebuffer(GL_FRAMEBUFFER, from.frame);
    into.colour.bind(0);
    for (int start = 0; start < into.height; start += stripRows) {
        const int rows = std::min(stripRows, into.height - start);
        const int first = sourceOf(start, corner.y, into.height).first;
        const int count = sourceOf(start + rows - 1, corner.y, into.height).first + 2 - first;
        small.resize(size_t(corner.x) * count);
        glReadPixels(0, first, corner.x, count, GL_RGBA, GL_UNSIGNED_BYTE, small.data());
        for (int row = 0; row < rows; ++row) {
            const Source source = sourceOf(start + row, corner.y, into.height);
            // Afterwards upper holds row source.first + 1 and lower the one below it; the first
            // time this takes two rounds.
            while (upperRow <= source.first) {
                std::swap(lower, upper);
                widen(&small[size_t(++upperRow - first) * corner.x], upper);
            }
            mixRows(bytesOf(lower.data()), bytesOf(upper.data()), source.second,
                    bytesOf(&large[size_t(row) * into.width]), into.width * 4);
        }
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, start, into.width, rows, GL_RGBA, GL_UNSIGNED_BYTE, large.data());
    }
}
