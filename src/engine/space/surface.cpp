/*
 * Works out what a surface shows, its shape weights and its colour, and builds simple forms as
 * models of one mesh and one node.
 */
#include "engine/space/surface.h"
#include "engine/core/log.h"
#include "engine/space/prop.h"

COMPONENT(Surface);
COMPONENT(Shape);

void Surface::setShape(const std::string& name, float weight) {
    // `shapes` holds the weights in the order of the mesh's shape keys.
    for (size_t i = 0; i < shapes.size(); ++i)
        if (model->meshes[part->mesh].shapes[i].name == name) {
            shapes[i] = weight;
            return;
        }
    logs::error(node().name + " has no shape key " + name);
}

vec4 Surface::shownColour() const {
    // Alphas multiply: 0.5 here and 0.5 on the prop show 0.25.
    vec4 own = colour * vec4(1, 1, 1, alpha);
    return prop ? own * prop->colour * vec4(1, 1, 1, prop->alpha) : own;
}

void Shape::onBuild() {
    if (model) return;
    auto made = std::make_shared<Model>(Model{.meshes = {meshOf(form, size)}, .nodes = {{.mesh = 0, .meshCount = 1}}});
    made->meshes[0].material.shines = shines;
    made->meshes[0].material.gloss = gloss;
    part = &made->nodes[0];
    model = std::move(made);
}

Tween fadeTo(Surface* surface, float alpha, float seconds, Ease ease) {
    // The start is read at the call, not after a delay.
    return tween(surface, surface->alpha, alpha, seconds, ease, [surface](float value) { surface->alpha = value; });
}
