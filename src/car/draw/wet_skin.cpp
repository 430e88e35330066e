/*
 * Hands the car's shader two textures: the film's amounts of water, and a ripple picture made once
 * for all skins. The constructor uploads both, `follow` renews the amounts and the flow, and
 * `apply` passes them on. So `follow` comes before `apply` whenever the film has changed.
 */
#include "car/draw/wet_skin.h"
#include "car/model/pattern.h"

/// Red: where suds stay longest. Green: where water does. Blue and cover: how the water's surface leans.
static const Picture& ripplePicture() {
    static const Picture made = [] {
        constexpr int side = 128;
        const Pattern& pattern = Pattern::shared();
        Picture picture{side, side};
        for (int y = 0; y < side; y++)
            for (int x = 0; x < side; x++) {
                const vec2 place = vec2(x, y) / float(side);
                const float cloud = pattern.cloud(place * 2.f), grain = pattern.grain(place);
                const vec4 ripple(0.6f * cloud + 0.4f * grain, 0.4f * cloud + 0.6f * grain, grain,
                                  pattern.cloud(place * 3.f));
                picture.pixels.emplace_back(ripple * 255.f);
            }
        return picture;
    }();
    return made;
}

WetSkin::WetSkin(const WaterFilm& film) : amounts(film.picture()), ripples(ripplePicture()) {
    // glTexParameteri acts on the texture that is bound, so the binding comes first.
    ripples.bind(0);
    for (GLenum along : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, along, GL_REPEAT);
}

void WetSkin::follow(const WaterFilm& film) {
    constexpr double flowASecond = 0.22;
    amounts.replace(film.picture().pixels.data());
    // The fraction is taken in double, before narrowing, so it stays fine after hours: 10 s gives
    // 2.2, hence 0.2.
    flowed = float(glm::fract(film.time() * flowASecond));
}

void WetSkin::apply(Program& program) const {
    program.set("uWater", 2);
    program.set("uRipples", 3);
    program.set("uFlowed", flowed);
    amounts.bind(2);
    ripples.bind(3);
}
