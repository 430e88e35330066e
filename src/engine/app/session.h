#pragma once
#include "engine/app/options.h"
#include "engine/core/world.h"
#include "engine/data/files.h"

class Renderer;

/// One launch of the game: its files, its world and, if wanted, its renderer.
class Session {
public:
    /// Without a save folder in the options, what is saved stays in memory.
    explicit Session(const Options& options);
    ~Session();

    Renderer& startDrawing();  ///< needs a `Window` that outlives the session
    Renderer* renderer() const { return drawing.get(); }

private:
    glm::ivec2 size;
    ShippedFiles shipped;
    std::unique_ptr<Files> saved;
    std::unique_ptr<Renderer> drawing;
    std::unique_ptr<World> game;
};
