#pragma once
#include "engine/ui/canvas/atlas.h"
#include "engine/ui/canvas/colour.h"
#include "engine/ui/canvas/sprite.h"
#include <array>
#include <glm/vec3.hpp>
#include <optional>
#include <span>
#include <utility>

/// One character at its place.
struct Letter {
    char32_t code = 0;
    Glyph glyph;
    float size = 0;
    glm::vec2 pen{0};  ///< left end of its base line, y down
    int line = 0;
    bool shown = true;
    std::optional<Colour> left, right;  ///< of its two edges, in place of the ink
    std::shared_ptr<Sprite> picture;    ///< in place of the glyph

    float width() const { return glyph.advance * size; }
};

/// Where a partly filled thing begins. The round ones start at the top.
enum class FillFrom { left, right, top, bottom, clockwise, anticlockwise };
struct Fill {
    float share = 1;
    FillFrom from = FillFrom::left;
};

/// The interface as one list of quads: boxes (with rings and shadows), pictures and letters. It is plain data; only
/// `ScreenDrawer` knows the graphics card. Things that do not cover one another share a draw, so a whole page takes
/// few. Comparing the list with the last one tells which parts of the screen have to be drawn again.
class Canvas {
public:
    struct Box {
        glm::vec2 at, size;  ///< `at`: upper left corner; x right, y down
        float radius = 0;
    };
    struct Bounds {
        glm::vec2 low, high;
        bool overlaps(const Bounds& other) const;
        Bounds within(const Bounds& other) const;
    };
    /// Where and how the next things are drawn.
    struct Pose {
        glm::vec2 x{1, 0}, y{0, 1}, at{0};  ///< own units to pixels
        glm::vec4 tint{1};                  ///< multiplies colour and cover
        bool grey = false;
        float sharp = 1;  ///< pixels a unit for which letters are made
        glm::vec2 operator()(glm::vec2 point) const { return at + x * point.x + y * point.y; }
        std::optional<glm::vec2> back(glm::vec2 point) const;  ///< none while it is shrunk to nothing
        Pose turned(glm::vec2 origin, float degrees) const;    ///< clockwise
        Bounds around(glm::vec2 low, glm::vec2 high) const;
    };
    struct Ink {
        Colour top, bottom;
        int outline = 0;
        Colour outlineColour = 0;
        int drop = 0;  ///< of a hard shadow
    };
    struct Cut {
        glm::vec2 low{0}, high{1};  ///< the part of a picture that is shown, in shares from its upper left corner
    };

    Pose pose;

    void begin(glm::vec2 pixels);
    void clip(Bounds pixels);  ///< for all that follows
    const Bounds& clip() const { return layers.back().clip; }
    void box(Box box, Colour top, Colour bottom, float edge = 0, Colour edgeColour = 0, Fill fill = {});
    void box(Box plain, Colour colour) { box(plain, colour, colour); }
    void shadow(Box box, float down, float blur, Colour colour);  ///< `blur`: twice sigma
    /// A piece of a ring, clockwise from the top; 1 is all of it, less than nothing goes the other way.
    void ring(glm::vec2 middle, float radius, float width, float share, Colour colour);
    void veil(glm::vec2 size, Colour colour, glm::vec2 hole, float radius, float softness);
    void picture(Box box, const std::shared_ptr<Sprite>& sprite, Cut cut, Fill fill, Colour top, Colour bottom);
    void write(std::span<const Letter> letters, const Ink& ink);
    void end();

    struct Vertex {
        glm::vec2 pixel, local, half;  ///< `local`: from the box's middle; `half`: of its size
        glm::vec3 shape;  ///< radius, edge, softness; of a picture: radius, 1 for grey, step between samples
        glm::vec2 texel;
        glm::u8vec4 colour, edge;
    };
    using Quad = std::array<Vertex, 4>;
    enum class Kind { boxes, pictures, letters };
    struct Run {
        size_t first, count;
        Kind kind;
        std::shared_ptr<Sprite> sprite;
        Bounds clip;
    };
    const std::vector<Quad>& quads() const { return now.quads; }
    const std::vector<Run>& runs() const { return draws; }
    std::vector<Bounds> changes() const;  ///< since the list before, in pixels

    Atlas atlas;

private:
    /// Boxes lie below pictures, pictures below letters. What would break this order starts the next layer.
    struct Layer {
        Bounds clip;
        std::vector<Quad> boxes, letters;
        std::vector<std::pair<std::shared_ptr<Sprite>, Quad>> pictures;
        std::vector<Bounds> underPictures, underLetters;
    };
    struct List {
        std::vector<Quad> quads;
        std::vector<uint64_t> stamps;  // for each quad, all else that decides its pixels
    };
    glm::u8vec4 tinted(Colour colour) const;
    void addBox(Quad quad);
    void addLetter(const Letter& letter, int outline, int drop, const Ink& ink);
    void addRun(Kind kind, std::span<const Quad> quads, const std::shared_ptr<Sprite>& sprite, const Bounds& clip);

    std::vector<Layer> layers;
    List now, before;
    std::vector<Run> draws;
};
