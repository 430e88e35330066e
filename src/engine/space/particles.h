#pragma once
#include "engine/core/random.h"
#include "engine/space/bounds.h"
#include "engine/space/tint.h"
#include "engine/space/visible.h"

/// "2", or "1 3" for anything between.
struct Range {
    float least = 0, most = 0;
    float draw(Random& random) const { return random.between(least, most); }
};
bool fromText(const std::string& text, Range& value);

/// Throws small pictures along its node's +z. The ready-made ones are in res/_Fx. Lengths are metres and grow with the
/// node's scale. A particle's whole flight follows from its start, so nothing is worked out unless it is drawn.
class Particles : public Visible {
public:
    SETTING(bool, plays, true);  ///< whenever it is shown; false: only after `play`
    SETTING(float, rate);        ///< particles a second
    SETTING(int, burst);         ///< particles at once, when it starts
    SETTING(float, duration);    ///< seconds until it stops by itself; 0: never, if it has a rate
    SETTING(bool, loops);        ///< starts anew after `duration`
    SETTING(bool, destroys);     ///< its node, when it has played and all below it are gone too
    SETTING(bool, local);        ///< particles go along with the node, instead of staying behind in the world

    SETTING(Range, life, Range{1, 1});  ///< seconds
    SETTING(vec3, area);                ///< they start anywhere in a box of this size
    SETTING(Range, speed);
    SETTING(float, spread);   ///< degrees from +z at most; 180: all round
    SETTING(float, gravity);  ///< downwards; less than nothing rises
    SETTING(float, drag);     ///< how fast the air slows them, per second

    SETTING(std::string, picture, "spot");  ///< a drawn one (docs/space.md) or a path
    SETTING(Blend, blend, Blend::cover);
    SETTING(std::vector<Tint>, colours);  ///< each particle takes one
    SETTING(Tint, colour);                ///< multiplies that, at its start: for code that knows the paint
    SETTING(Range, size, Range{0.1f, 0.1f});
    SETTING(float, grows, 1);       ///< size at the end of its life, as a multiple
    SETTING(float, fadeIn);         ///< share of its life
    SETTING(float, fadeOut, 0.4f);  ///< the same
    SETTING(float, spin);           ///< degrees a second at most, either way
    SETTING(float, tumble);         ///< turns a second at most about its own axis, like paper or a coin
    SETTING(float, stretch);        ///< seconds of its way over which it is drawn out, like a drop or a spark

    void play();
    void stop() { running = false; }  ///< what is in the air lives on
    void clear();
    void emit(int count);  ///< at once, whether it plays or not
    bool emitting() const { return running; }
    bool playing() const { return running || !flying.empty(); }

    /// One particle at this moment: in the world, or in the frame of the `ParticleLayer` above.
    struct Speck {
        vec3 position, velocity;
        vec2 size;
        float angle;  ///< radians
        vec4 colour;
    };
    std::vector<Speck> specks() const;  ///< oldest first

    bool overInterface() const { return layer; }

    void onShow() override;
    void onLateFrame() override;
    void onHide() override { clear(); }

private:
    struct Start {
        vec3 position, velocity;
        vec4 colour;
        double time;
        float life, size, gravity, angle, spin, tumble;
    };
    mat4 frame() const;  ///< from the node's frame to that of the specks
    mat4 source() const { return local ? mat4(1) : frame(); }
    void add(const mat4& from, float age);
    void stream(const mat4& from);

    Ref<Node> layer;
    std::vector<Start> flying;
    Random random{serial};  ///< of its own: what is only seen must not change the game's luck
    std::optional<vec3> lastSource;
    float played = 0, owed = 0;
    bool running = false, burstDue = false, hasPlayed = false;
};

/// All particles on and below a node.
void playParticles(Node* node);
void stopParticles(Node* node);
