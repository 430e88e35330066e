#include "car/draw/car_shadow.h"
#include "car/model/car_model.h"
#include "engine/core/world.h"

namespace {

/// Draws one car with two calls. Whatever moves, bends or changes colour is put into its vertices on the processor,
/// and only when it changes: no shader knows of dents, lids or wheels.
class CarMover : public Mover {
public:
    explicit CarMover(CarModel& model);

    void update() override;
    Bounds bounds() const override;
    void drawShadow(const Shot& shot) const override;
    void draw(const Shot& shot) const override { drawSections(shot, false); }
    void drawClear(const Shot& shot) const override { drawSections(shot, true); }

private:
    /// A section as the vertices hold it.
    struct Posed {
        std::optional<mat4> place;  ///< none: hidden
        SectionLook look;
    };

    void followNodes();
    void followPaint();
    void uploadTiles(const CarPaint& layers, const std::vector<bool>& tiles);
    void drawSections(const Shot& shot, bool glass) const;

    CarModel& model;
    const CarShape& shape;
    std::vector<Posed> posed;
    std::vector<CarVertex> scratch;
    Mesh mesh;
    Texture paint;
    CarShadow shadow;
    bool castsShadow = false;
    uint64_t lastFrame = 0;  ///< in which it was drawn
};

CarMover::CarMover(CarModel& model) : model(model), shape(model.shape()), posed(shape.sections.size()), shadow(shape) {
    mesh.make(shape.vertices.data(), shape.vertices.size() * sizeof(CarVertex), sizeof(CarVertex),
              {{3, GL_FLOAT, false}, {3, GL_FLOAT, false}, {3, GL_FLOAT, false}, {4, GL_UNSIGNED_BYTE, true}},
              shape.indices, true);
}

void CarMover::update() {
    followNodes();
    followPaint();
    bool casts = model.shadow && model.shadow->active();
    if (std::exchange(castsShadow, casts) != casts) touch();
}

void CarMover::followNodes() {
    for (size_t i = 0; i < posed.size(); i++) {
        const CarModel::Piece& piece = model.pieces()[i];
        std::optional<mat4> now = model.placeOf(piece);
        if (now == posed[i].place && piece.look == posed[i].look) continue;
        posed[i] = {now, piece.look};
        touch();
        if (!now) continue;
        const CarSection& section = shape.sections[i];
        scratch.resize(section.vertexCount);
        shape.pose(section, *now, piece.look, scratch);
        glBindBuffer(GL_ARRAY_BUFFER, mesh.vertices);
        glBufferSubData(GL_ARRAY_BUFFER, GLintptr(section.firstVertex * sizeof(CarVertex)),
                        GLsizeiptr(scratch.size() * sizeof(CarVertex)), scratch.data());
    }
}

void CarMover::followPaint() {
    // A change of the whole car would not fit into one frame: it sweeps over the car within a few.
    constexpr int texelsInAFrame = 70'000, framesForAll = 100;
    uint64_t passed = world().frameNumber - std::exchange(lastFrame, world().frameNumber);
    int frames = paint ? int(std::clamp<uint64_t>(passed, 1, framesForAll)) : framesForAll;
    CarPaint* layers = model.paintInUse();
    if (!layers) return;
    auto change = layers->develop(frames * texelsInAFrame);
    if (bool(paint) == layers->blank()) {
        paint = layers->blank() ? Texture() : Texture(layers->width, layers->height, layers->pixels().data());
        return touch();
    }
    if (!change || !paint) return;
    uploadTiles(*layers, change->tiles);
    for (size_t i = 0; i < posed.size(); i++) {
        const CarSection& section = shape.sections[i];
        if (section.surface == CarSurface::none || !posed[i].place) continue;
        Bounds changed = change->places[size_t(section.surface)];
        if (changed.empty()) continue;
        float margin = posed[i].look.weights == SectionLook().weights ? 0.02f : 0.25f;  // a dent has moved the skin
        touch(
            Bounds{changed.low - margin, changed.high + margin}.through(*posed[i].place * glm::inverse(section.rest)));
    }
}

void CarMover::uploadTiles(const CarPaint& layers, const std::vector<bool>& tiles) {
    constexpr int side = CarPaint::tile;
    int columns = layers.width / side;
    paint.bind(0);
    glPixelStorei(GL_UNPACK_ROW_LENGTH, layers.width);
    for (int first = 0; first < int(tiles.size()); first++) {
        if (!tiles[size_t(first)]) continue;
        int end = first + 1;  // neighbours in a row go up together
        while (end % columns && tiles[size_t(end)]) end++;
        int x = first % columns * side, y = first / columns * side;
        glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, (end - first) * side, side, GL_RGBA, GL_UNSIGNED_BYTE,
                        &layers.pixels()[size_t(y * layers.width + x)]);
        first = end - 1;
    }
    glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
}

Bounds CarMover::bounds() const {
    Bounds all = castsShadow ? shadow.bounds() : Bounds();
    for (size_t i = 0; i < posed.size(); i++)
        if (posed[i].place) all.add(shape.sections[i].bounds.through(*posed[i].place));
    constexpr float sagOfBumper = 0.08f;
    return {all.low - sagOfBumper, all.high + sagOfBumper};
}

void CarMover::drawShadow(const Shot& shot) const {
    if (castsShadow && !shot.mirrored) shadow.draw(shot, place);
}

void CarMover::drawSections(const Shot& shot, bool glass) const {
    Program& program =
        Program::shared("car", "car", std::string(glass ? "#define GLASS\n" : "") + (paint ? "#define PAINT\n" : ""));
    program.use();
    program.set("uToScreen", shot.toScreen * place);
    program.set("uPlace", place);
    program.set("uEye", shot.view.eye);
    shot.light.apply(program);
    paint.bind(0);
    useBlend(glass ? Blend::cover : Blend::solid);

    uint32_t first = 0, end = 0;  // sections whose indices follow one another go out in one call
    auto flush = [&] {
        if (end > first) mesh.draw(first, end - first);
    };
    for (size_t i = 0; i < posed.size(); i++) {
        const CarSection& section = shape.sections[i];
        if (section.glass != glass || !posed[i].place) continue;
        if (section.firstIndex != end) {
            flush();
            first = section.firstIndex;
        }
        end = section.firstIndex + section.indexCount;
    }
    flush();
}

}

DRAWN_BY(CarModel, CarMover);
