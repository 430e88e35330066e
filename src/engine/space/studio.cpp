#include "engine/space/studio.h"

COMPONENT(Studio);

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
