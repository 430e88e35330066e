/*
 * Loads a scene's models on other threads while the caller polls for the ready share. Once all are
 * done, the polling thread itself hands them over and forgets the path, so asking for the same
 * scene again starts anew.
 */
#include "engine/app/scene_preloader.h"
#include "engine/core/template.h"
#include "engine/data/files.h"
#include "engine/draw/pictures.h"
#include <algorithm>

float ScenePreloader::progress(const std::string& scenePath) {
    if (scenePath != loading) begin(scenePath);
    // A wait of zero seconds only looks. A scene without models has no jobs and is complete at
    // once.
    size_t ready = std::ranges::count_if(
        jobs, [](auto& job) { return job.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
    if (ready < jobs.size()) return float(ready) / jobs.size();
    handOver();
    return 1;
}

void ScenePreloader::begin(const std::string& scenePath) {
    loading = scenePath;
    // Dropping a future from std::async waits for its task, so changing scenes midway blocks here
    // until the old loads end.
    jobs.clear();
    for (auto& model : valuesInTemplate(scenePath, "model"))
        jobs.push_back(std::async(std::launch::async, load, model));
}

ScenePreloader::Loaded ScenePreloader::load(const std::string& modelPath) try {
    std::string bytes;
    if (!resources().read(modelPath + ".glb", bytes)) return {};
    Loaded loaded{std::make_shared<Model>(readModel(modelPath, bytes))};
    if (loaded.model->baked() && resources().read(loaded.model->lightmap + ".png", bytes))
        loaded.light = Picture::fromPng(bytes);
    return loaded;
} catch (const std::runtime_error&) {
    return {};
}

void ScenePreloader::handOver() {
    held.clear();
    std::map<std::string, Picture> lights;
    for (auto& job : jobs) {
        Loaded loaded = job.get();
        if (loaded.model) held.push_back(shareModel(loaded.model));
        // Keyed by lightmap, so models that share one leave a single picture.
        if (loaded.light) lights[loaded.model->lightmap] = std::move(*loaded.light);
    }
    offerUnpackedPictures(std::move(lights));
    jobs.clear();
    loading.clear();
}
