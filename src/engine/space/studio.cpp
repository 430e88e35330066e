/*
 * Gives a studio's live sprite a path made from its id, finds the studio around a node, and hands
 * photographs to the renderer's function.
 */
#include "engine/space/studio.h"

COMPONENT(Studio);

static std::string pathOf(const Sprite& sprite) { return "studio:" + std::to_string(sprite.id); }

Studio::~Studio() {
    if (live) sprites::name(pathOf(*live), nullptr);
}

std::string Studio::sprite() {
    if (!live) {
        live = std::make_shared<Sprite>(int(pixels.x), int(pixels.y));
        sprites::name(pathOf(*live), live);
    }
    return pathOf(*live);
}

// Climbs from the node, so the nearest of nested studios wins, and `camera` passes over those that
// belong to an inner one.
Studio* Studio::around(const Node& node) {
    if (all().empty()) return nullptr;
    for (const Node* above = &node; above; above = above->parent())
        for (Studio* studio : all())
            if (&studio->node() == above) return studio;
    return nullptr;
}

Ref<Camera> Studio::camera() const {
    for (Camera* camera : Camera::all())
        if (camera->enabled && camera->active() && around(camera->node()) == this) return camera;
    return nullptr;
}

std::optional<Picture> Studio::photograph() const {
    if (!photographer || !camera()) return {};
    return photographer(*this);
}
