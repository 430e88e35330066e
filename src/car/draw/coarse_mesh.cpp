/*
 * Thins out a section in two passes: the first files every vertex under a grid cube and picks one
 * of the shape's own vertices for each, the second sends the triangles' corners to those picks.
 */
#include "car/draw/coarse_mesh.h"

std::vector<uint32_t> coarseIndicesOf(const CarShape& shape, const CarSection& section) {
    constexpr float cubeSize = 0.1f;  // metres
    std::unordered_map<int, uint32_t> chosen;
    std::vector<int> cubes(section.vertexCount);
    for (uint32_t i = 0; i < section.vertexCount; i++) {
        const uint32_t index = section.firstVertex + i;
        const CarVertex& vertex = shape.vertices[index];
        const glm::ivec3 cube = (vertex.position - section.bounds.low) / cubeSize;
        // Ten bits for y and z keep the keys apart below 1024 cubes, about 102 m: cube (2, 1, 3)
        // becomes 2098179.
        cubes[i] = cube.x << 20 | cube.y << 10 | cube.z;
        uint32_t& best = chosen.try_emplace(cubes[i], index).first->second;
        // The brightest stands for all, or the dark gap beside a door would spread over it.
        if (vertex.colour.g > shape.vertices[best].colour.g) best = index;
    }
    std::vector<uint32_t> indices;
    for (uint32_t i = section.firstIndex; i < section.firstIndex + section.indexCount; i += 3) {
        auto corner = [&](uint32_t k) { return chosen[cubes[shape.indices[i + k] - section.firstVertex]]; };
        const uint32_t a = corner(0), b = corner(1), c = corner(2);
        if (a != b && b != c && c != a) indices.insert(indices.end(), {a, b, c});
    }
    return indices;
}
