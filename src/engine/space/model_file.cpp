// Reads the part of glTF that our art scripts write. Every number of the file is checked before it is used as an index.
#include "engine/data/json.h"
#include "engine/space/model.h"
#include <algorithm>
#include <bit>
#include <cstring>
#include <stdexcept>

namespace {

void require(bool holds, const std::string& otherwise) {
    if (!holds) throw std::runtime_error(otherwise);
}

/// A place in the file's table of contents. What is not there reads as empty.
class Entry {
public:
    // Keeps only a pointer, so the Json must outlive every Entry made from it. It converts
    // implicitly, which lets loops over `items()` yield entries.
    Entry(const Json& json) : json(&json) {}
    explicit operator bool() const { return json->kind != Json::Kind::none; }
    Entry operator[](std::string_view name) const {
        // Names and items run in parallel: the name at position 2 belongs to item 2. An unknown
        // name gives `nothing`, so a chain like file["scenes"][0]["nodes"] needs no test at each
        // step.
        auto found = std::find(json->names.begin(), json->names.end(), name);
        return found == json->names.end() ? nothing : json->items[found - json->names.begin()];
    }
    // A negative index turns into a huge size_t and so reads as `nothing` too.
    Entry operator[](int index) const { return size_t(index) < json->items.size() ? json->items[index] : nothing; }
    /// The item that another entry points at.
    Entry at(Entry index) const {
        // Stricter than the brackets: a missing index or one past the end throws, as a link that
        // leads nowhere means a damaged file.
        require(index && index.count() < json->items.size(), "an index points at nothing");
        return json->items[index.count()];
    }
    const std::vector<Json>& items() const { return json->items; }
    const std::vector<std::string>& names() const { return json->names; }
    const std::string& text() const { return json->text; }
    bool isNumber() const { return json->kind == Json::Kind::number; }
    bool flag() const { return json->number != 0; }
    float number(float otherwise = 0) const { return isNumber() ? float(json->number) : otherwise; }
    size_t count() const {
        // Must come before the conversion, which is undefined for numbers that size_t cannot hold.
        // NaN fails both comparisons and is refused as well.
        require(json->number >= 0 && json->number < 1e9, "a count is out of range");
        return size_t(json->number);
    }
    vec3 vector(float otherwise = 0) const {
        return {(*this)[0].number(otherwise), (*this)[1].number(otherwise), (*this)[2].number(otherwise)};
    }

private:
    static inline const Json nothing;
    const Json* json;
};

template<class T> T numberAt(const char* bytes) {
    T value;
    // Copied, because the value may lie at an address that is not aligned for T. The caller has to
    // make sure that enough bytes are there.
    std::memcpy(&value, bytes, sizeof value);
    return value;
}

/// Numbers or vectors among the file's bytes.
class Numbers {
public:
    /// `where` names a view and an offset in it.
    Numbers(Entry file, std::string_view binary, Entry where, Entry componentType, size_t parts, size_t count)
        : type(Type(componentType.count())) {
        Entry view = file["bufferViews"].at(where["bufferView"]);
        size = type == real || type == whole32 ? 4 : type == whole16 ? 2 : type == whole8 || type == signed8 ? 1 : 0;
        require(size, "a list of numbers has an unknown type");
        // A stride of 0 means tightly packed: three floats give max(0, 12) = 12 bytes from item to
        // item.
        stride = std::max(view["byteStride"].count(), parts * size);
        size_t start = view["byteOffset"].count() + where["byteOffset"].count();
        // The last item needs only its own bytes, not a whole stride: 3 items of 12 bytes at
        // stride 16 take 2 * 16 + 12 = 44. A count of 0 is refused first, or count - 1 would wrap
        // round.
        require(count && start + (count - 1) * stride + parts * size <= binary.size(), "the file is cut short");
        bytes = binary.data() + start;
    }

    // Checks nothing: index and part must be below the counts given to the constructor. A single
    // byte is widened without its sign, which `value` restores for signed8.
    uint32_t whole(size_t index, size_t part = 0) const {
        const char* at = bytes + index * stride + part * size;
        return size == 4 ? numberAt<uint32_t>(at) : size == 2 ? numberAt<uint16_t>(at) : uint8_t(*at);
    }

    /// Whole numbers count as shares of their largest.
    float value(size_t index, size_t part) const {
        uint32_t bits = whole(index, part);
        if (type == real) return std::bit_cast<float>(bits);
        // A whole8 of 255 gives 1. A signed8 stored as 129 is -127 again after the cast and gives
        // -1.
        return type == signed8 ? int8_t(bits) / 127.f : bits / (type == whole8 ? 255.f : 65535.f);
    }

private:
    // The component type codes of glTF. With int as the fixed underlying type, an unknown code can
    // be held until the constructor refuses it.
    enum Type : int { signed8 = 5120, whole8 = 5121, whole16 = 5123, whole32 = 5125, real = 5126 };
    Type type;
    size_t size, stride;
    const char* bytes;
};

/// A list of vectors; parts that the file lacks are 1. A list without bytes is all 0, but for its `sparse` items.
template<class Vector> std::vector<Vector> readVectors(Entry file, std::string_view binary, Entry index) {
    constexpr size_t longest = 1 << 22;
    Entry accessor = file["accessors"].at(index), sparse = accessor["sparse"], type = accessor["componentType"];
    const std::string& form = accessor["type"].text();
    const size_t parts = form == "VEC2" ? 2 : form == "VEC3" ? 3 : form == "VEC4" ? 4 : 0;
    // The limit matters most for a list without a view: its memory is taken on the word of `count`
    // alone, with no bytes to compare it with.
    require(parts && accessor["count"].count() < longest, "a list of vectors has an unknown form");
    auto vectorAt = [&](const Numbers& numbers, size_t item) {
        // Starting from 1 gives a colour of three parts full cover when it is read as a vec4.
        // Parts beyond the length of Vector are dropped.
        Vector vector(1);
        for (size_t part = 0; part < std::min<size_t>(parts, Vector::length()); ++part)
            vector[part] = numbers.value(item, part);
        return vector;
    };
    std::vector<Vector> list(accessor["count"].count(), Vector(0));
    if (accessor["bufferView"]) {
        Numbers numbers(file, binary, accessor, type, parts, list.size());
        for (size_t i = 0; i < list.size(); ++i) list[i] = vectorAt(numbers, i);
    }
    // Sparse items replace what the list holds so far. With indices 4 and 9, the first value goes
    // to item 4 and the second to item 9.
    if (size_t count = sparse["count"].count()) {
        Numbers places(file, binary, sparse["indices"], sparse["indices"]["componentType"], 1, count);
        Numbers values(file, binary, sparse["values"], type, parts, count);
        for (size_t i = 0; i < count; ++i) {
            require(places.whole(i) < list.size(), "an index points at nothing");
            list[places.whole(i)] = vectorAt(values, i);
        }
    }
    return list;
}

std::vector<uint32_t> readIndices(Entry file, std::string_view binary, Entry index) {
    Entry accessor = file["accessors"].at(index);
    // Made before the list, so a count that the bytes cannot back throws before memory is taken.
    // It also refuses an empty list, on which `readMesh` relies.
    Numbers numbers(file, binary, accessor, accessor["componentType"], 1, accessor["count"].count());
    std::vector<uint32_t> list(accessor["count"].count());
    for (size_t i = 0; i < list.size(); ++i) list[i] = numbers.whole(i);
    return list;
}

void addNormals(ModelMesh& mesh) {
    mesh.nor.assign(mesh.pos.size(), vec3(0));
    for (size_t i = 0; i < mesh.index.size(); i += 3) {
        const uint32_t* corner = &mesh.index[i];
        // Corner 2 comes before corner 1 because x is already mirrored. A file triangle (0,0,0),
        // (1,0,0), (0,1,0) faces +z; its second corner is now (-1,0,0), and this order still gives
        // +z. The length grows with the area, so large triangles weigh more in the sum.
        vec3 first = mesh.pos[corner[0]], normal = glm::cross(mesh.pos[corner[2]] - first, mesh.pos[corner[1]] - first);
        for (int k = 0; k < 3; ++k) mesh.nor[corner[k]] += normal;
    }
    // A corner without a triangle, or whose normals cancel out, points up, since normalizing a
    // zero vector gives NaN.
    for (vec3& normal : mesh.nor) normal = normal == vec3(0) ? vec3(0, 1, 0) : glm::normalize(normal);
}

// Fills one `model` from one file and gives it away at the end, so a reader serves for a single
// `read`. The contents and the binary bytes belong to the caller and must last until then.
class ModelReader {
public:
    ModelReader(const std::string& path, Entry file, std::string_view binary) : file(file), binary(binary) {
        model.path = path;
    }

    Model read() {
        // The light comes first, because materials and meshes ask whether the model is baked.
        // Nodes come after the meshes, because they look up `firstOfMesh`.
        readLight(file["asset"]["extras"]);
        for (Entry mesh : file["meshes"].items()) {
            // Each primitive becomes a mesh of its own. File meshes with 2, 0 and 3 primitives
            // start at 0, 2 and 2.
            firstOfMesh.push_back(int(model.meshes.size()));
            for (Entry primitive : mesh["primitives"].items()) model.meshes.push_back(readMesh(mesh, primitive));
        }
        readNodes(file["scenes"][0]["nodes"], -1);
        require(!model.nodes.empty(), "it holds no node");
        return std::move(model);
    }

private:
    std::string pictureBeside(const std::string& name) const {
        // For the model "cars/red" and the name "paint.png" this is "cars/paint". Without a slash,
        // npos + 1 is 0 and the folder part stays empty.
        return model.path.substr(0, model.path.rfind('/') + 1) + name.substr(0, name.rfind('.'));
    }

    void readLight(Entry extras) {
        if (extras["lightmap"]) model.lightmap = pictureBeside(extras["lightmap"].text());
        Entry first = extras["probes"][0];
        if (!first) return;
        Probe& probe = model.probe.emplace();
        for (int side = 0; side < 6; ++side) probe.cube[side] = first["cube"][side].vector();
        probe.lift = first["lift"].vector();
        if (!first["sun"]) return;
        probe.sunTowards = first["sun"]["towards"].vector();
        probe.sunLight = first["sun"]["light"].vector();
    }

    Material readMaterial(Entry from) const {
        Entry surface = from["pbrMetallicRoughness"], colour = surface["baseColorFactor"];
        Material material{.name = from["name"].text(), .colour = vec4(colour.vector(1), colour[3].number(1))};
        // Roughness 0.2 gives 0.8 * 0.6 = 0.48, and 0.96 if fully metallic. Without a roughness
        // factor the gloss is 0.
        material.gloss =
            (1 - surface["roughnessFactor"].number(1)) * (0.6f + 0.6f * surface["metallicFactor"].number());
        material.shines = from["extensions"]["KHR_materials_unlit"] || from["emissiveFactor"].vector() != vec3(0);
        material.twoSided = from["doubleSided"].flag();
        if (from["alphaMode"].text() == "BLEND") material.blend = Blend::cover;
        // Comes after the alpha mode, so that the name wins over it.
        if (material.name.starts_with("Glow")) {
            material.blend = Blend::add;
            material.shines = true;
        }
        if (Entry texture = surface["baseColorTexture"]; texture && !model.baked()) {
            Entry image = file["images"].at(file["textures"].at(texture["index"])["source"]);
            material.picture = pictureBeside(image["uri"].text());
        }
        return material;
    }

    template<class Vector> std::vector<Vector> perVertex(Entry index, size_t count, Vector otherwise) const {
        // A missing list is filled up and one of another length refused, so that each corner has
        // its entry.
        if (!index) return std::vector<Vector>(count, otherwise);
        auto list = readVectors<Vector>(file, binary, index);
        require(list.size() == count, "the lists of a mesh differ in length");
        return list;
    }

    static std::vector<vec3> mirrored(std::vector<vec3> list) {
        for (vec3& vector : list) vector.x = -vector.x;
        return list;
    }

    ModelMesh readMesh(Entry whole, Entry primitive) const {
        Entry attributes = primitive["attributes"];
        ModelMesh mesh{.name = whole["name"].text()};
        if (primitive["material"]) mesh.material = readMaterial(file["materials"].at(primitive["material"]));
        // Sets the count that the other lists must match. Without positions `readVectors` throws.
        mesh.pos = mirrored(readVectors<vec3>(file, binary, attributes["POSITION"]));
        size_t count = mesh.pos.size();
        for (vec3 point : mesh.pos) {
            // NaN fails this comparison too, so neither it nor infinity gets into the bounds.
            require(glm::all(glm::lessThan(glm::abs(point), vec3(1e6f))), "a point lies nowhere");
            mesh.bounds.add(point);
        }
        mesh.index = readIndices(file, binary, primitive["indices"]);
        // `max_element` may be dereferenced because `readIndices` returns no empty list. With 4
        // points the largest index allowed is 3.
        require(mesh.index.size() % 3 == 0 && *std::max_element(mesh.index.begin(), mesh.index.end()) < count,
                "a triangle lacks a corner");
        if (attributes["NORMAL"]) mesh.nor = mirrored(perVertex(attributes["NORMAL"], count, vec3(0)));
        else if (!model.baked()) addNormals(mesh);
        mesh.uv = perVertex(attributes["TEXCOORD_0"], count, vec2(0));
        // The half rounds, as the conversion to bytes cuts off: 0.5 becomes 128, and 1 becomes
        // 255.5 and then 255.
        for (vec4 colour : perVertex(attributes["COLOR_0"], count, vec4(1)))
            mesh.colour.emplace_back(glm::clamp(colour, 0.f, 1.f) * 255.f + 0.5f);
        // The shapes gathered so far give the place of the next name. A target without positions
        // or normals gets differences of 0.
        for (Entry target : primitive["targets"].items())
            mesh.shapes.push_back({whole["extras"]["targetNames"][int(mesh.shapes.size())].text(),
                                   mirrored(perVertex(target["POSITION"], count, vec3(0))),
                                   mirrored(perVertex(target["NORMAL"], count, vec3(0)))});
        return mesh;
    }

    void readNodes(Entry indices, int parent) {
        for (Entry index : indices.items()) {
            // In a tree each node is met once. A node that is its own child would recurse for
            // ever; in a file of one node, the second visit finds 1 < 1 false and throws.
            require(model.nodes.size() < file["nodes"].items().size(), "its nodes form no tree");
            Entry from = file["nodes"].at(index), turn = from["rotation"], extras = from["extras"];
            ModelNode node{.name = from["name"].text(), .parent = parent};
            node.at = from["translation"].vector() * vec3(-1, 1, 1);
            node.scale = from["scale"].vector(1);
            // Mirroring x keeps turns about x and reverses those about y and z. The file puts w
            // last, glm's constructor takes it first; without a rotation the result is no turn.
            node.turn = glm::quat(turn[3].number(1), turn.vector() * vec3(1, -1, -1));
            if (from["mesh"]) {
                node.meshCount = int(file["meshes"].at(from["mesh"])["primitives"].items().size());
                // A mesh without primitives gives -1, as its entry in `firstOfMesh` would point at
                // the next mesh's triangles.
                node.mesh = node.meshCount ? firstOfMesh[from["mesh"].count()] : -1;
            }
            for (const std::string& name : extras.names())
                if (extras[name].isNumber()) node.numbers[name] = extras[name].number();
            model.nodes.push_back(std::move(node));
            // The node is stored before its children, which keeps parents first. They get its
            // index, not a pointer, because the vector may move as it grows.
            readNodes(from["children"], int(model.nodes.size()) - 1);
        }
    }

    Entry file;
    std::string_view binary;
    Model model;
    std::vector<int> firstOfMesh;
};

}

Model readModel(const std::string& path, const std::string& bytes) {
    constexpr size_t contentsStart = 20, chunkHead = 8;
    // The length test also covers the read at byte 12 below.
    require(bytes.size() > contentsStart && bytes.starts_with("glTF"), "this is no model file");
    size_t contentsLength = numberAt<uint32_t>(bytes.data() + 12);
    require(contentsStart + contentsLength <= bytes.size(), "the file is cut short");
    Json contents;
    require(Json::read(bytes.substr(contentsStart, contentsLength), contents), "its table of contents is damaged");
    // Without a binary part this would lie past the end, and `substr` would throw
    // std::out_of_range, which is no std::runtime_error and would slip past `loadModel`. With 100
    // bytes of contents in a file of 120, 128 becomes 120 and the rest is empty.
    size_t binaryStart = std::min(contentsStart + contentsLength + chunkHead, bytes.size());
    return ModelReader(path, contents, std::string_view(bytes).substr(binaryStart)).read();
}
