/*
 * Turns a model file into one list of vertices and triangles, cut into sections that each follow a
 * node, and answers for them how they look and where a ray meets them. CarShape::of shares
 * finished shapes between cars. The constructor reads the body first, then the wheel places, then
 * the wheels that stand on them; fittings come after that, as they are measured on a rim. What is
 * read passes through addMeshesOf and addSection, which store vertices in the section's own frame.
 * After that pose and meet just read: pose writes a changed copy for one look, so one shape serves
 * many cars.
 */
#include "car/model/car_shape.h"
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
                                                     {"steel", 0.5f},
                                                     {"lacquer", 0.38f},
                                                     {"accent", 0.38f},
                                                     {"trim", 0.12f},
                                                     {"rubber", 0.04f},
                                                     {"stripe", 0.05f}};
    auto found = shines.find(material);
    // A material that is not listed does not shine at all.
    return found == shines.end() ? 0 : found->second;
}

// The number at the end of the name, counted from zero: "tyre_2" gives 1. The clamp keeps other
// endings within the wheels; the name must not be empty.
int wheelOf(const std::string& node) { return std::clamp(node.back() - '1', 0, CarShape::wheelCount - 1); }

bool hangsOnBumper(const std::string& node) { return node == "plate_front" || node == "bumper_bar"; }

CarSurface surfaceOf(const std::string& node) {
    using enum CarSurface;
    static const std::map<std::string, CarSurface> surfaces{{"body", body},
                                                            {"hood", hood},
                                                            {"bumper", bumper},
                                                            {"plate_front", bumper},
                                                            {"window", window},
                                                            {"shelf", shelf},
                                                            {"chrome", shelf},
                                                            {"lights_front", shelf},
                                                            {"lights_rear", shelf},
                                                            {"plate_rear", shelf},
                                                            {"bumper_bar", bumper},
                                                            {"factory_wing", body},
                                                            {"factory_scoop", hood},
                                                            {"factory_splitter", shelf},
                                                            {"lid", hood}};
    // Whole names go first, then the beginnings of wheel names. What matches neither has no
    // surface, so brushes do not reach it.
    if (auto found = surfaces.find(node); found != surfaces.end()) return found->second;
    if (node.starts_with("tyre_")) return tyreOf(wheelOf(node));
    return node.starts_with("rim_") ? rimOf(wheelOf(node)) : none;
}

/// The two faces of a wheel share their texels.
vec2 paintPlace(vec2 uv, const CarSection& section) {
    // The origin stands for "no paint here" and must not be moved into the strip of a wheel.
    if (uv == vec2(0) || section.surface == CarSurface::none) return vec2(0);
    // The body takes the first 8/9 of the height, and the wheels share the rest, an eighth of the
    // width each. For "rim_3", u 0.25 and 0.75 both become (0.5 + 2) / 8 = 0.3125, and v 0.25
    // becomes 8.5 / 9.
    if (!isWheel(section.surface)) return uv * vec2(1, 8 / 9.f);
    return {(glm::fract(uv.x * 2) + float(wheelOf(section.name))) / 8, (8 + uv.y * 2) / 9};
}

glm::u8vec4 displayColour(glm::u8vec4 linear, float shine) {
    // Worked out once for all 256 values: a linear 55 becomes 127.
    static const auto display = [] {
        std::array<uint8_t, 256> values;
        for (size_t i = 0; i < values.size(); i++) values[i] = uint8_t(std::pow(i / 255.f, 1 / 2.2f) * 255 + 0.5f);
        return values;
    }();
    bool gapBetweenPanels = linear.g < 12 && shine > 0.4f;  // a dark strip, which must not shine in highlights
    // The last number of a vertex colour is its shine from here on; what the file keeps there is
    // read separately, in addSection.
    return {display[linear.r], display[linear.g], display[linear.b], (gapBetweenPanels ? 0.05f : shine) * 255 + 0.5f};
}

/// Doors are nearly flat, and seen from above they mirror only the floor. Turned up as if they bulged, they show the
/// room along their shoulder; as a narrow gleam, since a broad one would look like another paint.
float bulge(vec3 normal, float height) {
    constexpr float widestAt = 0.68f, turnEachMetre = 1.6f, mostUp = 0.70f,
                    mostDown = 0.04f;  // or sills would glitter
    // 1 for a normal within 0.25 of level, 0 from 0.75 on, so roofs and hoods are left as they
    // are.
    float upright = glm::smoothstep(0.75f, 0.25f, std::abs(normal.y));
    // An upright panel at 0.93 m is turned up by 0.25 * 1.6 = 0.4. Below 0.68 m it turns down, by
    // 0.04 at most.
    return upright * std::clamp((height - widestAt) * turnEachMetre, -mostDown, mostUp);
}

/// Above that shoulder, the sides of tall cars and wings are turned to the lamps overhead, which would lie on them as
/// white patches. Holding their normals back would break the gleam into dents, so they lose their shine instead.
float keptShine(float bulge) { return 1 - 0.85f * glm::smoothstep(0.25f, 0.45f, bulge); }

// Dirt takes on some of the brightness beneath it, or gaps and mouths would vanish under an even
// coat. On the car's own colour it may get much darker than elsewhere.
float dirtBrightness(const CarSection& section, glm::u8vec4 colour) {
    float brightness = std::max({colour.r, colour.g, colour.b}) / 255.f;
    return section.coloured ? 0.15f + 0.85f * brightness : 0.55f + 0.5f * brightness;
}

/// Gaps, stripes and the mouths of bumpers are black, not a darker red or yellow.
vec4 finished(vec4 colour, const CarSection& section, const CarFinish& finish) {
    // Parts that do not wear the car's colour take the finish whole, with no shading from the
    // model.
    if (!section.coloured) return {finish.colour, finish.shine};
    constexpr float black = 0.3f;
    // Dark places take the grey of the same brightness: a finish of (0.8, 0, 0) tints them with
    // 0.24 in all three channels.
    const vec3 tint = colour.g < black ? vec3(glm::dot(finish.colour, vec3(0.3f, 0.59f, 0.11f))) : finish.colour;
    // Scales the shine instead of replacing it, so that gaps and tall sides stay duller than the
    // rest.
    return colour * vec4(tint, finish.shine / CarFinish::glossy);
}

/// The dark of a pipe's mouth or behind the spokes stays. Gold has bright and deep bands, or it would look like yellow.
vec4 gilded(vec4 colour, vec3 normal) {
    constexpr vec3 deep(0.72f, 0.45f, 0.07f), bright(1, 0.85f, 0.32f);
    float band = 0.62f + 0.38f * std::sin(normal.y * 4 + normal.z * 2 + 0.6f);
    // Places whose brightest channel is below 0.14 keep their colour, those above 0.26 are all
    // gold.
    return {glm::mix(vec3(colour), glm::mix(deep, bright, band),
                     glm::smoothstep(0.14f, 0.26f, std::max({colour.r, colour.g, colour.b}))),
            colour.a};
}

/// Rust creeps out of a rim's depth onto its face; the rest is dull steel. The rubber has gone grey and bald.
vec4 worn(vec4 colour, const CarSection& section, vec3 place) {
    constexpr vec3 bald(0.18f, 0.18f, 0.19f);
    vec2 flat(place.y, place.z);
    // In the wheel's frame x runs along the axle, so this is 0 at the outermost face and 1 level
    // with the hub.
    float patch = Pattern::shared().cloud(flat * 2.3f), sunk = 1 - place.x / section.bounds.high.x;
    if (!section.metal) return {glm::mix(vec3(colour), bald, 0.7f) * glm::mix(1.f, 1.5f, patch), 0.03f};
    vec3 rust = glm::mix(vec3(0.24f, 0.13f, 0.08f), vec3(0.52f, 0.29f, 0.14f), Pattern::shared().grain(flat));
    vec3 metal = glm::mix(vec3(0.66f, 0.67f, 0.69f), rust, glm::smoothstep(0.35f, 0.85f, 1.3f * sunk + 0.5f * patch));
    // From a green of 0.5 upwards the new colour shows in full; darker places keep their shade.
    return {metal * std::min(1.f, 0.1f + colour.g * 1.8f), 0.08f};
}

/// Of a braking car. The lamps shine by themselves.
void redden(CarVertex& vertex, vec4& colour, float light) {
    constexpr vec3 red(1, 0.10f, 0.07f), filament(1, 0.62f, 0.48f);
    vec3 shine = glm::mix(red, filament, glm::smoothstep(0.85f, 1.f, light));
    colour = {glm::mix(vec3(colour), shine, light), colour.a * (1 - 0.6f * light)};
    // Goes above 1, up to 2.1 at full light. It never lowers what is there, so a vertex without
    // light keeps its value.
    vertex.paint.z = std::max(vertex.paint.z, 1 + 1.1f * light);
}

/// Dents are shaded more steeply and darker than the model has them: soft light alone hardly shows them. Plate and bar
/// only swing, and keep their colour. A marked dent gleams where it faces the light, in the car's own colour.
void bend(CarVertex& vertex, vec4& colour, vec3 move, vec3 turn, float weight, float mark) {
    constexpr float steeper = 1.7f, fullDepth = 0.06f;
    // With weight 0 neither this nor anything below changes the vertex.
    vertex.position += move * weight;
    // Shapes that turn no normals end here, which is how a swinging part keeps its colour.
    if (turn == vec3(0)) return;
    // Of the whole shape, not of the part that `weight` lets through; six centimetres count as
    // full depth.
    float depth = std::min(glm::length(move) / fullDepth, 1.f);
    vertex.normal += turn * weight * steeper;
    float lit = turn.y * 1.5f + turn.z * 0.5f;
    // With a 3 cm dent, turn.y at -0.2 and full weight, lit is -0.3 and the colour is multiplied
    // by 1 - 0.3 - 0.11 = 0.59.
    float fromAbove = std::clamp(1 + weight * (lit - 0.22f * depth), 0.42f, 1.25f);
    float gleam = std::clamp(lit * 2, 0.f, 1.f) * depth * weight * (0.10f + 0.25f * mark);
    // Dirt in the dent darkens with it, but is not brightened.
    vertex.paint.z *= std::min(fromAbove, 1.f);
    colour = {glm::mix(vec3(colour) * fromAbove, vec3(1), gleam), colour.a};
}

}

std::string CarShape::fileOf(const std::string& type, CarForm form) {
    return "models/cars/car_" + type + (form == CarForm::race ? "_race" : form == CarForm::distant ? "_far" : "");
}

// Cars of the same type, form and plate text share one shape. The map holds it weakly, so it goes
// when the last user lets go and is loaded anew when asked for again.
std::shared_ptr<const CarShape> CarShape::of(const std::string& type, CarForm form, const Registration& plates) {
    static std::map<std::string, std::weak_ptr<const CarShape>> known;
    std::string path = fileOf(type, form);
    // Otherwise an entry would stay behind for each plate that was ever shown.
    std::erase_if(known, [](const auto& entry) { return entry.second.expired(); });
    auto shape = known[path + plates.text].lock();
    if (shape) return shape;
    auto made = std::make_shared<CarShape>(loadModel(path), plates);
    if (form == CarForm::fine) made->addWheelFittings();
    // Glass goes last, and the order is kept otherwise. Moving sections is harmless because they
    // name their vertices by number; it has to follow the fittings, which add sections at the end.
    std::ranges::stable_partition(made->sections, [](const CarSection& section) { return !section.glass; });
    known[path + plates.text] = made;
    return made;
}

// Takes one node and its direct children, without wheels. `part` must be a node of this very
// model, as it is recognised by its address.
CarShape::CarShape(std::shared_ptr<const Model> model, const ModelNode& part) : file(std::move(model)) {
    for (const ModelNode& node : file->nodes) {
        bool isChild = node.parent >= 0 && &file->nodes[size_t(node.parent)] == &part;
        if (&node != &part && !isChild) continue;
        bodyNodes.push_back(node);
        // Children point to entry 0, so `part` has to stand before them in the file.
        bodyNodes.back().parent = isChild ? 0 : -1;
        addMeshesOf(node, file->matrixOf(node), vec3(0));
    }
}

CarShape::CarShape(std::shared_ptr<const Model> model, Registration plates)
    : file(std::move(model)), registration(std::move(plates)) {
    readBody();
    for (const ModelNode& node : file->nodes)
        if (node.name.starts_with("wheel_")) wheelPlaces.push_back(node.at);
    // All wheels or none: with any other number no wheel is read below, and code that asks by
    // number finds either a full list or an empty one.
    if (wheelPlaces.size() != wheelCount) wheelPlaces.clear();
    // A second pass, because readWheel needs the wheel places complete.
    for (const ModelNode& node : file->nodes)
        if (isWheel(surfaceOf(node.name)) && !wheelPlaces.empty()) readWheel(node);
}

void CarShape::readBody() {
    // A model without a node for the body becomes one body with all its meshes, unmoved.
    if (!file->find("body")) {
        bodyNodes = {{"CarBodyRoot"}, {"body", 0}};
        for (const ModelMesh& mesh : file->meshes) addSection("body", mesh, mat4(1));
        return;
    }
    // From a node's number in the file to its number in bodyNodes, -1 for those left out. Parents
    // must come before their children in the file.
    std::vector<int> taken(file->nodes.size(), -1);
    int bumper = -1;
    for (size_t i = 0; i < file->nodes.size(); i++) {
        ModelNode node = file->nodes[i];
        node.parent = node.parent < 0 ? -1 : taken[size_t(node.parent)];
        // Just CarBodyRoot and what hangs below it is taken; a node whose parent was left out is
        // left out too.
        if (node.parent < 0 && node.name != "CarBodyRoot") continue;
        taken[i] = int(bodyNodes.size());
        // The bumper is knocked off and carried about: it turns about its own middle, and takes plate and bar along.
        vec3 pivot(0);
        if (node.name == "bumper" && node.meshCount) {
            bumper = taken[i];
            pivot = file->meshes[size_t(node.mesh)].bounds.middle();
            // The node moves to the middle of its first mesh, while addSection takes the same
            // pivot off the vertices, so nothing shifts: a vertex at 2.0 with the pivot at 1.9 is
            // kept as 0.1.
            node.at += pivot;
        } else if (hangsOnBumper(node.name) && bumper >= 0) {
            // Re-hung at the bumper's origin, with the way from its old place to there as pivot,
            // so that it stays where it was. The bumper has to come earlier in the file.
            pivot = bodyNodes[size_t(bumper)].at - node.at;
            node.at = vec3(0);
            node.parent = bumper;
        }
        // The matrix of the untouched node, with the pivot put back that addSection takes off the
        // vertices.
        addMeshesOf(node, glm::translate(file->matrixOf(file->nodes[i]), pivot), pivot);
        bodyNodes.push_back(node);
    }
}

// From a wheel's own frame to the car's: turned by its yaw first, then moved to its place.
mat4 CarShape::wheelRest(int wheel) const {
    return glm::rotate(glm::translate(mat4(1), wheelPlaces[size_t(wheel)]), glm::radians(wheelYaw(wheel)), {0, 1, 0});
}

void CarShape::readWheel(const ModelNode& node) {
    // The sizes below are read from the section added last, so the node needs a mesh. Each wheel
    // overwrites them, which expects wheels of one size.
    addMeshesOf(node, wheelRest(wheelOf(node.name)), vec3(0));
    (node.name.starts_with("rim_") ? rimRadius : wheelRadius) = sections.back().bounds.high.y;
    if (node.name.starts_with("tyre_")) rimFace = sections.back().bounds.high.x * 0.86f;
}

void CarShape::addWheelFittings() {
    constexpr float nailCircle = 0.070f, holeRadius = 0.0185f, sunk = 0.014f;  // as art/cars/wheel.py drills them
    // The first rim stands for all wheels. Without one there is nothing to fasten to, and no
    // fittings are made.
    auto rim = std::ranges::find(sections, rimOf(0), &CarSection::surface);
    if (rim == sections.end()) return;
    // Becomes the outermost point of the rim near the nail circle: a vertex 75 mm from the axle
    // counts, one at 90 mm does not, being 20 mm off.
    float face = 0;
    for (const CarVertex& vertex : std::span(vertices).subspan(rim->firstVertex, rim->vertexCount))
        if (std::abs(glm::length(vec2(vertex.position.y, vertex.position.z)) - nailCircle) < holeRadius)
            face = std::max(face, vertex.position.x);
    for (int nail = 0; nail < nailsPerWheel; nail++) {
        // Half a step on, so that no nail starts exactly at the top.
        float angle = glm::radians(360.f * (float(nail) + 0.5f) / nailsPerWheel);
        nailPlaces.emplace_back(face - sunk, nailCircle * std::cos(angle), nailCircle * std::sin(angle));
    }
    // These meshes end with this function. That is allowed because addSection copies vertices and
    // indices and leaves `shapes` empty.
    ModelMesh brake = brakeMesh(rimRadius, nailPlaces), nail = nailMesh();
    for (int wheel = 0; wheel < wheelCount; wheel++) addSection(wheelPartName("brake", wheel), brake, wheelRest(wheel));
    for (int wheel = 0; wheel < wheelCount; wheel++)
        for (int i = 0; i < nailsPerWheel; i++)
            addSection(nailName(wheel, i), nail, glm::translate(wheelRest(wheel), nailPlaces[size_t(i)]));
}

// Hands back the file's own mesh, or a changed copy kept in madeMeshes: both plates get their
// lettering, while what hangs on the bumper gets one shape that follows the bumper's damage.
// Sections point into those shapes, so the copies must stay as long as they do.
const ModelMesh& CarShape::dressed(const std::string& name, const ModelMesh& mesh) {
    bool isPlate = name.starts_with("plate_");
    if (!isPlate && !hangsOnBumper(name)) return mesh;
    ModelMesh& made = madeMeshes.emplace_back(isPlate ? letteredPlate(mesh, registration) : mesh);
    if (hangsOnBumper(name)) made.shapes = {isPlate ? bentAround(crushedNose(made.bounds), made) : hangingAskew(made)};
    return made;
}

/// The triangles around a front plate once the bumper is crushed, three corners each.
std::vector<vec3> CarShape::crushedNose(const Bounds& plate) const {
    constexpr vec3 around(0.05f, 0.15f, 0.5f);
    std::vector<vec3> nose;
    std::vector<CarVertex> crushed;
    // Sees the sections added so far, so the bumper must have been read before its plate.
    for (const CarSection& section : sections) {
        if (section.surface == CarSurface::none) continue;
        crushed.resize(section.vertexCount);
        // Full weight on the bumper's first shape and none elsewhere, placed in the car's frame.
        pose(section, section.rest, {.weights = {section.surface == CarSurface::bumper ? 1.f : 0.f}}, crushed);
        for (uint32_t i = section.firstIndex; i < section.firstIndex + section.indexCount; i += 3) {
            std::array<vec3, 3> corners;
            Bounds box;
            for (uint32_t k = 0; k < 3; k++)
                box.add(corners[k] = crushed[indices[i + k] - section.firstVertex].position);
            // Compares boxes, not corners: a large triangle may pass behind the plate with all its
            // corners far away.
            if (glm::all(glm::lessThan(box.low, plate.high + around)) &&
                glm::all(glm::greaterThan(box.high, plate.low - around)))
                nose.insert(nose.end(), corners.begin(), corners.end());
        }
    }
    return nose;
}

void CarShape::addMeshesOf(const ModelNode& node, const mat4& rest, vec3 pivot) {
    for (int i = 0; i < node.meshCount; i++) {
        const ModelMesh& mesh = dressed(node.name, file->meshes[size_t(node.mesh + i)]);
        addSection(node.name, mesh, rest, pivot);
        // A look has weights for this many shapes, and pose takes one for each. The span points
        // into the mesh, which the file or madeMeshes keeps.
        sections.back().shapes = std::span(mesh.shapes).first(std::min(mesh.shapes.size(), SectionLook::shapeCount));
    }
}

// Copies one mesh to the end of the common lists. The section notes their lengths before anything
// is added, which makes them its first vertex and index.
void CarShape::addSection(const std::string& name, const ModelMesh& mesh, const mat4& rest, vec3 pivot) {
    const bool isStripe = mesh.material.name == "stripe";  // of the factory's paint
    CarSection section{.name = name,
                       .surface = surfaceOf(name),
                       .glass = mesh.material.name == "glass",
                       .coloured = mesh.material.name == "paint" || isStripe,
                       .metal = mesh.material.name == "chrome" || mesh.material.name == "rim" ||
                                mesh.material.name == "accent",
                       .pattern = name == "lid" && mesh.material.name != "paint",
                       .rest = rest,
                       .firstVertex = uint32_t(vertices.size()),
                       .vertexCount = uint32_t(mesh.pos.size()),
                       .firstIndex = uint32_t(indices.size()),
                       .indexCount = uint32_t(mesh.index.size())};
    const bool isHidden = isStripe || section.pattern;  // by what lies on it, while gaps show through
    if (section.coloured) ownColour = glm::pow(vec3(mesh.material.colour), vec3(1 / 2.2f));
    // Around the engine the sheet metal is nearly dull: on its few triangles a clear image would break into shards.
    float shine = name == "bay_deck" ? 0.05f : shineOf(mesh.material.name);
    float tone = mesh.material.name == "rim" ? 0.72f : 1;  // bare metal would burn out to white in the workshop
    // The file keeps lamp light in the last number of the colour, upside down: 255 is none, 51 is
    // 0.8. Without any the list stays empty, and pose skips the lamps.
    if (std::ranges::any_of(mesh.colour, [](glm::u8vec4 colour) { return colour.a < 255; }))
        for (glm::u8vec4 colour : mesh.colour) section.lampLight.push_back(1 - float(colour.a) / 255);
    for (size_t i = 0; i < mesh.pos.size(); i++) {
        glm::u8vec4 colour = displayColour(vec4(mesh.colour[i]) * tone, shine);
        vec3 paint(paintPlace(mesh.uv[i], section), isHidden ? 1 : dirtBrightness(section, colour));
        vec3 normal = mesh.nor[i];
        if (section.coloured) {
            // The height in the car, not in the section's frame, since the shoulder lies at the
            // same height on each panel.
            float up = bulge(normal, (rest * vec4(mesh.pos[i] - pivot, 1)).y);
            normal = glm::normalize(normal + vec3(0, up, 0));
            colour.a = uint8_t(float(colour.a) * keptShine(up));
        }
        vertices.push_back({mesh.pos[i] - pivot, normal, paint, colour});
        section.bounds.add(mesh.pos[i] - pivot);
    }
    // Indices count through the common list, so meet can use them as they are, while crushedNose
    // takes firstVertex off again.
    for (uint32_t index : mesh.index) indices.push_back(section.firstVertex + index);
    bounds.add(section.bounds.through(rest));
    sections.push_back(section);
}

/// The rubber between rim and road is squeezed out to both sides, in folds.
void CarShape::flatten(CarVertex& tyre, vec4& colour) const {
    vec2 across(tyre.position.y, tyre.position.z);
    // 1 straight below the axle, 0 beside it, negative above.
    float radius = glm::length(across), wall = wheelRadius - rimRadius, downwards = -across.x / radius;
    // The upper part and what lies within the rim stay. A vertex on the axle gives no valid
    // direction, but its radius of 0 stops it here.
    if (downwards < 0.1f || radius <= rimRadius) return;
    // `outwards` is 0 at the rim and 1 at the tread; `room` is the way from the rim to the floor
    // in this direction. With radii of 0.32 and 0.20 and a sink of 0.06, that is 0.06 straight
    // down and 0.125 where `downwards` is 0.8.
    float outwards = (radius - rimRadius) / wall, room = (wheelRadius - sinkOfFlatTyre()) / downwards - rimRadius;
    float sag = glm::smoothstep(0.25f, 1.f, downwards);
    // The rubber hangs up to 45 % longer than the wall but stops at the floor, which makes the
    // flat patch.
    across *= (rimRadius + outwards * std::min(wall * (1 + 0.45f * sag), room)) / radius;
    float fold = std::sin(std::atan2(across.y, -across.x) * 22) * sag,
          swell = sag * std::sin(std::min(outwards, 1.f) * 2.7f);
    // Each side swells away from the middle, most a little beyond half way between rim and tread.
    tyre.position = {tyre.position.x + std::copysign(swell * (0.075f + 0.008f * fold), tyre.position.x), across.x,
                     across.y};
    tyre.normal = glm::normalize(tyre.normal + vec3(0, sag * (1.3f - 1.6f * outwards), 0.3f * fold));
    colour = {vec3(colour) * (1 + swell * (0.5f + 0.3f * fold)), colour.a};
}

void CarShape::pose(const CarSection& section, const mat4& place, const SectionLook& look,
                    std::span<CarVertex> out) const {
    glm::mat3 turn(place);
    // A plain look skips the whole recolouring; the vertices are then just put in place.
    bool recoloured = look != SectionLook{};
    for (uint32_t i = 0; i < section.vertexCount; i++) {
        // A copy, since other cars share the stored vertex.
        CarVertex vertex = vertices[section.firstVertex + i];
        if (recoloured) {
            vec4 colour = vec4(vertex.colour) / 255.f;
            if (look.finish) colour = finished(colour, section, *look.finish);
            // A finish wins over gilding.
            if (look.gilded && section.metal && !look.finish) colour = gilded(colour, vertex.normal);
            // Reads the position for its patterns, so it comes before flatten moves the vertex.
            if (look.worn) colour = worn(colour, section, vertex.position);
            if (look.worn && !section.metal) flatten(vertex, colour);
            // The film also takes away shine, and stays dark where dirt would be dark.
            colour = glm::mix(colour, vec4(vec3(look.film) * std::min(vertex.paint.z, 1.f), 0), look.film.a);
            // After the film, so that a lit lamp shines through it.
            if (look.braking > 0 && !section.lampLight.empty())
                redden(vertex, colour, section.lampLight[i] * look.braking);
            // Dents come last of the changes, shading whatever colour has been worked out by now.
            for (size_t k = 0; k < section.shapes.size(); k++)
                bend(vertex, colour, section.shapes[k].pos[i], section.shapes[k].nor[i], look.weights[k],
                     look.marks[k]);
            vertex.colour = glm::u8vec4(glm::min(colour, 1.f) * 255.f + 0.5f);
        }
        vertex.position = turn * vertex.position + vec3(place[3]);
        // Right as long as `place` turns and moves without stretching unevenly.
        vertex.normal = turn * vertex.normal;
        out[i] = vertex;
    }
}

// Expects the ray in the section's own frame and meets the stored triangles, without the dents of
// a look.
std::optional<CarShape::Meeting> CarShape::meet(const CarSection& section, const Ray& ray, float length) const {
    std::optional<Meeting> nearest;
    // A ray that misses the box counts as `length` away and ends here, as does a box that begins
    // too far off.
    if (section.bounds.entry(ray).value_or(length) >= length) return nearest;
    for (uint32_t i = section.firstIndex; i < section.firstIndex + section.indexCount; i += 3) {
        const CarVertex& corner = vertices[indices[i]];
        auto distance =
            ray.toTriangle(corner.position, vertices[indices[i + 1]].position, vertices[indices[i + 2]].position);
        if (!distance || *distance >= length) continue;
        // Each hit shortens the reach, so a later triangle has to be nearer to replace it.
        length = *distance;
        // The normal of the first corner stands for the triangle, turned against the ray if it was
        // met from behind.
        nearest = {length, glm::faceforward(corner.normal, ray.direction, corner.normal)};
    }
    return nearest;
}
