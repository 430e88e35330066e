#pragma once
#include <vector>

class Race;

namespace Rundo {
/// How far the bar beside the road shows each car. True to scale a close field would hide behind one dot, so all who
/// follow the leader are shown further back than they are. Nobody is at the flag before he gets there, and whoever
/// drives on moves on, however the gaps change.
class ShownProgress {
public:
    std::vector<float> percents;  ///< in the order of the race's cars

    void update(const Race& race);

private:
    std::vector<float> driven;  ///< percents, at the last update
};
}
