#pragma once
#include "engine/draw/mover.h"
#include "engine/space/prop.h"

/// Draws a `Place`: one texture fetch a pixel, and only the pieces before the camera. A part that the game has once
/// moved or tinted is left to a mover from then on.
class BakedPlace {
public:
    explicit BakedPlace(Place& place);

    /// Before each picture. True when the place looks different.
    bool update();
    bool keeps(const Surface& surface) const;
    bool reflects() const { return hasFloor && place->reflects; }
    mat4 mirror() const;  ///< takes a point of the world to its image in the floor

    void draw(const Shot& shot) const;
    /// The same around solids that are drawn already, which its beams of light leave alone. For that it writes no
    /// cover, and the target must have been cleared without.
    void drawAround(const Shot& shot) const;
    void drawReflected(const Shot& shot) const;  ///< the large things above the floor

    const Ref<Place> place;
    const uint64_t serial = ++made;
    Lighting light;

private:
    enum class Kind { floor, small, large, sky, glow };  ///< `small` triangles are left out of reflections
    struct Part {
        Ref<Surface> surface;
        mat4 home;  ///< in the place's frame
        bool loose = false, kept = false;
    };
    struct Piece {
        Kind kind;
        int part;
        Bounds bounds;
        uint32_t first, count;
    };

    static Kind kindOf(const std::string& part, vec3 a, vec3 b, vec3 c);
    void cutIntoPieces();
    Texture lookAround() const;
    bool disturbed(const Part& part) const;
    Program& use(const char* variant, const mat4& toScreen, float cover = 1) const;
    void drawSolid(const Shot& shot, float cover) const;
    void drawGlow(const Shot& shot) const;
    void drawPieces(const mat4& toScreen, Kind first, Kind last) const;

    static inline uint64_t made = 0;
    std::vector<Part> parts;
    std::vector<Piece> pieces;
    Mesh mesh;
    std::shared_ptr<const Texture> lightmap;
    mat4 pose{1};
    bool hasFloor = false, reflected = false;
};
