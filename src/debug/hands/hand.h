#pragma once
#include "engine/script/player.h"
#include "repair/tool.h"

/// A scripted player's finger on a repair tool. It makes real touches, at the pace that the script asks for.
/// Points are screen positions, as pointers and cameras have them: canvas units from the lower left corner.
/// Every call that plays frames leaves the tool's function for good once the operation is done or the time is up, so
/// that function may loop without a care.
class Hand {
public:
    struct Pace {
        float speed = 1;        ///< divides the time of every move
        float wobble = 0;       ///< canvas units by which the finger strays on its way; a move's end is exact
        int framesPerMove = 1;  ///< 3: as on a machine that shows 20 pictures a second
    };
    struct LetsGo {};  ///< thrown to leave the tool's function

    Hand(ScriptPlayer& player, Pace pace, std::function<bool()> done) : player(player), pace(pace), done(done) {}

    void press(vec2 point);
    void moveTo(vec2 point, float seconds);  ///< the time of a player of ordinary speed
    /// Around a middle from where the finger is; positive turns go clockwise.
    void circle(vec2 middle, float turns, float seconds);
    void release();  ///< nothing when the finger is up
    void tap(vec2 point);

    void wait(float seconds);  ///< whatever the pace; the finger stays as it is
    void waitUntil(const std::function<bool()>& condition);

    static vec2 at(vec3 worldPoint);
    static std::optional<vec2> key(const std::string& name);  ///< where a finger gets to that widget, if it does now
    static vec2 middle() { return ui::screen().size / 2.0f; }
    vec2 position() const { return finger; }

    ScriptPlayer& player;
    const Pace pace;

private:
    void follow(float seconds, const std::function<vec2(float share)>& way);
    void frame();

    std::function<bool()> done;
    // A script may stop a hand in the middle of a stroke, for a picture; the next one takes over.
    static inline ClassWide<vec2> finger{vec2(0)};
    static inline ClassWide<bool> down{false};
};

/// Teaches the scripted player one tool. The function is called again and again, with the finger up, from the tool's
/// creation until its operation is done: it may look at the tool, make one stroke and return.
///     const ToolHand<ComOpeBaseIgnition> ignition(OpeType::Ignition, [](ComOpeBaseIgnition& tool, Hand& hand) { … });
struct AnyToolHand {
    using Play = std::function<void(ComOpeBase&, Hand&)>;
    AnyToolHand(OpeType type, Play play);
    static const Play& of(OpeType type);  ///< fails the script when there is none
};

template<class Tool> struct ToolHand : AnyToolHand {
    ToolHand(OpeType type, std::function<void(Tool&, Hand&)> play)
        : AnyToolHand(type, [play](ComOpeBase& tool, Hand& hand) { play(dynamic_cast<Tool&>(tool), hand); }) {}
};
