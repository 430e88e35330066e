#pragma once
#include "core/records.h"
#include "core/reward_data.h"
#include "engine/ui/ui.h"

/// What one of the three stars of a race pays. The slots are named "Reward1" to "Reward3".
class StarSlot : public Component {
public:
    BIND(Text, Amount);
    BIND(Image, IconImage);
    BIND(Widget, Star);
    BIND(Node, Earned);         ///< a tick at the star: it has been won. The part below is another one at each look
    BIND_OPTIONAL(Text, Tips);  ///< of the third: what it takes

    /// Fills those below `root` from `GameData::RaceRewards`, and gives them in order. None while that is not rolled.
    static RefList<StarSlot> fillAll(Node* root, const RaceLevel* level);

    void preview();
    ACTIONS(preview);

private:
    RewardData reward;
};
