/*
 * Builds a lettered number plate from flat coloured rectangles, and works out how far a crash
 * moves each vertex of a plate or another fitting. letteredPlate hands the blank plate to Face,
 * which takes place, direction, material and texels from it and collects layers in a new mesh. The
 * crash shapes hold offsets in the vertex order of the mesh they were given. Both let Swing turn
 * it around its fixed end; bentAround then fits it to the nose.
 */
#include "car/model/number_plate.h"
#include <algorithm>
#include <array>
#include <glm/gtc/quaternion.hpp>
#include <map>
#include <random>
#include <string_view>

namespace {

constexpr glm::u8vec4 frameColour(9, 9, 11, 255), ground(240, 240, 232, 255), band(6, 30, 150, 255), ink(5, 7, 16, 255);

constexpr glm::u8vec4 royalGround(255, 165, 22, 255), royalBand(90, 4, 14, 255);

/// Each sign is made of lines through a grid of two by three points, which are numbered like the words on a page.
const std::map<char, std::string_view> signs{
    {'A', "4015 23"}, {'C', "1045"},  {'E', "1045 23"},  {'F', "104 23"},  {'H', "04 15 23"}, {'K', "04 125"},
    {'L', "045"},     {'N', "4051"},  {'P', "40132"},    {'R', "401325"},  {'U', "0451"},     {'X', "05 14"},
    {'Z', "0145"},    {'0', "01540"}, {'2', "013245"},   {'3', "0154 23"}, {'4', "023 15"},   {'5', "102354"},
    {'6', "104532"},  {'7', "014"},   {'8', "01540 23"}, {'9', "451023"},  {'1', "15"}};

/// Rectangles on the face of a plate, in metres from its middle as a reader sees it. Later layers lie on earlier ones.
class Face {
public:
    static constexpr float gridWidth = 0.028f;

    // The blank's side of the car tells which way is outwards, and the normal that points furthest
    // that way becomes `ahead`. Without such a normal `ahead` stays zero and `right` can't be
    // normalised.
    explicit Face(const ModelMesh& blank) : middle(blank.bounds.middle()) {
        vec3 outwards(0, 0, middle.z > 0 ? 1 : -1);
        for (vec3 normal : blank.nor)
            if (glm::dot(normal, outwards) > glm::dot(ahead, outwards)) ahead = normal;
        right = glm::normalize(glm::cross(ahead, vec3(0, 1, 0)));
        up = glm::cross(right, ahead);
        mesh.material = blank.material;
        for (vec2 uv : blank.uv)
            if (uv != vec2(0)) texels.add(vec3(uv, 0));
    }

    /// In pieces so short that it can bend.
    void strip(vec2 from, vec2 to, float height, int layer, glm::u8vec4 colour) {
        // Only vertices can move when the plate bends. The ground of 0.388 m gives 1 + int(7.76) =
        // 8 pieces, the band of 0.044 m just one.
        constexpr float longest = 0.05f;
        const int pieces = 1 + int((to.x - from.x) / longest);
        for (int i = 0; i < pieces; i++)
            rectangle(glm::mix(from, to, float(i) / float(pieces)), glm::mix(from, to, float(i + 1) / float(pieces)),
                      height, layer, colour);
    }

    void rectangle(vec2 from, vec2 to, float height, int layer, glm::u8vec4 colour) {
        vec2 along = glm::normalize(to - from), aside = vec2(-along.y, along.x) * (height / 2);
        auto first = uint32_t(mesh.pos.size());
        for (vec2 corner : {from - aside, from + aside, to + aside, to - aside}) {
            // Each layer stands 2 mm before the last, so that they don't fight over depth: the ink
            // in layer 2 lies 12 mm ahead of the middle.
            mesh.pos.push_back(middle + right * corner.x + up * corner.y + ahead * (0.008f + 0.002f * float(layer)));
            mesh.nor.push_back(ahead);
            mesh.uv.push_back(texels.empty() ? vec2(0) : vec2(texels.middle()) + corner / size * vec2(texels.size()));
            mesh.colour.push_back(colour);
            mesh.bounds.add(mesh.pos.back());
        }
        for (uint32_t corner : {0, 2, 1, 0, 3, 2}) mesh.index.push_back(first + corner);
    }

    // Each two neighbouring digits make a stroke, and a space lifts the pen: "4015 23" draws 4-0,
    // 0-1, 1-5 and 2-3. `x` is the left column, so point 5 lies at x + 0.028 and 0.03 below the
    // middle.
    void sign(std::string_view line, float x) {
        constexpr float stroke = 0.011f;
        auto point = [&](char name) {
            return vec2(x + gridWidth * ((name - '0') % 2), 0.03f * (1 - (name - '0') / 2));
        };
        for (size_t i = 0; i + 1 < line.size(); i++) {
            if (line[i] == ' ' || line[i + 1] == ' ') continue;
            // Half a stroke more at both ends fills the corners where strokes meet.
            vec2 from = point(line[i]), to = point(line[i + 1]), beyond = glm::normalize(to - from) * (stroke / 2);
            rectangle(from - beyond, to + beyond, stroke, 2, ink);
        }
    }

    ModelMesh mesh;

private:
    static constexpr vec2 size{0.46f, 0.125f};
    vec3 middle, ahead{0}, right, up;
    Bounds texels;  ///< of the blank, in the paint picture
};

/// Of what has lost the screw at the end where the blow comes.
class Swing {
public:
    // The angle in radians is drop over width, so the far end sinks by nearly `drop`: 0.11 / 0.46
    // = 0.239, whose sine times 0.46 is 0.109 m. The width in x must not be 0.
    explicit Swing(const Bounds& fitting)
        : screw(fitting.low.x, fitting.middle().y, fitting.middle().z),
          turn(glm::angleAxis(-drop / fitting.size().x, vec3(0, 0, 1))) {}
    vec3 of(vec3 point) const { return screw + turn * (point - screw); }

private:
    static constexpr float drop = 0.11f;
    vec3 screw;
    glm::quat turn;
};

}

Registration Registration::drawn(uint32_t seed) {
    constexpr std::string_view letters = "ACEFHKLNPRUXZ";
    // The standard fixes the numbers of this engine but not those of its distributions, hence the
    // remainders. `signs` has an entry for each letter and digit that can come out.
    std::mt19937 random(seed);
    std::string text{letters[random() % letters.size()], letters[random() % letters.size()], ' '};
    return {text + std::to_string(1000 + random() % 9000)};
}

ModelMesh letteredPlate(const ModelMesh& blank, const Registration& registration) {
    constexpr float signWidth = 0.054f, spaceWidth = 0.03f, middleOfGround = 0.022f;
    Face face(blank);
    face.strip({-0.225f, 0}, {0.225f, 0}, 0.122f, 0, frameColour);
    face.strip({-0.216f, 0}, {-0.172f, 0}, 0.104f, 1, registration.royal ? royalBand : band);
    face.strip({-0.172f, 0}, {0.216f, 0}, 0.104f, 1, registration.royal ? royalGround : ground);
    float x = middleOfGround + (signWidth - Face::gridWidth) / 2;
    // Half the text goes left of the ground's middle. "AC 1234" is 6 * 0.054 + 0.03 = 0.354 m
    // wide, so x falls from 0.035 to -0.142, which leaves 0.03 m of ground free on both sides.
    for (char name : registration.text) x -= (signs.contains(name) ? signWidth : spaceWidth) / 2;
    for (char name : registration.text) {
        // The 1 uses only the right column, so half a grid to the left centres it. A character
        // without a sign leaves a gap like a space.
        if (signs.contains(name)) face.sign(signs.at(name), name == '1' ? x - Face::gridWidth / 2 : x);
        x += signs.contains(name) ? signWidth : spaceWidth;
    }
    return face.mesh;
}

ModelMesh::Shape hangingAskew(const ModelMesh& fitting) {
    constexpr float clearance = 0.03f;
    const Swing swing(fitting.bounds);
    ModelMesh::Shape shape{.name = "crush", .nor = std::vector<vec3>(fitting.pos.size())};
    for (vec3 point : fitting.pos) shape.pos.push_back(swing.of(point) - point + vec3(0, 0, clearance));
    return shape;
}

ModelMesh::Shape bentAround(std::span<const vec3> nose, const ModelMesh& plate) {
    constexpr float thickness = 0.01f, deepest = 0.25f, mostBow = 0.06f;
    const Swing swing(plate.bounds);
    const vec3 middle = plate.bounds.middle(), size = plate.bounds.size(), face = plate.nor[0];
    // How far ahead a strip across the plate must go to lie on the nose; 0 is its fixed end, 1 the loose one.
    auto wayToNose = [&](float along) {
        // The rays start 1 m ahead of the swung plate, so a distance of 0.9 means that the nose
        // lies 0.1 ahead. The foremost hit counts; without one, or with the nose further back, it
        // stays at -0.25.
        float way = -deepest;
        for (float up : {-0.5f, -0.25f, 0.f, 0.25f, 0.5f}) {
            // The z part keeps the sample in the plane of a leaning plate, so `face.z` must not be
            // 0.
            const vec3 aside((along - 0.5f) * size.x, up * size.y, -up * size.y * face.y / face.z);
            const Ray ray{swing.of(middle + aside) + vec3(0, 0, 1), {0, 0, -1}};
            for (size_t i = 0; i < nose.size(); i += 3)
                if (auto distance = ray.toTriangle(nose[i], nose[i + 1], nose[i + 2]))
                    way = std::max(way, 1 - *distance);
        }
        return way;
    };
    // It bends evenly, or its letters would sink into its ground. Where it can't bend enough, its loose end stands off.
    const float fixed = wayToNose(0);
    float loose = wayToNose(1), bow = 0;
    auto bent = [&](float along) { return glm::mix(fixed, loose, along) + bow * 4 * along * (1 - along); };
    const std::array strips{0.25f, 0.375f, 0.5f, 0.625f, 0.75f, 0.875f};
    std::array<float, strips.size()> ways;
    std::ranges::transform(strips, ways.begin(), wayToNose);
    // At 0.25 the bow counts by 4 * 0.25 * 0.75 = 0.75, so 0.03 m missing there raise it by 0.04.
    // It never shrinks, so strips already cleared stay clear. At 0 and 1 this would divide by
    // zero.
    for (size_t i = 0; i < strips.size(); i++)
        bow = std::clamp(bow + (ways[i] - bent(strips[i])) / (4 * strips[i] * (1 - strips[i])), bow, mostBow);
    // The loose end makes up for what the bow couldn't reach. It counts by `along`: 0.02 m missing
    // at 0.5 move it 0.04 further.
    for (size_t i = 0; i < strips.size(); i++) loose += std::max(0.f, ways[i] - bent(strips[i])) / strips[i];

    ModelMesh::Shape shape{.name = "crush", .nor = std::vector<vec3>(plate.pos.size())};
    for (vec3 point : plate.pos) {
        const float ahead = bent((point.x - middle.x) / size.x + 0.5f) + thickness;
        shape.pos.push_back(swing.of(point) - point + vec3(0, 0, ahead));
    }
    return shape;
}
