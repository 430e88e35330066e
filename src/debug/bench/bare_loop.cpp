/*
 * Turns the triangles in view into one mesh of finished screen positions, so that drawing it again
 * costs no work per model or widget. Models go in first, then the interface, then `finish` uploads
 * both, and `draw` may be repeated. `inSpace` marks where the models end, so a model added after
 * the interface would put widgets among the solid triangles.
 */
#include "debug/bench/bare_loop.h"
#include "engine/space/camera.h"
#include "engine/ui/screen.h"

BareLoop::BareLoop(glm::ivec2 pixels) { target.make(pixels.x, pixels.y, true); }

void BareLoop::add(const Model& model, const mat4& place) {
    const mat4 toScreen = Camera::main()->now().matrix(float(target.width) / target.height) * place;
    for (const ModelNode& node : model.nodes)
        for (int i = 0; i < node.meshCount; ++i) {
            const ModelMesh& from = model.meshes[node.mesh + i];
            const mat4 matrix = toScreen * model.matrixOf(node);
            const auto first = uint32_t(corners.size());
            for (vec3 point : from.pos) corners.push_back(matrix * vec4(point, 1));
            for (size_t corner = 0; corner < from.index.size(); corner += 3) {
                Bounds triangle;
                for (int k = 0; k < 3; ++k) triangle.add(from.pos[from.index[corner + k]]);
                // A triangle out of view adds no indices, though its corners stay in the buffer.
                for (int k = 0; k < 3 && triangle.inView(matrix); ++k)
                    indices.push_back(first + from.index[corner + k]);
            }
        }
    inSpace = uint32_t(indices.size());
}

void BareLoop::addInterface() {
    const vec2 pixels(target.width, target.height);
    Canvas canvas;
    canvas.begin(pixels);
    ui::draw(canvas);
    canvas.end();
    for (const Canvas::Quad& quad : canvas.quads()) {
        // The size is read before the quad's corners go in: with 8 corners held, the two triangles
        // are 8, 9, 10 and 10, 9, 11.
        for (uint32_t corner : {0, 1, 2, 2, 1, 3}) indices.push_back(uint32_t(corners.size()) + corner);
        for (auto& vertex : quad) corners.emplace_back(vertex.pixel / pixels * 2.f - 1.f, 0, 1);
    }
    flat = uint32_t(indices.size()) - inSpace;
}

void BareLoop::finish() {
    mesh.make(corners.data(), corners.size() * sizeof(vec4), sizeof(vec4), {{4, GL_FLOAT, false}}, indices);
}

void BareLoop::draw() const {
    target.clear(vec4(0));
    Program::shared("bare", "bare").use();
    useBlend(Blend::solid);
    glEnable(GL_DEPTH_TEST);
    glEnable(GL_CULL_FACE);
    mesh.draw(0, inSpace);
    // Widgets all lie at depth 0 and must cover each other in the order they were added.
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    mesh.draw(inSpace, flat);
}
