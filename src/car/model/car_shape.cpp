#include "car/model/car_shape.h"
#include "car/model/number_plate.h"
#include "car/model/pattern.h"
#include "car/model/wheel_fittings.h"
#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

namespace {

/// How strongly a material mirrors its surroundings; see car.frag.
float shineOf(const std::string& material) {
    static const std::map<std::string, float> shines{{"paint", CarFinish::glossy},
                                                     {"glass", 0.62f},
                                                     {"chrome", 1.0f},
                                                     {"rim", 0.5f},
                                                     {"lamp", 0.5f},
                                                     {"trim", 0.12f},
                                                     {"rubber", 0.04f}};
    auto found = shines.find(material);
    return found == shines.end() ? 0 : found->second;
}

int wheelOf(const std::string& node) { return std::clamp(node.back() - '1', 0, CarShape::wheelCount - 1); }

bool hangsOnBumper(const std::string& node) { return node == "plate_front" || node == "bumper_bar"; }

CarSurface surfaceOf(const std::string& node) {
    using enum CarSurface;
    static const std::map<std::string, CarSurface> surfaces{
        {"body", body},         {"hood", hood},        {"bumper", bumper},    {"plate_front", bumper},
        {"window", window},     {"shelf", shelf},      {"chrome", shelf},     {"lights_front", shelf},
        {"lights_rear", shelf}, {"plate_rear", shelf}, {"bumper_bar", bumper}};
    if (auto found = surfaces.find(node); found != surfaces.end()) return found->second;
    if (node.starts_with("tyre_")) return tyreOf(wheelOf(node));
    return node.starts_with("rim_") ? rimOf(wheelOf(node)) : none;
}

/// The two faces of a wheel share their texels.
vec2 paintPlace(vec2 uv, const CarSection& section) {
    if (uv == vec2(0) || section.surface == CarSurface::none) return vec2(0);
    if (!isWheel(section.surface)) return uv * vec2(1, 8 / 9.f);
    return {(glm::fract(uv.x * 2) + float(wheelOf(section.name))) / 8, (8 + uv.y * 2) / 9};
}

glm::u8vec4 displayColour(glm::u8vec4 linear, float shine) {
    static const auto display = [] {
        std::array<uint8_t, 256> values;
        for (size_t i = 0; i < values.size(); i++) values[i] = uint8_t(std::pow(i / 255.f, 1 / 2.2f) * 255 + 0.5f);
        return values;
    }();
    bool gapBetweenPanels = linear.g < 12 && shine > 0.4f;  // a dark strip, which must not shine in highlights
    return {display[linear.r], display[linear.g], display[linear.b], (gapBetweenPanels ? 0.05f : shine) * 255 + 0.5f};
}

/// Doors are nearly flat, and seen from above they mirror only the floor. Shaded as if they bulged, they show the
/// room along their shoulder.
vec3 bulged(vec3 normal, float height) {
    constexpr float widestAt = 0.46f, turnEachMetre = 0.95f, mostUp = 0.30f,
                    mostDown = 0.04f;  // or sills would glitter
    float upright = glm::smoothstep(0.75f, 0.25f, std::abs(normal.y));
    normal.y += upright * std::clamp((height - widestAt) * turnEachMetre, -mostDown, mostUp);
    return glm::normalize(normal);
}

float dirtBrightness(const CarSection& section, glm::u8vec4 colour) {
    float brightness = std::max({colour.r, colour.g, colour.b}) / 255.f;
    return section.coloured ? 0.15f + 0.85f * brightness : 0.55f + 0.5f * brightness;
}

vec4 finished(vec4 colour, const CarSection& section, const CarFinish& finish) {
    if (!section.coloured) return {finish.colour, finish.shine};
    return colour * vec4(finish.colour, finish.shine / CarFinish::glossy);
}

/// Rust eats a rim from its edge and in patches; the rest is dull steel.
vec4 worn(vec4 colour, const CarSection& section, vec3 place) {
    vec2 flat(place.y, place.z);
    float patch = Pattern::shared().cloud(flat * 2.3f), outwards = glm::length(flat) / section.bounds.high.y;
    if (!section.name.starts_with("rim_"))
        return {glm::mix(vec3(0.13f, 0.13f, 0.15f), vec3(0.27f, 0.26f, 0.25f), patch), 0.03f};
    vec3 rust = glm::mix(vec3(0.42f, 0.20f, 0.10f), vec3(0.82f, 0.46f, 0.20f), Pattern::shared().grain(flat));
    vec3 metal = glm::mix(vec3(0.60f, 0.58f, 0.55f), rust, glm::smoothstep(0.35f, 0.8f, patch + 0.35f * outwards));
    return {metal * std::min(1.f, 0.1f + colour.g * 1.8f), 0.08f};
}

/// Dents are shaded more steeply and darker than the model has them: soft light alone hardly shows them. Plate and bar
/// only swing, and keep their colour.
void bend(CarVertex& vertex, vec4& colour, vec3 move, vec3 turn, float weight, float mark) {
    constexpr float steeper = 1.7f, fullDepth = 0.06f, shining = 2.4f;
    vertex.position += move * weight;
    if (turn == vec3(0)) return;
    float depth = std::min(glm::length(move) / fullDepth, 1.f);
    vertex.normal += turn * weight * steeper;
    float fromAbove = std::clamp(1 + weight * (turn.y * 1.3f - 0.26f * depth), 0.45f, 1.3f);
    float glow = 0.85f * mark * glm::smoothstep(0.f, 0.45f, depth);
    vertex.paint.z = glm::mix(vertex.paint.z * std::min(fromAbove, 1.f), shining, glow);
    bool yellowCar = colour.g > colour.b + 0.3f;
    vec3 markColour = yellowCar ? vec3(0.45f, 0.95f, 1) : vec3(1, 0.90f, 0.35f);
    colour = {glm::mix(vec3(colour) * fromAbove, markColour * (0.7f + 0.3f * fromAbove), glow), colour.a};
}

}

std::shared_ptr<const CarShape> CarShape::of(const std::string& type, CarForm form) {
    static std::map<std::string, std::weak_ptr<const CarShape>> known;
    std::string path = "models/cars/car_" + type + (form == CarForm::distant ? "_far" : "");
    auto shape = known[path].lock();
    if (shape) return shape;
    auto made = std::make_shared<CarShape>(loadModel(path));
    if (form == CarForm::fine) made->addWheelFittings();
    std::ranges::stable_partition(made->sections, [](const CarSection& section) { return !section.glass; });
    known[path] = made;
    return made;
}

CarShape::CarShape(std::shared_ptr<const Model> model) : file(std::move(model)) {
    readBody();
    for (const ModelNode& node : file->nodes)
        if (node.name.starts_with("wheel_")) wheelPlaces.push_back(node.at);
    if (wheelPlaces.size() != wheelCount) wheelPlaces.clear();
    for (const ModelNode& node : file->nodes)
        if (isWheel(surfaceOf(node.name)) && !wheelPlaces.empty()) readWheel(node);
}

void CarShape::readBody() {
    if (!file->find("body")) {
        bodyNodes = {{"CarBodyRoot"}, {"body", 0}};
        for (const ModelMesh& mesh : file->meshes) addSection("body", mesh, mat4(1));
        return;
    }
    std::vector<int> taken(file->nodes.size(), -1);
    int bumper = -1;
    for (size_t i = 0; i < file->nodes.size(); i++) {
        ModelNode node = file->nodes[i];
        node.parent = node.parent < 0 ? -1 : taken[size_t(node.parent)];
        if (node.parent < 0 && node.name != "CarBodyRoot") continue;
        taken[i] = int(bodyNodes.size());
        // The bumper is knocked off and carried about: it turns about its own middle, and takes plate and bar along.
        vec3 pivot(0);
        if (node.name == "bumper" && node.meshCount) {
            bumper = taken[i];
            pivot = file->meshes[size_t(node.mesh)].bounds.middle();
            node.at += pivot;
        } else if (hangsOnBumper(node.name) && bumper >= 0) {
            pivot = bodyNodes[size_t(bumper)].at - node.at;
            node.at = vec3(0);
            node.parent = bumper;
        }
        addMeshesOf(node, glm::translate(file->matrixOf(file->nodes[i]), pivot), pivot);
        bodyNodes.push_back(node);
    }
}

mat4 CarShape::wheelRest(int wheel) const {
    return glm::rotate(glm::translate(mat4(1), wheelPlaces[size_t(wheel)]), glm::radians(wheelYaw(wheel)), {0, 1, 0});
}

void CarShape::readWheel(const ModelNode& node) {
    addMeshesOf(node, wheelRest(wheelOf(node.name)), vec3(0));
    (node.name.starts_with("rim_") ? rimRadius : wheelRadius) = sections.back().bounds.high.y;
}

void CarShape::addWheelFittings() {
    constexpr float nailCircle = 0.078f;
    auto rim = std::ranges::find(sections, rimOf(0), &CarSection::surface);
    if (rim == sections.end()) return;
    float face = 0;
    for (const CarVertex& vertex : std::span(vertices).subspan(rim->firstVertex, rim->vertexCount))
        if (glm::length(vec2(vertex.position.y, vertex.position.z)) < nailCircle * 1.3f)
            face = std::max(face, vertex.position.x);
    for (int nail = 0; nail < nailsPerWheel; nail++) {
        float angle = glm::radians(360.f * (float(nail) + 0.5f) / nailsPerWheel);
        nailPlaces.emplace_back(face - 0.006f, nailCircle * std::cos(angle), nailCircle * std::sin(angle));
    }
    ModelMesh brake = brakeMesh(rimRadius), nail = nailMesh();
    for (int wheel = 0; wheel < wheelCount; wheel++) addSection(wheelPartName("brake", wheel), brake, wheelRest(wheel));
    for (int wheel = 0; wheel < wheelCount; wheel++)
        for (int i = 0; i < nailsPerWheel; i++)
            addSection(nailName(wheel, i), nail, glm::translate(wheelRest(wheel), nailPlaces[size_t(i)]));
}

const ModelMesh& CarShape::dressed(const std::string& name, const ModelMesh& mesh) {
    bool isPlate = name.starts_with("plate_");
    if (!isPlate && !hangsOnBumper(name)) return mesh;
    auto registration = uint32_t(glm::dot(ownColour, vec3(1e3f, 1e5f, 1e7f)));  // alike in both forms of a type
    ModelMesh& made = madeMeshes.emplace_back(isPlate ? letteredPlate(mesh, registration) : mesh);
    if (hangsOnBumper(name)) made.shapes = {hangingAskew(made)};
    return made;
}

void CarShape::addMeshesOf(const ModelNode& node, const mat4& rest, vec3 pivot) {
    for (int i = 0; i < node.meshCount; i++) {
        const ModelMesh& mesh = dressed(node.name, file->meshes[size_t(node.mesh + i)]);
        addSection(node.name, mesh, rest, pivot);
        sections.back().shapes = std::span(mesh.shapes).first(std::min(mesh.shapes.size(), SectionLook::shapeCount));
    }
}

void CarShape::addSection(const std::string& name, const ModelMesh& mesh, const mat4& rest, vec3 pivot) {
    CarSection section{.name = name,
                       .surface = surfaceOf(name),
                       .glass = mesh.material.name == "glass",
                       .coloured = mesh.material.name == "paint",
                       .rest = rest,
                       .firstVertex = uint32_t(vertices.size()),
                       .vertexCount = uint32_t(mesh.pos.size()),
                       .firstIndex = uint32_t(indices.size()),
                       .indexCount = uint32_t(mesh.index.size())};
    if (section.coloured) ownColour = glm::pow(vec3(mesh.material.colour), vec3(1 / 2.2f));
    float shine = shineOf(mesh.material.name);
    float tone = mesh.material.name == "rim" ? 0.72f : 1;  // bare metal would burn out to white in the workshop
    for (size_t i = 0; i < mesh.pos.size(); i++) {
        glm::u8vec4 colour = displayColour(vec4(mesh.colour[i]) * tone, shine);
        vec3 paint(paintPlace(mesh.uv[i], section), dirtBrightness(section, colour));
        vec3 normal = section.coloured ? bulged(mesh.nor[i], (rest * vec4(mesh.pos[i] - pivot, 1)).y) : mesh.nor[i];
        vertices.push_back({mesh.pos[i] - pivot, normal, paint, colour});
        section.bounds.add(mesh.pos[i] - pivot);
    }
    for (uint32_t index : mesh.index) indices.push_back(section.firstVertex + index);
    bounds.add(section.bounds.through(rest));
    sections.push_back(section);
}

void CarShape::pose(const CarSection& section, const mat4& place, const SectionLook& look,
                    std::span<CarVertex> out) const {
    glm::mat3 turn(place);
    bool recoloured = look != SectionLook{};
    for (uint32_t i = 0; i < section.vertexCount; i++) {
        CarVertex vertex = vertices[section.firstVertex + i];
        if (recoloured) {
            vec4 colour = vec4(vertex.colour) / 255.f;
            if (look.finish) colour = finished(colour, section, *look.finish);
            if (look.worn) colour = worn(colour, section, vertex.position);
            for (size_t k = 0; k < section.shapes.size(); k++)
                bend(vertex, colour, section.shapes[k].pos[i], section.shapes[k].nor[i], look.weights[k],
                     look.marks[k]);
            vertex.colour = glm::u8vec4(glm::min(colour, 1.f) * 255.f + 0.5f);
        }
        vertex.position = turn * vertex.position + vec3(place[3]);
        vertex.normal = turn * vertex.normal;
        out[i] = vertex;
    }
}

std::optional<CarShape::Meeting> CarShape::meet(const CarSection& section, const Ray& ray, float length) const {
    std::optional<Meeting> nearest;
    if (section.bounds.entry(ray).value_or(length) >= length) return nearest;
    for (uint32_t i = section.firstIndex; i < section.firstIndex + section.indexCount; i += 3) {
        const CarVertex& corner = vertices[indices[i]];
        auto distance =
            ray.toTriangle(corner.position, vertices[indices[i + 1]].position, vertices[indices[i + 2]].position);
        if (!distance || *distance >= length) continue;
        length = *distance;
        nearest = {length, glm::faceforward(corner.normal, ray.direction, corner.normal)};
    }
    return nearest;
}
