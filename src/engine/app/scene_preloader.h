#pragma once
#include "engine/data/picture.h"
#include "engine/space/model.h"
#include <future>

/// Reads the models of a scene and their baked light on other threads, so that the loading screen keeps moving.
/// Only the windowed game uses it: in tests and scripts a scene stands after a fixed number of frames.
class ScenePreloader {
public:
    /// For `World::preloadScene`: what share is ready? The first call for a path starts the work.
    float progress(const std::string& scenePath);

private:
    struct Loaded {
        std::shared_ptr<const Model> model;  ///< null when the file is unusable; the scene itself reports that
        std::optional<Picture> light;
    };
    static Loaded load(const std::string& modelPath);
    void begin(const std::string& scenePath);
    void handOver();

    std::string loading;
    std::vector<std::future<Loaded>> jobs;
    std::vector<std::shared_ptr<const Model>> held;  ///< until the next scene: the shelf of models keeps none alive
};
