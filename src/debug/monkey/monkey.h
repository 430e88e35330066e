#pragma once
#include "engine/core/random.h"
#include "engine/script/player.h"
#include <set>

/// Something that holds whatever a player does. It answers with what is wrong, or with nothing.
///     static const MonkeyRule noDebts(MonkeyRule::always, [] { return cash() < 0 ? "the cash is negative" : ""; });
struct MonkeyRule {
    enum When {
        always,  ///< after every act
        atRest   ///< back in the yard with all popups closed; it gets some seconds to come true
    };
    using Check = std::function<std::string()>;

    MonkeyRule(When when, Check check);
    static std::string firstBroken(When when);
};

/// Taps, drags and presses the back key at random, and after each round brings the game to rest in the yard. A broken
/// rule, a fault or a screen without a way out fails the script. The same seed after the same lines does the same.
class Monkey {
public:
    Monkey(ScriptPlayer& player, int seed) : player(player), chance(seed) {}

    void playRound(int acts);
    void comeToRest();

    std::set<std::string> screensSeen;  ///< scenes and popups

private:
    void act();
    void drag();
    void tapWithTwoFingers();
    void pause();
    void checkRules();
    void leaveScreen(int attempt);
    vec2 anyPoint();
    vec2 anyKey();  ///< any point, while no key is within reach

    ScriptPlayer& player;
    Random chance;              ///< its own, so that the game's draws do not depend on the monkey's
    double lastTouchable = -1;  ///< real time
};
