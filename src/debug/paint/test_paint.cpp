/*
 * Loads three pictures, sets up a PaintData on the first frame and then gives it one dab per frame
 * at the first finger's place on the sheet. The sheet must show its picture before InitData, which
 * copies what the image shows.
 */
#include "debug/paint/paint_data.h"
#include "engine/engine.h"
#include "engine/space/drawn_pictures.h"

namespace {
// A drawn picture goes before a PNG file of the same path.
Picture pictureNamed(const std::string& path) {
    if (auto drawn = drawnPicture(path)) return *drawn;
    std::string bytes;
    resources().read(path + ".png", bytes);
    if (auto picture = Picture::fromPng(bytes)) return *picture;
    throw std::invalid_argument("there is no picture " + path);
}

/// Paints with a `PaintData` where a finger lies on its image. A ray's hit knows no texture coordinate, so it is flat.
class TestPaint : public Component, public PointerListener {
public:
    SETTING(std::string, BrushTex, "spot");
    SETTING(std::string, FromTex);
    SETTING(std::string, ToTex);
    SETTING(PaintType, paintType, PaintType::Paint);
    SETTING(float, PaintSpeed, 0.1f);
    BIND(Image, Sheet);
    BIND(Text, ShareText);

    void onFirstFrame() override {
        Sheet->show(pictureNamed(FromTex));
        CurPaintData.InitData(Sheet, pictureNamed(BrushTex), pictureNamed(ToTex));
        CurPaintData.CurType = paintType;
        CurPaintData.PaintSpeed = PaintSpeed;
    }

    void onFrame() override {
        auto fingers = ui::fingers();
        if (fingers.empty()) return;
        // The sheet's centre is 0.5, so a quarter of its width to the right gives 0.75.
        vec2 uv = ui::localIn(&Sheet->node(), fingers.front().place()) / Sheet->extent + 0.5f;
        if (glm::clamp(uv, 0.0f, 1.0f) != uv) return;
        bool painted = false, done = CurPaintData.PaintColor(uv, painted);
        // Between uploads there is no count, and the text would drop to 0 %.
        if (CurPaintData.CurNeexPaintCount != PaintData::notCounted)
            ShareText->text = done ? "Done" : formatText("{0} %", int(100 * CurPaintData.GetFinishedPercent()));
    }

private:
    PaintData CurPaintData;
};
COMPONENT(TestPaint);
}
