/*
 * Three independent helpers decide when a picture is due, when a finished one is shown, and how
 * large a moving view is drawn. The first counts frames of logic, while the other two work from
 * measured seconds. Each keeps its own short memory, so its answers depend on the calls before.
 */
#include "engine/app/picture_pacer.h"
#include "engine/core/world.h"
#include <algorithm>

namespace {
constexpr int framesAfterStir = 240, framesAfterLargeChange = 90;
constexpr double framesPerPictureAtRest = 3;
constexpr float scales[] = {1, 3 / 4.f, 2 / 3.f, 1 / 2.f};
}

PicturePacer::PicturePacer(int picturesPerSecond) : framesPerPicture(1 / (World::frameLength * picturesPerSecond)) {
    stir();
}

void PicturePacer::stir() { livelyFor = framesAfterStir; }

bool PicturePacer::due(int newFrames) {
    const double apart = livelyFor > 0 ? framesPerPicture : std::max(framesPerPicture, framesPerPictureAtRest);
    livelyFor = std::max(livelyFor - newFrames, 0);
    sinceLargeChange = std::min(sinceLargeChange + newFrames, framesAfterStir);
    framesUnshown += newFrames;
    if (framesUnshown + Clocks::slack < apart) return false;
    // The remainder carries over: at 1.5 frames a picture, frames 2 and 3 are both due. The cap of
    // 1 keeps a long hitch from causing a burst.
    framesUnshown = std::min(framesUnshown - apart, 1.0);
    return true;
}

void PicturePacer::noteChange(float share) {
    constexpr float large = 0.25f;
    constexpr int pause = 20;  // frames
    // Each large change restarts the count, so changes at most 20 frames apart never renew the
    // lively time.
    if (share >= large && std::exchange(sinceLargeChange, 0) > pause)
        livelyFor = std::max(livelyFor, framesAfterLargeChange);
}

double ShowingPace::showAfter(double ready) {
    constexpr double forgotten = 5e-5;                   // seconds a picture, which no eye sees
    constexpr double latest = World::frameLength * 0.8;  // showing takes time too, and the next frame must begin
    // Rises at once with a slow picture, then sinks by at most 0.00005 seconds a picture.
    slowest = std::clamp(ready, slowest - forgotten, latest);
    return std::max(slowest, ready);
}

float ViewScaler::scale() const { return scales[taken.size()]; }

/// Half the size is plainly coarse, and better only than fewer than thirty pictures a second.
double ViewScaler::limitOf(size_t step) const {
    return step + 2 == std::size(scales) ? std::max(budget, 1 / 30.0) : budget;
}

void ViewScaler::notePicture(double seconds) {
    constexpr size_t judgedTogether = 12;  // by their middle, so that no single hitch counts
    constexpr double reserve = 0.9;
    latest.push_back(seconds);
    if (latest.size() < judgedTogether) return;
    std::ranges::sort(latest);
    const double usual = latest[latest.size() / 2];
    latest.clear();

    // Measured once, on the first batch after a step. From 20 ms down to 16 ms gives 1.25, so with
    // a limit of 16.7 ms the step is undone only below about 12 ms.
    if (!taken.empty() && taken.back().dearer == 0)
        taken.back().dearer = std::clamp(taken.back().cause / usual, 1.0, 1.6);
    if (usual > limitOf(taken.size()) && taken.size() + 1 < std::size(scales)) taken.push_back({usual});
    else if (!taken.empty() && usual * taken.back().dearer < reserve * limitOf(taken.size() - 1)) taken.pop_back();
}
