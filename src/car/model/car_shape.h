/// One car type as the game uses it: all triangles in one list, cut into sections that follow the nodes of a car.
/// The car's frame: x right, y up, z to the nose, the ground at y = 0.
#pragma once
#include "car/model/number_plate.h"
#include <array>
#include <list>
#include <span>

/// What is painted and counted on its own. `shelf` is all trim, with chrome and lamps.
enum class CarSurface : uint8_t {
    body,
    hood,
    bumper,
    window,
    shelf,
    tyre1,
    rim1,
    tyre2,
    rim2,
    tyre3,
    rim3,
    tyre4,
    rim4,
    none
};
constexpr size_t carSurfaceCount = size_t(CarSurface::none);
constexpr CarSurface tyreOf(int wheel) { return CarSurface(int(CarSurface::tyre1) + 2 * wheel); }
constexpr CarSurface rimOf(int wheel) { return CarSurface(int(CarSurface::rim1) + 2 * wheel); }
constexpr bool isWheel(CarSurface surface) { return surface >= CarSurface::tyre1 && surface <= CarSurface::rim4; }

struct SurfaceSet {
    uint32_t bits = 0;

    constexpr SurfaceSet(std::initializer_list<CarSurface> surfaces) {
        for (CarSurface surface : surfaces) bits |= 1u << int(surface);
    }
    constexpr explicit SurfaceSet(uint32_t bits) : bits(bits) {}
    constexpr bool has(CarSurface surface) const { return bits >> int(surface) & 1; }
};
constexpr SurfaceSet allSurfaces((1u << carSurfaceCount) - 1);
constexpr SurfaceSet colouredSurfaces{CarSurface::body, CarSurface::hood, CarSurface::bumper};

struct CarVertex {
    vec3 position, normal;
    /// Place in the paint picture, where 0, 0 is never painted; and how bright dirt is here, so that gaps between
    /// panels and dark windows still show through it. What is beyond 1 shines by itself.
    vec3 paint;
    glm::u8vec4 colour;  ///< display values; the last says how much it mirrors
};

/// A run of triangles of one material, in the frame of the node that it follows.
struct CarSection {
    std::string name;  ///< of that node
    CarSurface surface = CarSurface::none;
    bool glass = false;
    bool coloured = false;  ///< white, to take the car's colour
    bool metal = false;     ///< chrome, a rim, or the accent of a part
    bool pattern = false;   ///< what a bought bonnet has on its paint: it gives way to decals
    mat4 rest{1};           ///< from its node to the closed, whole car
    uint32_t firstVertex = 0, vertexCount = 0, firstIndex = 0, indexCount = 0;
    std::span<const ModelMesh::Shape> shapes;  ///< the dents of the body, the blow of the bumper
    std::vector<float> lampLight;              ///< of each vertex, when the car brakes; empty where none falls
    Bounds bounds;
};

/// A colour in display values, and how strongly it mirrors.
struct CarFinish {
    static constexpr float glossy = 0.45f, matte = 0.10f;
    vec3 colour{1};
    float shine = glossy;
    bool operator==(const CarFinish&) const = default;
};

/// How a section looks on one car.
struct SectionLook {
    static constexpr size_t shapeCount = 3;
    std::optional<CarFinish> finish;          ///< in place of the model's own
    std::array<float, shapeCount> weights{};  ///< of the shapes, 0..1
    std::array<float, shapeCount> marks{};    ///< how brightly the place of each shape is marked, 0..1
    bool worn = false;                        ///< a rusty rim, a flat tyre
    bool gilded = false;                      ///< bare metal is gold
    float braking = 0;  ///< how brightly the tail lamps burn and redden the paint around them, 0..1
    vec4 film{0};       ///< colour and cover of dirt or foam, on what has no place in the paint picture
    bool operator==(const SectionLook&) const = default;
};

enum class CarForm { fine, race, distant };

class CarShape {
public:
    static constexpr int wheelCount = 4, nailsPerWheel = 4;

    /// Shared for as long as anybody holds it. A type without a model is reported and gives a plain box.
    static std::shared_ptr<const CarShape> of(const std::string& type, CarForm form, const Registration& plates = {});
    static std::string fileOf(const std::string& type, CarForm form);
    CarShape(std::shared_ptr<const Model> file, Registration plates);
    CarShape(std::shared_ptr<const Model> file, const ModelNode& part);  ///< a bought part: that node and its children

    /// The paint picture holds the car's square, and below it a strip with the four wheels.
    static int paintHeight(int width) { return width * 9 / 8; }
    static std::string wheelPartName(const std::string& part, int wheel) {
        return part + "_" + std::to_string(wheel + 1);
    }
    static std::string nailName(int wheel, int nail) { return wheelPartName(wheelPartName("nail", wheel), nail); }
    /// Of a wheel's own frame, whose +x points out of the car on both sides.
    float wheelYaw(int wheel) const { return wheelPlaces[size_t(wheel)].x < 0 ? 180 : 0; }

    std::vector<CarVertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<CarSection> sections;  ///< glass last
    std::vector<ModelNode> bodyNodes;  ///< "CarBodyRoot" and all below it, parents first
    std::vector<vec3> wheelPlaces;     ///< front left, front right, rear left, rear right; none on the sled
    std::vector<vec3> nailPlaces;      ///< in a wheel's frame; the distant form has none
    float wheelRadius = 0, rimRadius = 0;
    float rimFace = 0;  ///< x of the rim's lip, in a wheel's frame
    float sinkOfFlatTyre() const { return (wheelRadius - rimRadius) * 0.68f; }
    vec3 ownColour{1};
    Bounds bounds;

    /// Writes the vertices of a section, bent and coloured as `look` says, and moved by `place`.
    void pose(const CarSection& section, const mat4& place, const SectionLook& look, std::span<CarVertex> out) const;

    struct Meeting {
        float distance;
        vec3 normal;
    };
    /// The nearest triangle along a ray in the section's frame. Dents do not matter.
    std::optional<Meeting> meet(const CarSection& section, const Ray& ray, float length) const;

private:
    void flatten(CarVertex& tyre, vec4& colour) const;
    void readBody();
    void readWheel(const ModelNode& node);
    void addWheelFittings();
    mat4 wheelRest(int wheel) const;
    const ModelMesh& dressed(const std::string& name, const ModelMesh& mesh);
    std::vector<vec3> crushedNose(const Bounds& plate) const;
    void addMeshesOf(const ModelNode& node, const mat4& rest, vec3 pivot);
    void addSection(const std::string& name, const ModelMesh& mesh, const mat4& rest, vec3 pivot = vec3(0));

    std::shared_ptr<const Model> file;
    Registration registration;
    std::list<ModelMesh> madeMeshes;  ///< in place of those of the file; sections point into them
};
