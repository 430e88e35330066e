/// The interface as one list of quads: boxes (with rings and shadows), pictures and letters. Widgets that do not cover
/// one another share a layer, so a whole page takes a few draws. Comparing the list with the last one tells which parts
/// of the screen have to be drawn again.
#pragma once
#include "engine/draw/letters.h"
#include <optional>

struct Colour {
    glm::u8vec4 value{255};
    constexpr Colour() = default;
    constexpr Colour(uint32_t rgb, float alpha = 1)
        : value(rgb >> 16, rgb >> 8 & 255, rgb & 255, uint8_t(alpha * 255 + 0.5f)) {}
};

class Canvas {
public:
    explicit Canvas(Letters& letters) : letters(letters) {}

    struct Box {
        glm::vec2 at, size;
        float radius;
    };  ///< upper left corner; x right, y down
    struct Bounds {
        glm::vec2 low, high;
    };

    /// Where and how the next things are drawn.
    struct Pose {
        glm::vec2 x{1, 0}, y{0, 1}, at{0};  ///< canvas units to pixels
        float alpha = 1;
        bool grey = false;
        float sharp = 1;  ///< pixels a unit for which letters are made
        glm::vec2 operator()(glm::vec2 p) const { return at + x * p.x + y * p.y; }
    } pose;
    void clip(Bounds pixels);  ///< for all that follows, within what holds already
    void unclip(std::optional<Bounds> before);
    const std::optional<Bounds>& clip() const { return cut; }

    void begin(glm::vec2 pixels);
    void end();  ///< after the last widget
    void box(Box box, Colour top, Colour bottom, float edge = 0, Colour edgeColour = 0);
    void box(Box b, Colour colour) { box(b, colour, colour); }
    void shadow(Box box, float down, float blur, Colour colour);  ///< `blur`: twice sigma
    /// A piece of a ring, clockwise from the top; 1 is all of it, less than nothing goes the other way.
    void ring(glm::vec2 middle, float radius, float width, float share, Colour colour);
    void picture(Box box, const Texture& picture);
    struct Ink {
        Colour top, bottom;
        int outline = 0;
        Colour outlineColour = 0;
        int drop = 0;
    };  ///< `drop`: hard shadow
    void text(const std::string& text, glm::vec2 at, Font font, float size,
              const Ink& ink);  ///< `at`: left, on the base line
    float width(const std::string& text, Font font, float size);

    std::vector<Area> changes(int width, int height) const;  ///< since the last list, in pixels from below
    size_t size() const { return quads.size(); }
    size_t draws() const { return runs.size(); }

private:
    friend class CanvasDrawer;
    struct Vertex {
        glm::vec2 pos, local, half;  ///< place; the same from the box's middle; half its size
        glm::vec3 shape;             ///< radius, width of the edge, softness
        glm::vec2 mask;
        glm::u8vec4 colour, edge;
    };
    struct Quad {
        Vertex corner[4];
    };
    struct Picture {
        const Texture* picture;
        Quad quad;
    };
    struct Layer {
        std::optional<Bounds> cut;
        std::vector<Quad> boxes, letters;
        std::vector<Picture> pictures;
        std::vector<Bounds> filled;
    };
    enum class Draw { Boxes, Pictures, Letters };
    struct Run {
        size_t first, count;
        Draw kind;
        const Texture* picture;
        std::optional<Bounds> cut;
    };
    static Bounds boundsOf(const Quad& quad);
    bool outside(const Bounds& b) const;
    void add(Quad& box);
    glm::u8vec4 tint(Colour colour) const;
    void letter(const Letters::Cell& cell, glm::vec2 pen, glm::vec2 from, float units, bool whole, Colour top,
                Colour bottom, float size);

    Letters& letters;
    std::vector<Layer> layers;
    std::vector<Quad> quads, last;
    std::vector<Run> runs;
    std::optional<Bounds> cut;
    glm::vec2 pixels{0};
};

class CanvasDrawer {
public:
    CanvasDrawer();
    void draw(Canvas& canvas, const Target& screen, Area within);
    /// Puts the interface over a picture, only where one of the two has changed. Returns the pixels drawn.
    size_t show(Canvas& canvas, const Target& picture, Area changed, const Target& screen);

private:
    Program boxes{"canvas", "box"}, pictures{"canvas", "picture"}, letters{"canvas", "letter"};
    GLuint array, vertices, indices;
    size_t room = 0;
};
