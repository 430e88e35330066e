/*
 * Hands out models by path and answers questions about their nodes. A request goes first to a
 * table of weak references, then to the file's bytes and the reader; a std::runtime_error on that
 * way ends in a small pink box, so that callers get something to draw.
 */
#include "engine/space/model.h"
#include "engine/core/missing.h"
#include "engine/data/files.h"
#include "engine/space/forms.h"
#include <glm/gtc/matrix_transform.hpp>

float ModelNode::number(const std::string& key, float otherwise) const {
    auto found = numbers.find(key);
    return found == numbers.end() ? otherwise : found->second;
}

mat4 ModelNode::matrix() const { return glm::scale(glm::translate(mat4(1), at) * glm::mat4_cast(turn), scale); }

const ModelNode* Model::find(const std::string& name) const {
    for (const ModelNode& node : nodes)
        if (node.name == name) return &node;
    return nullptr;
}

// Walks up until a parent is negative. `node` must belong to this model, since its parent is an
// index into these `nodes`.
mat4 Model::matrixOf(const ModelNode& node) const {
    return node.parent < 0 ? node.matrix() : matrixOf(nodes[node.parent]) * node.matrix();
}

static Model standInFor(const std::string& path) {
    Model model{.path = path, .meshes = {meshOf(Form::box, vec3(0.5f))}, .standIn = true};
    model.meshes[0].material.colour = {1, 0, 0.6f, 1};
    model.nodes.push_back({.name = "StandIn", .mesh = 0, .meshCount = 1});
    return model;
}

static Model readOrStandIn(const std::string& path) {
    try {
        std::string bytes;
        if (!resources().read(path + ".glb", bytes)) throw std::runtime_error("no such file");
        return readModel(path, bytes);
    } catch (const std::runtime_error& error) {
        reportMissing("model", path + ".glb", error.what());
        return standInFor(path);
    }
}

std::shared_ptr<const Model> loadModel(const std::string& path) {
    // Weak, so the table keeps no model alive. Once the last holder lets go, the next request
    // reads the file again.
    static std::map<std::string, std::weak_ptr<const Model>> held;
    auto model = held[path].lock();
    if (!model) held[path] = model = std::make_shared<Model>(readOrStandIn(path));
    return model;
}
