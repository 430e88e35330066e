#include "engine/engine.h"

namespace {
/// Tokens that spring up from its middle, tumble and fade: money that leaves the player.
class TokenBurst : public Widget {
public:
    SETTING(std::string, token, "cash");
    SETTING(int, count, 9);
    SETTING(float, lasts, 0.9f);    ///< seconds
    SETTING(float, speed, 620);     ///< units a second, at most
    SETTING(float, gravity, 1500);  ///< units a second, each second

    void onFirstFrame() override {
        for (int made = 0; made < count; ++made)
            toss(create<Widget>("_Kit/Token", &node(), {{"is", token}, {"w", "56"}}));
    }

private:
    void toss(Widget* piece) {
        auto& random = world().random;
        vec2 launch = vec2(random.between(-0.45f, 0.45f), random.between(0.55f, 1)) * speed;
        float spin = random.between(-360, 360);
        tween(piece, 0, lasts, lasts, Ease::linear, [=, this](float time) {
            piece->node().position = vec3(launch * time - vec2(0, gravity * time * time / 2), 0);
            piece->node().angles.z = spin * time;
        });
        fadeTo(piece, 0, lasts, Ease::cubicIn);
    }
};
COMPONENT(TokenBurst);
}
