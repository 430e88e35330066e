#include "engine/app/session.h"
#include "engine/data/save_folder.h"
#include "engine/device/display.h"
#include "engine/device/services.h"
#include "engine/draw/renderer.h"
#include "engine/engine.h"

static std::unique_ptr<Files> savedFilesIn(const std::string& folder) {
    if (folder.empty()) return std::make_unique<MemoryFiles>();
    return std::make_unique<SaveFolder>(folder);
}

Session::Session(const Options& options) : size(options.size), saved(savedFilesIn(options.saveFolder)) {
    useFiles(shipped, *saved);
    game = std::make_unique<World>();
    game->random = Random(options.seed.value_or(1));
    if (!options.language.empty()) deviceServices().setLocale(options.language);
    ui::start();
    ui::setScreen(size);
}

Session::~Session() = default;

Renderer& Session::startDrawing() {
    drawing = std::make_unique<Renderer>(size.x, size.y);
    Display::capture = [this] { return drawing->capture(); };
    return *drawing;
}
