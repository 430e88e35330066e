/*
 * Turns text into glyphs and places, and glyphs into masks packed row by row into one square
 * picture. `line` splits the text by font, `shape` sets each run, and `cell` draws a mask once for
 * each font, size, outline and glyph. `picture` sends the rows that have changed, so it is to be
 * called after the lines of a frame are shaped. `tidy` may drop everything, and with it all lines
 * handed out before.
 */
#include "engine/draw/letters.h"
#include <algorithm>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_STROKER_H
#include <hb-ft.h>
#include <stdexcept>

Letters::Letters(const std::string& folder, int cjk) {
    FT_Init_FreeType(&library);
    for (const char* file : {"NotoSans-CondensedBlackItalic.ttf", "NotoSans-CondensedBold.ttf",
                             "materialdesignicons-webfont.ttf", "NotoSansCJK-Bold.ttc"}) {
        Face face{};
        // With three faces loaded, `cjk` chooses one of the fonts within the file.
        if (FT_New_Face(library, (folder + file).c_str(), faces.size() == 3 ? cjk : 0, &face.face)) continue;
        face.shaper = hb_ft_font_create_referenced(face.face);
        faces.push_back(face);
    }
    clear();
}

const Letters::Line& Letters::line(const std::string& text, Font font, int size, int outline) {
    // Entries of a map do not move, so the reference stays good while other lines are added.
    auto [place, fresh] = lines.try_emplace({text, font, size, outline});
    Line& line = place->second;
    if (!fresh) return line;
    // What the font lacks comes from the last one.
    const size_t own = size_t(font), other = faces.size() - 1;
    std::string run;
    size_t runFace = own;
    for (size_t i = 0, next; i < text.size(); i = next) {
        unsigned char lead = text[i];
        next = i + (lead < 0x80 ? 1 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : 4);
        // Decodes UTF-8: C3 A9 has two bytes, 3 from the lead and 41 from the next, so 3 * 64 + 41
        // = 233.
        uint32_t code = lead < 0x80 ? lead : lead < 0xE0 ? lead & 31 : lead < 0xF0 ? lead & 15 : lead & 7;
        for (size_t k = i + 1; k < next && k < text.size(); k++) code = code << 6 | (text[k] & 63);
        size_t face = code < 0x80 || FT_Get_Char_Index(faces[own].face, code) ? own : other;
        // A run ends where the face changes; `shape` goes on from the width reached so far.
        if (face != runFace && !run.empty()) shape(line, run, runFace, size, outline), run.clear();
        runFace = face;
        run += text.substr(i, next - i);
    }
    if (!run.empty()) shape(line, run, runFace, size, outline);
    return line;
}

void Letters::shape(Line& line, const std::string& text, size_t font, int size, int outline) {
    Face& face = faces[font];
    FT_Set_Pixel_Sizes(face.face, 0, FT_UInt(size));
    // The face is shared by all sizes, and the shaper has to be told of each change.
    hb_ft_font_changed(face.shaper);
    hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_add_utf8(buffer, text.c_str(), -1, 0, -1);
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(face.shaper, buffer, nullptr, 0);
    unsigned count;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    for (unsigned i = 0; i < count; i++) {
        // After shaping this is the number of a glyph in the font, no longer a character.
        uint32_t glyph = infos[i].codepoint;
        line.letters.push_back({cell(font, size, glyph, 0), outline ? cell(font, size, glyph, outline) : Cell{},
                                line.width + places[i].x_offset / 64.f});
        line.width += places[i].x_advance / 64.f;
    }
    hb_buffer_destroy(buffer);
}

Letters::Cell Letters::cell(size_t font, int size, uint32_t code, int outline) {
    auto [place, wanted] = cells.try_emplace({font, size, outline, code});
    if (!wanted) return place->second;
    FT_Face face = faces[font].face;
    FT_Load_Glyph(face, code, FT_LOAD_NO_HINTING);
    FT_Glyph glyph;
    FT_Get_Glyph(face->glyph, &glyph);
    if (outline) {
        FT_Stroker stroker;
        FT_Stroker_New(library, &stroker);
        // The stroker counts in 64ths of a pixel, so an outline of 2 is 128.
        FT_Stroker_Set(stroker, outline * 64, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        // Keeps just the outer border, so the mask is the whole letter grown, not a ring.
        FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
        FT_Stroker_Done(stroker);
    }
    FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true);
    auto* mask = reinterpret_cast<FT_BitmapGlyph>(glyph);
    int width = int(mask->bitmap.width), height = int(mask->bitmap.rows);
    // An empty texel on every side keeps neighbours from bleeding in when filtered. A mask 10 wide
    // at `x` 4 starts at 5, and the next cell begins at 16.
    if (x + width + 2 > side) x = 0, y = row;
    freshFrom = std::min(freshFrom, y);
    if (y + height + 2 > side) throw std::runtime_error("no more room for letters");
    // FreeType counts `top` upwards from the baseline, `from` counts downwards.
    Cell cell{{x + 1, y + 1}, {width, height}, {mask->left, -mask->top}};
    for (int j = 0; j < height; j++)
        std::copy_n(mask->bitmap.buffer + j * mask->bitmap.pitch, width,
                    &masks[size_t(cell.at.y + j) * side + cell.at.x]);
    x += width + 2, row = std::max(row, y + height + 2);
    FT_Done_Glyph(glyph);
    return place->second = cell;
}

void Letters::tidy() {
    // Starts afresh beyond row 1536, so that a frame has the last quarter for new letters.
    if (row > side * 3 / 4) clear();
}

void Letters::clear() {
    cells.clear(), lines.clear();
    masks.assign(size_t(side) * side, 0);
    for (int j = 0; j < 4; j++) std::fill_n(&masks[size_t(j) * side], 4, 255);  // white, for whatever is no letter
    x = 4, y = 0, row = 4, freshFrom = 0;
}

const Texture& Letters::picture() {
    if (!texture) texture = Texture(side, side, nullptr, 1);
    if (freshFrom < row) {
        texture.bind(0);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, freshFrom, side, std::min(side, row) - freshFrom, GL_RED, GL_UNSIGNED_BYTE,
                        &masks[size_t(freshFrom) * side]);
    }
    // No row is below this, so nothing is sent until `cell` or `clear` lowers it.
    freshFrom = side;
    return texture;
}
