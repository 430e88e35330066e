#include "car/model/number_plate.h"
#include <glm/gtc/quaternion.hpp>
#include <random>
#include <string_view>

namespace {

constexpr glm::u8vec4 frameColour(9, 9, 11, 255), ground(240, 240, 232, 255), band(6, 30, 150, 255), ink(5, 7, 16, 255);

/// Each sign is a line through a grid of two by three points, which are numbered like the words on a page.
constexpr std::string_view letters[] = {"401532", "1045", "40132", "0451", "045", "4051"};       // A C P U L N
constexpr std::string_view digits[] = {"013245", "102354", "104532", "014", "451023", "02315"};  // 2 5 6 7 9 4

/// Rectangles on the face of a plate, in metres from its middle as a reader sees it. Later layers lie on earlier ones.
class Face {
public:
    explicit Face(const ModelMesh& blank) : middle(blank.bounds.middle()) {
        vec3 outwards(0, 0, middle.z > 0 ? 1 : -1);
        for (vec3 normal : blank.nor)
            if (glm::dot(normal, outwards) > glm::dot(ahead, outwards)) ahead = normal;
        right = glm::normalize(glm::cross(ahead, vec3(0, 1, 0)));
        up = glm::cross(right, ahead);
        mesh.material = blank.material;
    }

    void rectangle(vec2 from, vec2 to, float height, int layer, glm::u8vec4 colour) {
        vec2 along = glm::normalize(to - from), aside = vec2(-along.y, along.x) * (height / 2);
        auto first = uint32_t(mesh.pos.size());
        for (vec2 corner : {from - aside, from + aside, to + aside, to - aside}) {
            mesh.pos.push_back(middle + right * corner.x + up * corner.y + ahead * (0.008f + 0.002f * float(layer)));
            mesh.nor.push_back(ahead);
            mesh.uv.emplace_back(0);
            mesh.colour.push_back(colour);
            mesh.bounds.add(mesh.pos.back());
        }
        for (uint32_t corner : {0, 2, 1, 0, 3, 2}) mesh.index.push_back(first + corner);
    }

    void sign(std::string_view line, float x) {
        constexpr float stroke = 0.011f;
        auto point = [&](char name) { return vec2(x + 0.028f * ((name - '0') % 2), 0.03f * (1 - (name - '0') / 2)); };
        for (size_t i = 0; i + 1 < line.size(); i++) {
            vec2 from = point(line[i]), to = point(line[i + 1]), beyond = glm::normalize(to - from) * (stroke / 2);
            rectangle(from - beyond, to + beyond, stroke, 2, ink);
        }
    }

    ModelMesh mesh;

private:
    vec3 middle, ahead{0}, right, up;
};

}

ModelMesh letteredPlate(const ModelMesh& blank, uint32_t seed) {
    Face face(blank);
    face.rectangle({-0.225f, 0}, {0.225f, 0}, 0.122f, 0, frameColour);
    face.rectangle({-0.216f, 0}, {-0.172f, 0}, 0.104f, 1, band);
    face.rectangle({-0.172f, 0}, {0.216f, 0}, 0.104f, 1, ground);
    std::mt19937 random(seed);
    for (float x : {-0.146f, -0.090f}) face.sign(letters[random() % std::size(letters)], x);
    for (float x : {-0.006f, 0.050f, 0.106f, 0.162f}) face.sign(digits[random() % std::size(digits)], x);
    return face.mesh;
}

ModelMesh::Shape hangingAskew(const ModelMesh& fitting) {
    constexpr float drop = 0.11f, clearance = 0.03f;
    const Bounds& bounds = fitting.bounds;
    vec3 screw(bounds.low.x, bounds.middle().y, bounds.middle().z);  // the blow comes at the other side
    glm::quat turn = glm::angleAxis(-drop / (bounds.high.x - bounds.low.x), vec3(0, 0, 1));
    ModelMesh::Shape shape{.name = "crush", .nor = std::vector<vec3>(fitting.pos.size())};
    for (vec3 point : fitting.pos) shape.pos.push_back(screw + turn * (point - screw) - point + vec3(0, 0, clearance));
    return shape;
}
