#pragma once
#include "car/model/car_shape.h"

/// The corners of a triangle, which begins at that index, on the closed, whole car.
inline std::array<CarVertex, 3> cornersOf(const CarShape& shape, const CarSection& section, uint32_t index) {
    std::array<CarVertex, 3> corners;
    for (CarVertex& corner : corners) {
        corner = shape.vertices[shape.indices[index++]];
        corner.position = section.rest * vec4(corner.position, 1);
        corner.normal = glm::mat3(section.rest) * corner.normal;
    }
    return corners;
}

/// The texels of the paint picture that lie under one triangle, row by row. Those on an edge belong to both sides.
class TexelRows {
public:
    TexelRows(const std::array<CarVertex, 3>& corners, glm::ivec2 size)
        : size(size), start(vec2(corners[0].paint) * vec2(size) - 0.5f),
          toB(vec2(corners[1].paint - corners[0].paint) * vec2(size)),
          toC(vec2(corners[2].paint - corners[0].paint) * vec2(size)), area(toB.x * toC.y - toB.y * toC.x) {}

    /// Of the three corners in a texel; their sum is 1.
    vec3 sharesAt(vec2 texel) const {
        const vec2 off = texel - start;
        const float ofB = (off.x * toC.y - off.y * toC.x) / area, ofC = (toB.x * off.y - toB.y * off.x) / area;
        return {1 - ofB - ofC, ofB, ofC};
    }

    /// `visit(y, first, last)` gets the first and the last texel of each row.
    template<class Visit> void each(Visit visit) const {
        constexpr float leastArea = 1e-5f, slack = 0.01f, sharedEdge = 1e-3f;
        if (std::abs(area) < leastArea) return;
        const vec3 gains = vec3(toB.y - toC.y, toC.y, -toB.y) / area;  // of the shares, from one texel to the next
        const vec2 low = glm::min(vec2(0), glm::min(toB, toC)) - slack,
                   high = glm::max(vec2(0), glm::max(toB, toC)) + slack;
        const int top = std::max(int(std::ceil(start.y + low.y)), 0);
        const int bottom = std::min(int(std::floor(start.y + high.y)), size.y - 1);
        for (int y = top; y <= bottom; y++) {
            const vec3 shares = sharesAt({start.x, y}) + sharedEdge;
            float left = low.x, right = high.x;
            for (int corner = 0; corner < 3; corner++) {
                if (gains[corner] > 0) left = std::max(left, -shares[corner] / gains[corner]);
                else if (gains[corner] < 0) right = std::min(right, -shares[corner] / gains[corner]);
                else if (shares[corner] < 0) right = left - 1;
            }
            const int first = std::max(int(std::ceil(start.x + left)), 0);
            const int last = std::min(int(std::floor(start.x + right)), size.x - 1);
            if (first <= last) visit(y, first, last);
        }
    }

private:
    glm::ivec2 size;
    vec2 start, toB, toC;
    float area;
};
