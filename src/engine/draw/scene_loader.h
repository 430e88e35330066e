#pragma once
#include "engine/draw/scenery.h"
#include <deque>

/// Gets ready what a scene's template names while the old scene or a loading screen still moves: its models, their
/// light maps (unpacked on another thread) and, once, the shaders that would otherwise stall a tool's first frame.
class SceneLoader {
public:
    /// For `World::preloadScene`: does a small step, and tells what share is done.
    float prepare(const std::string& path);

private:
    void plan(const std::string& path);
    void planModel(const std::string& path);
    void planShaders();

    std::string scene;
    std::deque<std::function<bool()>> steps;  ///< each tells whether it is done
    size_t stepsDone = 0;
    std::vector<std::shared_ptr<const void>> held;  ///< until the next scene, which by then holds them itself
    bool shadersReady = false;
};
