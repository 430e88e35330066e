/*
 * Turns characters into glyph numbers with pen steps, and glyph numbers into coverage masks;
 * HarfBuzz and FreeType work on the same font bytes. `shape` cuts a text into runs of one face and
 * lets `shapeRun` fill a slot for each character, and `mask` draws such a glyph at a size in
 * pixels. Faces are loaded at first use into a shared table. `setLanguage` changes state that
 * `shape` reads, so it has to come first.
 */
#include "engine/ui/canvas/fonts.h"
#include "engine/core/missing.h"
#include "engine/data/files.h"
#include <algorithm>
#include <array>
#include <ft2build.h>
#include <hb.h>
#include <memory>
#include FT_FREETYPE_H
#include FT_STROKER_H

namespace {
// The first three in the order of `Font`.
constexpr std::array files = {"fonts/NotoSans-CondensedBlackItalic.ttf", "fonts/NotoSans-CondensedBold.ttf",
                              "fonts/materialdesignicons-webfont.ttf", "fonts/EastAsian-Bold.otf"};
// Its place in `files`, one past the values of `Font`: the two have to stay in step.
constexpr uint8_t eastAsian = 3;
constexpr char32_t emBlank = U'\u2001';  // keeps a square free, for a picture
constexpr float standInAdvance = 0.6f;

FT_Library freeType() {
    static FT_Library library = [] {
        FT_Library made;
        FT_Init_FreeType(&made);
        return made;
    }();
    return library;
}

/// One font file: HarfBuzz chooses its glyphs, FreeType draws them.
struct Face {
    explicit Face(const std::string& path) {
        if (!resources().read(path, bytes) ||
            FT_New_Memory_Face(freeType(), (const FT_Byte*)bytes.data(), FT_Long(bytes.size()), 0, &outlines)) {
            reportMissing("font", path, "no such file, or no font");
            return;
        }
        hb_blob_t* blob = hb_blob_create(bytes.data(), bytes.size(), HB_MEMORY_MODE_READONLY, nullptr, nullptr);
        hb_face_t* face = hb_face_create(blob, 0);
        shaper = hb_font_create(face);
        // The font holds its own reference to the face, and the face one to the blob, so ours can
        // go.
        hb_face_destroy(face);
        hb_blob_destroy(blob);
    }
    ~Face() {
        hb_font_destroy(shaper);
        if (outlines) FT_Done_Face(outlines);
    }
    bool has(char32_t character) const { return shaper && FT_Get_Char_Index(outlines, character); }

    // Both libraries read from this buffer in place, so it must stay unchanged until the
    // destructor has closed them.
    std::string bytes;
    FT_Face outlines = nullptr;
    hb_font_t* shaper = nullptr;
};

std::array<std::unique_ptr<Face>, files.size()> faces;
const char* writingTag = "zh-Hans";
bool dotsStandHigh = false;  // "…" in Chinese and Japanese; elsewhere on the line

Face& faceOf(uint8_t number) {
    if (!faces[number]) faces[number] = std::make_unique<Face>(files[number]);
    return *faces[number];
}

// The wanted font wins unless it lacks the character or its dots would sit too low. If the East
// Asian one lacks it too, the wanted font stays.
uint8_t faceFor(char32_t character, Font font) {
    if (character < U' ' || character == emBlank || (character >= 0xFE00 && character <= 0xFE0F)) return Glyph::noFace;
    uint8_t own = uint8_t(font);
    const bool fitting = faceOf(own).has(character) && !(character == U'…' && dotsStandHigh);
    return !fitting && faceOf(eastAsian).has(character) ? eastAsian : own;
}

void shapeRun(std::u32string_view run, uint8_t number, Glyph* glyphs) {
    Face& face = faceOf(number);
    if (!face.shaper) {
        for (size_t i = 0; i < run.size(); ++i)
            glyphs[i] = {run[i] == U' ' ? Glyph::noFace : number, 0, standInAdvance};
        return;
    }
    static hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_clear_contents(buffer);
    hb_buffer_add_utf32(buffer, (const uint32_t*)run.data(), int(run.size()), 0, -1);
    // Without this a letter and its combining mark would share one cluster, and the mark's slot
    // would stay empty.
    hb_buffer_set_cluster_level(buffer, HB_BUFFER_CLUSTER_LEVEL_CHARACTERS);
    hb_buffer_set_language(buffer, hb_language_from_string(number == eastAsian ? writingTag : "en", -1));
    // A run may be a single "。", of no script, to which HarfBuzz would give no country's form.
    if (number == eastAsian) hb_buffer_set_script(buffer, HB_SCRIPT_HAN);
    // Fills in what is still unset, so the script set above survives; the direction is then
    // forced, whatever was guessed.
    hb_buffer_guess_segment_properties(buffer);
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    const hb_feature_t noLigatures{HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END};
    hb_shape(face.shaper, buffer, &noLigatures, 1);
    unsigned count;
    const hb_glyph_info_t* chosen = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* steps = hb_buffer_get_glyph_positions(buffer, &count);
    // Backwards, so that of several glyphs in one cluster the first one stays. Advances come in
    // font units: 600 of 1000 to the em give 0.6.
    for (unsigned i = count; i--;)
        glyphs[chosen[i].cluster] = {number, uint16_t(chosen[i].codepoint),
                                     float(steps[i].x_advance) / face.outlines->units_per_EM};
}

GlyphMask standInMask(int pixels) {
    // At 40 pixels this is 20 by 28, with its foot on the base line.
    glm::ivec2 size(std::max(1, pixels / 2), std::max(1, pixels * 7 / 10));
    return {size, {0, -size.y}, std::vector<uint8_t>(size.x * size.y, 160)};
}

void grow(FT_Glyph& glyph, int pixels) {
    FT_Stroker stroker;
    FT_Stroker_New(freeType(), &stroker);
    // The radius counts in 64ths of a pixel: 3 pixels are 192.
    FT_Stroker_Set(stroker, pixels * 64, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    // Takes the outer border and puts it in place of the old glyph, which is freed.
    FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
    FT_Stroker_Done(stroker);
}
}

std::vector<Glyph> fonts::shape(std::u32string_view characters, Font font) {
    std::vector<Glyph> glyphs(characters.size());
    for (size_t from = 0, to; from < characters.size(); from = to) {
        uint8_t face = faceFor(characters[from], font);
        for (to = from + 1; to < characters.size() && faceFor(characters[to], font) == face;) ++to;
        // Clusters count from the start of the run, hence the slot pointer moved on by `from`.
        if (face != Glyph::noFace) shapeRun(characters.substr(from, to - from), face, &glyphs[from]);
    }
    for (size_t i = 0; i < characters.size(); ++i)
        if (characters[i] == emBlank) glyphs[i].advance = 1;
    return glyphs;
}

bool fonts::has(char32_t character, Font font) {
    uint8_t face = faceFor(character, font);
    return face == Glyph::noFace || faceOf(face).has(character);
}

// `wanted.face` must not be `noFace`, which is no index into the table of faces.
GlyphMask fonts::mask(Glyph wanted, int pixels, int outline) {
    FT_Face face = faceOf(wanted.face).outlines;
    FT_Glyph glyph;
    if (!face || FT_Set_Pixel_Sizes(face, 0, pixels) || FT_Load_Glyph(face, wanted.index, FT_LOAD_NO_HINTING) ||
        FT_Get_Glyph(face->glyph, &glyph))
        return standInMask(pixels);
    if (outline) grow(glyph, outline);
    GlyphMask mask;
    // On success the bitmap replaces the outline in `glyph`, on failure the mask stays empty;
    // either way `glyph` still has to be freed below.
    if (!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true)) {
        auto& drawn = *reinterpret_cast<FT_BitmapGlyph>(glyph);
        mask = {{drawn.bitmap.width, drawn.bitmap.rows}, {drawn.left, -drawn.top}};
        for (int y = 0; y < mask.size.y; ++y) {
            const uint8_t* row = drawn.bitmap.buffer + y * drawn.bitmap.pitch;
            mask.cover.insert(mask.cover.end(), row, row + mask.size.x);
        }
    }
    FT_Done_Glyph(glyph);
    return mask;
}

void fonts::setLanguage(const std::string& language) {
    writingTag = language == "ja" ? "ja" : language == "ko" ? "ko" : language == "tw" ? "zh-Hant" : "zh-Hans";
    dotsStandHigh = language == "zh" || language == "tw" || language == "ja";
}

void fonts::forgetAll() { faces = {}; }
