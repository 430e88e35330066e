#pragma once
#include "engine/engine.h"

/// `<Reward.Party/>`: a burst of confetti from its middle, then papers and sparkles that go on fluttering.
class Celebration : public Component {
public:
    BIND(Widget, Flutter);
    BIND(Node, Bursts);

    void play();
    bool playing() const { return Bursts->shown(); }
};

/// `<Reward.Streaks/>`: its upper half flies leftwards and the lower one rightwards, without end.
class CrossingStreaks : public Component {
public:
    void onCreate() override;
};
