#pragma once
#include "engine/draw/gl.h"
#include "engine/space/model.h"

/// The least that a frame could cost if all of it were drawn: its triangles in one colour.
class BareLoop {
public:
    explicit BareLoop(glm::ivec2 pixels);
    void add(const Model& model, const mat4& place);  ///< what the main camera has in view of it
    void addInterface();                              ///< as it is now
    void finish();                                    ///< after the last `add`

    void draw() const;
    size_t triangles() const { return (inSpace + flat) / 3; }

private:
    Target target;
    Mesh mesh;
    std::vector<vec4> corners;  ///< on the screen
    std::vector<uint32_t> indices;
    uint32_t inSpace = 0, flat = 0;  ///< indices of models, then of widgets
};
