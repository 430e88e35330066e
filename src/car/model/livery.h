#pragma once
#include "car/model/car_shape.h"
#include "engine/data/page_vector.h"

enum class PanelFacing : uint8_t { any, aside, up, ahead };

/// A picture on a car. It fills a cube of -1..1, which `toCar` places on the closed, whole car, and sticks to the
/// painted panels in there that face that way, up to the edge where the car turns another way.
struct Sticker {
    std::string name, png;  ///< the content of a file; the name is for complaints about it
    vec4 ink{1};            ///< multiplies its colours
    mat4 toCar{1};
    bool asHighAsPictured = false;  ///< its height follows from its width
    PanelFacing facing = PanelFacing::any;
};

/// All decals of a car in one picture, which lies on the car as its paint picture does.
class Livery {
public:
    static constexpr float carSide = 5.8f;  ///< metres that the paint picture of a usual car spans

    /// Safe on any thread. Later stickers lie on earlier ones. `width` is a multiple of 256, and spans `side` metres.
    Livery(const CarShape& shape, int width, const std::vector<Sticker>& stickers, float side = carSide);

    const int width, height;
    PageVector<glm::u8vec4> pixels;  ///< already multiplied with how much they cover (last number)
};
