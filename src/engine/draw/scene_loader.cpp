/*
 * Splits the preparation of a scene into steps, of which prepare tries one per call. A step that
 * returns false stays in front and is tried again next time. Another path, or a call after the
 * last step is done, makes a new plan and lets go of what the old one held.
 */
#include "engine/draw/scene_loader.h"
#include "engine/core/template.h"
#include "engine/core/world.h"
#include "engine/draw/coming_texture.h"
#include "engine/space/particles.h"
#include "engine/space/wet_floor.h"
#include <malloc.h>

float SceneLoader::prepare(const std::string& path) {
    if (steps.empty() || path != scene) plan(path);
    if (!steps.empty() && steps.front()()) {
        steps.pop_front();
        ++stepsDone;
    }
    // With 1 step done and 3 left this is 0.25; without the cast, whole numbers would give 0.
    return steps.empty() ? 1 : float(stepsDone) / (stepsDone + steps.size());
}

void SceneLoader::plan(const std::string& path) {
    scene = path;
    steps.clear();
    stepsDone = 0;
    // Has to come before the trim, which can only hand back what is already free.
    held.clear();
    malloc_trim(0);  // between scenes is the time to hand back what the renderer makes the heap keep
    for (auto& model : valuesInTemplate(path, "model"))
        if (model.find('$') == std::string::npos) planModel(model);
    // The flag is set only when there are steps, so a scene without models leaves the shaders to a
    // later one.
    if (!steps.empty() && !std::exchange(shadersReady, true)) planShaders();
}

void SceneLoader::planModel(const std::string& path) {
    // Shared by both steps: the first fills it if the model is baked, the second waits for it. An
    // empty one counts as arrived.
    auto lightmap = std::make_shared<std::optional<ComingTexture>>();
    steps.push_back([this, lightmap, path] {
        auto model = loadModel(path);
        held.insert(held.end(), {model, lightmap});
        if (model->baked()) lightmap->emplace(model->lightmap);
        return true;
    });
    steps.push_back([lightmap] { return !*lightmap || (*lightmap)->arrived(); });
}

/// A software rasteriser compiles a shader anew for each way of blending and each number of samples.
static void drawUnseen(Scenery& scenery, const Studio& studio, Node& sample) {
    sample.show();
    // Without a speck or a puddle there would be nothing to draw, and no shader would be compiled.
    if (auto particles = sample.find<Particles>()) particles->emit(1);
    if (auto floor = sample.find<WetFloor>()) floor->pour(worldPosition(&sample), 1, 1, 0);
    const Sight sight = scenery.gather(*studio.camera(), &studio);
    for (int samples : {0, 4}) {
        Target target;
        target.make(16, 16, true, samples);
        target.clear(vec4(0));
        sight.drawThings(sight.shot(target));
    }
    sample.hide();
}

void SceneLoader::planShaders() {
    // Each step holds a share, so the movers last from sample to sample and go with the last step.
    auto scenery = std::make_shared<Scenery>();
    auto studio = create<Studio>("_Fx/ShaderSamples");  // it goes with the old scene
    if (!studio) return;
    for (auto& sample : studio->node().findNode("Samples")->children())
        steps.push_back([=] {
            // The studio may have gone since the plan was made; the step then counts as done.
            if (studio) drawUnseen(*scenery, *studio, *sample);
            return true;
        });
}
