/*
 * Builds a model's parts as nodes below the prop. `onBuild` first looks up which parts the
 * template has written, then `nodeFor` makes or adopts a node for each and fits its surface or
 * camera; `loaded` stops a second build.
 */
#include "engine/space/prop.h"
#include "engine/space/camera.h"

COMPONENT(Prop);
COMPONENT(Place);

Ref<Prop> Prop::create(const std::string& model, Node* parent) {
    auto node = parent->addChild(model.substr(model.rfind('/') + 1));
    node->hide();
    auto prop = node->add<Prop>();
    prop->model = model;
    prop->onBuild();
    node->show();
    return prop;
}

void Prop::onBuild() {
    if (loaded) return;
    loaded = loadModel(model);
    // All names are looked up before any node is made, so that a new node is not mistaken for a
    // written one.
    std::vector<Node*> nodes;
    for (const ModelNode& part : loaded->nodes) {
        auto written = part.name == node().name ? nullptr : node().findNode(part.name);
        nodes.push_back(written);
    }
    for (size_t i = 0; i < nodes.size(); ++i) {
        const ModelNode& part = loaded->nodes[i];
        // A parent must come before its children in the file, as its node is read from the part of
        // the list already settled.
        nodes[i] = nodeFor(part, part.parent < 0 ? node() : *nodes[part.parent], nodes[i]);
    }
}

/// A pose that the template gives counts from the part's place in the model.
Node* Prop::nodeFor(const ModelNode& part, Node& parent, Node* written) {
    Node* made = written ? written : parent.addChild(part.name).get();
    if (made->parent() != &parent) made->setParent(&parent);
    made->position += part.at;
    made->angles = anglesOf(part.turn * turnOf(made->angles));
    made->scale *= part.scale;
    if (part.meshCount) {
        auto surface = made->find<Surface>() ? made->find<Surface>() : made->add<Surface>();
        surface->model = loaded;
        // Points into the model, which `surface->model` keeps alive.
        surface->part = &part;
        surface->prop = this;
        surface->shapes.resize(loaded->meshes[part.mesh].shapes.size());
    }
    if (part.number("fov") > 0 || part.number("size") > 0) {
        auto camera = made->find<Camera>();
        if (!camera) (camera = made->add<Camera>())->enabled = false;
        camera->fov = part.number("fov", camera->fov);
        camera->size = part.number("size");
    }
    return made;
}
