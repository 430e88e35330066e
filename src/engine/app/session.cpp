/*
 * Builds one launch in a fixed order: files, world, device services, then the interface with its
 * screen size. The files are put in use before the installation id is looked up among the saved
 * ones. Drawing is added separately, on request.
 */
#include "engine/app/session.h"
#include "engine/data/save_folder.h"
#include "engine/device/display.h"
#include "engine/device/http.h"
#include "engine/device/services.h"
#include "engine/draw/renderer.h"
#include "engine/engine.h"
#include <random>

static std::unique_ptr<Files> savedFilesIn(const std::string& folder) {
    if (folder.empty()) return std::make_unique<MemoryFiles>();
    return std::make_unique<SaveFolder>(folder);
}

/// Drawn once and kept beside the saves, so that it tells nothing of the machine.
static std::string installationId() {
    const std::string file = "device-id";
    std::string id;
    if (savedFiles().read(file, id) && !id.empty()) return id;
    // Sixteen digits, 32 times. The random device ignores the seed option, so equal seeds do not
    // give equal ids.
    std::random_device chance;
    while (id.size() < 32) id += "0123456789abcdef"[chance() % 16];
    savedFiles().write(file, id);
    return id;
}

Session::Session(const Options& options) : size(options.size), saved(savedFilesIn(options.saveFolder)) {
    useFiles(shipped, *saved);
    game = std::make_unique<World>();
    game->random = Random(options.seed.value_or(1));
    if (!options.language.empty()) deviceServices().setLocale(options.language);
    deviceServices().saveFolder = options.saveFolder;
    deviceServices().cloudFolder = options.cloudFolder;
    if (!options.saveFolder.empty()) deviceServices().uniqueId = installationId();
    ui::start();
    ui::setScreen(size);
}

// Runs before the members are destroyed, so the world, the renderer and the files still exist
// while requests are finished.
Session::~Session() { http().finish(); }

Renderer& Session::startDrawing() {
    drawing = std::make_unique<Renderer>(size.x, size.y);
    Display::capture = [this] { return drawing->capture(); };
    return *drawing;
}
