/// Model files (.glb) in the game's frame. The files are right-handed, so x changes its sign when they are read; seen
/// through a left-handed camera the front of a triangle stays counter-clockwise and no index has to be turned.
#pragma once
#include "engine/space/bounds.h"
#include "engine/space/tint.h"
#include <glm/gtc/quaternion.hpp>
#include <glm/gtc/type_precision.hpp>
#include <map>
#include <memory>
#include <string>
#include <vector>

struct Material {
    std::string name;
    vec4 colour{1};       ///< linear, and its cover
    float gloss = 0;      ///< 0 dull, 0.5 paint, 1 chrome
    bool shines = false;  ///< needs no light
    bool twoSided = false;
    Blend blend = Blend::solid;
    std::string picture;  ///< path without ending; empty: none
};

/// Triangles of one material. `colour` and `uv` are always as long as `pos`; so is `nor`, except in baked models.
struct ModelMesh {
    /// A shape key: differences to the resting shape.
    struct Shape {
        std::string name;
        std::vector<vec3> pos, nor;
    };

    std::string name;
    Material material;
    std::vector<vec3> pos, nor;
    std::vector<vec2> uv;
    std::vector<glm::u8vec4> colour;  ///< linear; in baked models display values, to be multiplied by 1.6
    std::vector<uint32_t> index;
    std::vector<Shape> shapes;
    Bounds bounds;
};

struct ModelNode {
    std::string name;
    int parent = -1;
    int mesh = -1, meshCount = 0;  ///< its meshes follow one another, one for each material
    vec3 at{0}, scale{1};
    glm::quat turn{1, 0, 0, 0};
    std::map<std::string, float> numbers;  ///< what the artist noted on it: "fov", "size", "order", "width"

    float number(const std::string& key, float otherwise = 0) const;
    mat4 matrix() const;  ///< to its parent's frame
};

/// Light for things that move about in a baked place.
struct Probe {
    vec3 cube[6]{};  ///< from +x -x +y -y +z -z, linear
    vec3 lift{0}, sunTowards{0, -1, 0}, sunLight{0};
};

struct Model {
    std::string path;
    std::vector<ModelMesh> meshes;
    std::vector<ModelNode> nodes;  ///< parents first
    std::optional<Probe> probe;
    std::string lightmap;  ///< path without ending; empty unless the light is baked
    bool standIn = false;  ///< the file was missing or damaged: this is a pink box

    bool baked() const { return !lightmap.empty(); }
    const ModelNode* find(const std::string& name) const;
    mat4 matrixOf(const ModelNode& node) const;  ///< to the model's frame
};

/// `path` has no ending. A model is read once and shared for as long as anybody holds it. Never null: a file that is
/// missing or damaged is reported once and gives a stand-in.
std::shared_ptr<const Model> loadModel(const std::string& path);

/// Throws std::runtime_error, which says what is wrong with the bytes.
Model readModel(const std::string& path, const std::string& bytes);
