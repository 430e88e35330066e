#pragma once
#include "engine/data/enum_names.h"
#include "engine/ui/widgets/image.h"

enum class PaintType { Paint = 0, Clear = 10 };
ENUM_NAMES(PaintType, Paint, Clear);

/// A brush that works on the processor: it paints another picture in, or wipes the cover out, and counts what is left.
/// Its pixels lie row by row from the bottom, as texture coordinates count.
class PaintData {
public:
    using Pixels = std::vector<glm::u8vec4>;
    static constexpr int notCounted = 10000000;

    PaintType CurType = PaintType::Paint;
    float PaintSpeed = 0.1f;
    Pixels ColorArray, ToColors;
    std::vector<float> PaintPercent;
    int PixelCount = 0;         ///< with fewer left than this, the surface is done
    int CurNeexPaintCount = 0;  ///< left at the last upload

    /// The image shows a copy of its picture from now on. Throws unless `target` is as large as that.
    void InitData(Image* material, const Picture& brush, const Picture& target);
    /// True when the surface is done. `painted` is set when the dab has met something, and never cleared.
    bool PaintColor(vec2 uv, bool& painted);
    int ApplayTex();  ///< shows the pixels and counts what is left; `notCounted` within 0.02 s of the last time
    float GetFinishedPercent() const;

private:
    void dab(size_t pixel, uint8_t brush, bool& painted);
    int countUnwiped() const;

    static constexpr int m_ErasePercent = 120;  ///< a pixel with more cover than this is not wiped yet
    static constexpr float m_NeedClearPercent = 0.5f;
    std::shared_ptr<Sprite> FromTex;
    std::vector<uint8_t> BrushArray;
    glm::ivec2 brushSize{0};
    double m_PaintTime = 0;  ///< of the next upload, on the game clock
};
