/*
 * Paints into pixel buffers whose lowest row comes first, while the sprite on the screen has its
 * highest row first, so pixels are flipped on their way in and out. InitData has to run before
 * anything else, as it makes the sprite, the buffers and the brush's opacities. Each dab changes
 * the buffers alone. An upload, at most one every 0.02 s of game time, carries them to the sprite
 * and renews the count that decides whether the surface is done.
 */
#include "debug/paint/paint_data.h"
#include "engine/core/world.h"
#include "engine/ui/canvas/sprite_pixels.h"
#include <algorithm>

namespace {
constexpr double uploadInterval = 0.02;

// Takes whole rows from the end, so rows a, b, c come out as c, b, a and a second call restores
// them. The number of pixels must be a multiple of `width`, or the loop would step past the
// beginning.
PaintData::Pixels upsideDown(const PaintData::Pixels& pixels, int width) {
    PaintData::Pixels turned;
    turned.reserve(pixels.size());
    for (auto row = pixels.end(); row != pixels.begin(); row -= width) turned.insert(turned.end(), row - width, row);
    return turned;
}
}

void PaintData::InitData(Image* material, const Picture& brush, const Picture& target) {
    const auto& shown = material->shown();
    if (!shown || shown->picture.width != target.width || shown->picture.height != target.height)
        throw std::invalid_argument("the picture to paint on and the one to paint in differ in size");
    material->picture = FromTex = std::make_shared<Sprite>(sprites::pixelsOf(*shown));
    ColorArray = upsideDown(FromTex->picture.pixels, FromTex->width);
    ToColors = upsideDown(target.pixels, target.width);
    PaintPercent.assign(ColorArray.size(), 0);
    // Needs ColorArray filled. With 1000 covered pixels the threshold is 500.
    PixelCount = int(m_NeedClearPercent * float(countUnwiped()));
    brushSize = {brush.width, brush.height};
    BrushArray.clear();
    for (glm::u8vec4 pixel : upsideDown(brush.pixels, brush.width)) BrushArray.push_back(pixel.a);
}

bool PaintData::PaintColor(vec2 uv, bool& painted) {
    // The brush is centred on the touch: at 0.5 on a sheet 100 wide, a brush 5 wide starts at
    // 47.5, rounded to 48, and covers 48 to 52.
    vec2 corner = uv * FromTex->size() - vec2(brushSize) * 0.5f;
    int left = int(std::nearbyint(corner.x)), bottom = int(std::nearbyint(corner.y));
    for (int j = 0; j < brushSize.y; ++j)
        for (int i = 0; i < brushSize.x; ++i)
            if (int x = left + i, y = bottom + j; x >= 0 && y >= 0 && x < FromTex->width && y < FromTex->height)
                dab(x + FromTex->width * y, BrushArray[i + brushSize.x * j], painted);
    CurNeexPaintCount = ApplayTex();
    return CurNeexPaintCount < PixelCount;
}

/// In single precision, where ten steps of 0.1 reach 1.
void PaintData::dab(size_t pixel, uint8_t brush, bool& painted) {
    glm::u8vec4& colour = ColorArray[pixel];
    if (CurType == PaintType::Paint) {
        float share = PaintPercent[pixel] =
            std::clamp(PaintPercent[pixel] + PaintSpeed * float(brush) / 255, 0.0f, 1.0f);
        // The share grows with each dab and is applied to the colour already mixed, so full dabs
        // of 0.1 leave 0.9, then 0.72 of the old colour.
        colour = glm::u8vec4(vec4(colour) + (vec4(ToColors[pixel]) - vec4(colour)) * share);
        painted |= brush != 0;
    } else if (CurType == PaintType::Clear) {
        painted |= colour.a > m_ErasePercent;
        // At speed 0.1 a full dab takes 25.5 off and the fraction is cut: 255, 229, 203, 177, 151,
        // 125, 99. The sixth dab wipes the pixel.
        colour.a = uint8_t(std::clamp(float(colour.a) - PaintSpeed * float(brush), 0.0f, 255.0f));
    }
}

int PaintData::ApplayTex() {
    if (m_PaintTime >= world().clocks.game) return notCounted;
    m_PaintTime = world().clocks.game + uploadInterval;
    FromTex->picture.pixels = upsideDown(ColorArray, FromTex->width);
    ++FromTex->version;
    if (CurType == PaintType::Clear) return countUnwiped();
    if (CurType != PaintType::Paint) return notCounted;
    return int(std::ranges::count_if(PaintPercent, [](float share) { return share < 1; }));
}

int PaintData::countUnwiped() const {
    return int(std::ranges::count_if(ColorArray, [](glm::u8vec4 pixel) { return pixel.a > m_ErasePercent; }));
}

float PaintData::GetFinishedPercent() const {
    auto all = float(ColorArray.size());
    // Reaches 1 at the threshold, not at an empty sheet: of 1000 pixels with a threshold of 500,
    // 750 left give 0.5.
    return std::clamp((all - float(CurNeexPaintCount)) / (all - float(PixelCount)), 0.0f, 1.0f);
}
