/// Shapes lines of text and keeps their letters as masks in one picture: filled, or grown by an outline.
#pragma once
#include "engine/draw/gl.h"
#include <map>
#include <string>
#include <tuple>

struct FT_LibraryRec_;
struct FT_FaceRec_;
struct hb_font_t;

enum class Font : uint8_t { Display, Text, Icons };

class Letters {
public:
    /// `cjk`: which face of the Chinese, Japanese and Korean file stands in: 0 ja, 1 ko, 2 zh, 3 tw.
    explicit Letters(const std::string& folder, int cjk = 2);

    struct Cell {
        glm::u16vec2 at{0}, size{0};
        glm::i16vec2 from{0};
    };  ///< `from`: pen to the mask's upper left corner
    struct Letter {
        Cell cell, outline;
        float x;
    };  ///< `x`: of the pen
    struct Line {
        std::vector<Letter> letters;
        float width = 0;
    };

    /// Shaped once; later calls find the finished line.
    const Line& line(const std::string& text, Font font, int size, int outline = 0);
    void tidy();               ///< between frames: forgets all when nearly full
    const Texture& picture();  ///< sends new masks to the graphics card first
    static constexpr int side = 2048;

private:
    struct Face {
        FT_FaceRec_* face;
        hb_font_t* shaper;
    };
    void shape(Line& line, const std::string& text, size_t face, int size, int outline);
    Cell cell(size_t font, int size, uint32_t glyph, int outline);
    void clear();

    FT_LibraryRec_* library;
    std::vector<Face> faces;
    std::map<std::tuple<size_t, int, int, uint32_t>, Cell> cells;
    std::map<std::tuple<std::string, Font, int, int>, Line> lines;
    std::vector<uint8_t> masks;
    Texture texture;
    int x, y, row;      ///< where the next mask goes
    int freshFrom = 0;  ///< first row that the graphics card has not got
};
