/*
 * Starts particles and works out where they are at any moment. `play` only sets flags; the late
 * step then drops the dead, throws the burst and feeds the stream, both through `add`, which
 * stores how a particle starts. `specks` derives place, speed, size and cover from that start and
 * the game clock, and changes nothing.
 */
#include "engine/space/particles.h"
#include "engine/core/world.h"
#include "engine/space/particle_layer.h"
#include "engine/space/pose.h"
#include <algorithm>
#include <glm/gtc/constants.hpp>
#include <utility>

COMPONENT(Particles);

bool fromText(const std::string& text, Range& value) {
    vec2 ends;
    if (fromText(text, ends.x)) ends.y = ends.x;
    else if (!fromText(text, ends)) return false;
    value = {ends.x, ends.y};
    return true;
}

void Particles::onShow() {
    auto above = node().findAbove<ParticleLayer>();
    layer = above ? &above->node() : nullptr;
    auto whole = node().parent()->find<Particles>();  // a part of an effect waits as that does
    if (plays && (!whole || whole->plays)) play();
}

void Particles::play() {
    // An endless stream that already runs is left alone. Anything else starts anew, with its
    // burst.
    if (running && duration <= 0 && rate > 0) return;
    running = burstDue = hasPlayed = true;
    played = owed = 0;
    // Otherwise the first particles would be strung out from where the node was when it last
    // played.
    lastSource.reset();
}

void Particles::clear() {
    stop();
    flying.clear();
}

void Particles::emit(int count) {
    const mat4 from = source();
    for (int i = 0; i < count; ++i) add(from, 0);
    hasPlayed = true;
}

// Late, so that they start where tweens and tools have put the node in this frame.
void Particles::onLateFrame() {
    std::erase_if(flying, [now = world().clocks.game](const Start& start) { return now >= start.time + start.life; });
    if (running) {
        // The flag falls before the burst, so there is one burst for each `play`, also when it
        // loops.
        if (std::exchange(burstDue, false)) emit(burst);
        stream(source());
        played += world().clocks.frame;
        // With neither duration nor rate it stops in the frame of its burst. With a rate but no
        // duration it goes on until `stop`.
        if (played >= duration && (duration > 0 || rate <= 0)) loops&& duration > 0 ? play() : stop();
    }
    if (!destroys || !hasPlayed || playing()) return;
    auto all = node().findAll<Particles>();
    if (std::none_of(all.begin(), all.end(), [](auto& each) { return each->playing(); })) node().destroy();
}

mat4 Particles::frame() const {
    mat4 matrix(1);
    // Stops below the layer, whose own matrix is left out; without a layer it goes up to the root.
    for (const Node* above = &node(); above && above != layer; above = above->parent())
        matrix = localMatrix(above) * matrix;
    return matrix;
}

/// Spread over the frame's time and the node's way, or a fast nozzle would leave puffs.
void Particles::stream(const mat4& from) {
    const float step = world().clocks.frame;
    const vec3 before = lastSource.value_or(from[3]);
    lastSource = from[3];
    // `owed` carries fractions over to the next frame. At rate 50 and a step of 0.03 s, 1.5 are
    // owed: one starts at age 0.5 / 50 = 0.01 s, a third of the way back to the former place, and
    // 0.5 remains.
    for (owed += rate * step; owed >= 1 && rate > 0; owed -= 1) {
        float age = std::min((owed - 1) / rate, step);
        mat4 then = from;
        then[3] = vec4(glm::mix(vec3(from[3]), before, age / step), 1);
        add(then, age);
    }
}

void Particles::add(const mat4& from, float age) {
    constexpr size_t most = 2000;
    // At the limit new particles are dropped; those in flight stay.
    if (flying.size() >= most) return;
    auto eitherWay = [&] { return random.between(-1, 1); };
    // Drawing the cosine evenly spreads the directions evenly over the cone. A spread of 0 gives
    // 1, straight along +z; 180 gives -1 to 1, the whole sphere.
    float ahead = random.between(std::cos(glm::radians(spread)), 1), around = glm::pi<float>() * eitherWay();
    float aside = std::sqrt(std::max(0.f, 1 - ahead * ahead)), scale = glm::length(from[2]);
    vec3 direction(aside * std::cos(around), aside * std::sin(around), ahead);
    vec4 own = colours.empty() ? Tint() : colours[random.whole(0, int(colours.size()))];
    // The last part, 1 or 0, lets the node's place move the position but not the velocity. Life is
    // kept above 0 because `specks` divides by it.
    flying.push_back({.position = from * vec4(vec3{eitherWay(), eitherWay(), eitherWay()} * area / 2.f, 1),
                      .velocity = from * vec4(direction * speed.draw(random), 0),
                      .colour = own * colour,
                      .time = world().clocks.game - age,
                      .life = std::max(life.draw(random), 0.001f),
                      .size = size.draw(random) * scale,
                      .gravity = gravity * scale,
                      .angle = spin > 0 ? glm::pi<float>() * eitherWay() : 0,
                      .spin = glm::radians(spin) * eitherWay(),
                      .tumble = glm::two_pi<float>() * tumble * random.between(0.4f, 1)});
}

std::vector<Particles::Speck> Particles::specks() const {
    std::vector<Speck> all;
    all.reserve(flying.size());
    // Local particles are stored in the node's frame and carried along only here; the others were
    // placed by `source` when they started.
    const mat4 carried = local ? frame() : mat4(1);
    for (const Start& start : flying) {
        const float age = float(world().clocks.game - start.time), share = std::min(age / start.life, 1.f);
        // Of the speed at the start, `kept` is left and it has carried for `coasted` seconds; `fallen` is its sum.
        const bool slowed = drag > 0.01f;
        // With drag 2 and age 1, `kept` is 0.135, `coasted` 0.432 and `fallen` 0.284, against 0.5
        // without drag. Near 0 the plain formulas avoid dividing by almost nothing.
        const float kept = std::exp(-drag * age), coasted = slowed ? (1 - kept) / drag : age;
        const float fallen = slowed ? (age - coasted) / drag : age * age / 2;
        const vec3 pull(0, -start.gravity, 0);
        // Grows fast at first: at half its life share * (2 - share) is 0.75, so with `grows` 3 it
        // is 2.5 times as wide.
        const float width = start.size * glm::length(carried[2]) * glm::mix(1.f, grows, share * (2 - share));
        // The smaller fade wins. With `fadeOut` 0.4 and a tenth of its life left, the cover is 0.1
        // / 0.4 = 0.25.
        const float cover = std::min({1.f, fadeIn > 0 ? share / fadeIn : 1, fadeOut > 0 ? (1 - share) / fadeOut : 1});
        all.push_back({.position = carried * vec4(start.position + start.velocity * coasted + pull * fallen, 1),
                       .velocity = carried * vec4(start.velocity * kept + pull * coasted, 0),
                       .size = width * vec2(std::max(std::abs(std::cos(start.tumble * age)), 0.15f), 1),
                       .angle = start.angle + start.spin * age,
                       .colour = start.colour * vec4(1, 1, 1, cover)});
    }
    return all;
}

void playParticles(Node* node) {
    for (auto& particles : node->findAll<Particles>()) particles->play();
}

void stopParticles(Node* node) {
    for (auto& particles : node->findAll<Particles>()) particles->stop();
}
