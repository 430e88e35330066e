#include "engine/app/frame_pacer.h"
#include "engine/core/world.h"
#include <cmath>

int FramePacer::framesDue(double now, bool playerIsHere) {
    constexpr double earliness = 0.002;  // seconds: a display's beat wavers, and must not make frames of 0 and 2
    const int mostFrames = playerIsHere ? 12 : 150;
    if (now + earliness < due) return 0;
    double count = 1 + std::floor((now + earliness - due) / World::frameLength);
    due += count * World::frameLength;
    return count > mostFrames ? mostFrames : int(count);
}
