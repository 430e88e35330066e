#pragma once
#include "engine/draw/gl.h"
#include "engine/ui/canvas/canvas.h"

/// Puts the widgets over the picture of the scene, and only where one of the two has changed.
class ScreenDrawer {
public:
    ScreenDrawer();
    ~ScreenDrawer();
    /// `changed`: the parts of `scene` that are new. Returns those of `screen`; none when it is as it was.
    std::vector<Area> show(const Target& scene, const std::vector<Area>& changed, const Target& screen);
    bool shows(const Sprite& sprite) const;  ///< as of the last `show`
    void invalidate() { drawnSize = {}; }    ///< the next `show` draws everything

private:
    struct Uploaded {
        std::weak_ptr<Sprite> sprite;
        Texture texture;
        unsigned version = 0;
    };
    std::vector<Area> areasToDraw(const std::vector<Area>& changed, const Target& screen);
    void upload();
    void bind(const std::shared_ptr<Sprite>& sprite);
    Program& programFor(const Canvas::Run& run);
    void draw(const Target& screen, Area within);

    Canvas canvas;
    Program boxes{"canvas", "box"}, letters{"canvas", "letter"};
    Program pictures{"canvas", "picture"}, largePictures{"canvas", "picture", "#define LARGE\n"};
    Texture masks{Atlas::side, Atlas::side, nullptr, 1};
    std::unordered_map<unsigned, Uploaded> textures;  // by the id of the sprite
    GLuint array = 0, vertices = 0, indices = 0;
    size_t indexedQuads = 0;
    glm::ivec2 drawnSize{0};
};
