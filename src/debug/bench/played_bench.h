#pragma once
#include "engine/app/session.h"
#include "engine/device/window.h"
#include "engine/draw/renderer.h"
#include "engine/draw/scene_loader.h"
#include "engine/script/player.h"
#include <map>

/// Plays scripts in the real game, draws every frame as the window does, and sorts what the frames cost by phase.
class PlayedBench : public ScriptStage {
public:
    explicit PlayedBench(const Options& options);

protected:
    virtual std::string phaseNow() const = 0;  ///< of the frame that is about to be played; empty: it does not count
    void play(const std::string& lines);
    void printCosts();

private:
    DateTime& clockAtLaunch() override { return clock; }
    void playFrame() override;

    Window window{Window::OffScreen()};
    Session session;
    Renderer& renderer;
    SceneLoader loader;
    DateTime clock;
    std::map<std::string, std::vector<double>> costs;
};
