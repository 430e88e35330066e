/*
 * Keeps one car's triangles in a single vertex buffer and a texture, and reports through touch
 * which region has changed. update first compares each section's place and look with those last
 * uploaded and poses the ones that differ, then brings the texture up to date from the paint
 * layers or, without them, from the livery. Drawing only reads this state, so it shows what the
 * last update left. Mirrored views take coarse indices, which lie behind the full ones in the same
 * buffer.
 */
#include "car/draw/car_shadow.h"
#include "car/draw/coarse_mesh.h"
#include "car/draw/crumbs.h"
#include "car/draw/soft_tile.h"
#include "car/draw/wet_skin.h"
#include "car/model/car_model.h"
#include "engine/core/world.h"
#include "engine/draw/sieve.h"
#include <cstring>

namespace {

/// In the section's own frame, however its shapes bend it.
Bounds reachOf(const CarShape& shape, const CarSection& section) {
    Bounds reach = section.bounds;
    for (uint32_t i = 0; i < section.vertexCount && !section.shapes.empty(); i++) {
        // Adding up the negative and the positive offsets separately covers every mix of bends
        // with weights from 0 to 1. Offsets of -0.1, 0.03 and -0.05 around 1 give 0.85 to 1.03.
        vec3 low = shape.vertices[section.firstVertex + i].position, high = low;
        for (const ModelMesh::Shape& bend : section.shapes) {
            low += glm::min(bend.pos[i], 0.f);
            high += glm::max(bend.pos[i], 0.f);
        }
        reach.add(Bounds{low, high});
    }
    return reach;
}

/// Draws one car with two calls. Whatever moves, bends or changes colour is put into its vertices on the processor,
/// and only when it changes: no shader knows of dents, lids or wheels.
class CarMover : public Mover {
public:
    explicit CarMover(CarModel& model);

    void update() override;
    Extent extent() const override;
    void drawShadow(const Shot& shot) const override;
    void draw(const Shot& shot) const override { drawSections(shot, false); }
    void drawClear(const Shot& shot) const override { drawSections(shot, true); }

private:
    /// A section as the vertices hold it.
    struct Posed {
        std::optional<mat4> place;  ///< none: hidden
        SectionLook look;
        Bounds reach;  ///< in the car's frame
    };
    struct Run {
        uint32_t first, count;  ///< of indices
    };

    void followNodes();
    void touchChange(const CarSection& section, const Posed& before, const Posed& now);
    void followPaint();
    void followLivery();
    void followWater(const WaterFilm* film, const Bounds& changed);
    void uploadTiles(const CarPaint& layers, const std::vector<bool>& tiles);
    void uploadSoftly(const CarPaint& layers, const std::vector<bool>& tiles);
    void drawSections(const Shot& shot, bool glass) const;

    CarModel& model;
    const CarShape& shape;
    std::vector<Posed> posed;
    std::vector<Bounds> reaches;  ///< of each section, in its own frame
    std::vector<Run> coarse;      ///< each section as the floor mirrors it
    std::vector<vec3> points;     ///< of the posed vertices, for a `Sieve`; none on a graphics card
    std::vector<CarVertex> scratch;
    Mesh mesh;
    Texture paint;
    std::shared_ptr<const Livery> livery;  ///< that `paint` shows, while there are no other layers
    bool outlinesAreSoft = false;          ///< of rust and scratches
    std::optional<WetSkin> wet;
    std::optional<Crumbs> crumbs;
    CarShadow shadow;
    bool castsShadow = false;
    float opacity = 1;
    uint64_t lastFrame = 0;  ///< in which it was drawn
};

CarMover::CarMover(CarModel& model) : model(model), shape(model.shape()), posed(shape.sections.size()), shadow(shape) {
    std::vector<uint32_t> indices = shape.indices;
    for (const CarSection& section : shape.sections) {
        const std::vector<uint32_t> few = coarseIndicesOf(shape, section);
        // The start is noted before the indices are appended. After 3000 full indices, a first
        // section with 120 coarse ones gets {3000, 120} and the next starts at 3120.
        coarse.push_back({uint32_t(indices.size()), uint32_t(few.size())});
        indices.insert(indices.end(), few.begin(), few.end());
        reaches.push_back(reachOf(shape, section));
    }
    // Filled only without a graphics card; followNodes and drawSections take an empty list as the
    // sign that there is one.
    if (!hasGraphicsCard()) points.resize(shape.vertices.size());
    // The attribute list has to match the fields of CarVertex in order and size.
    mesh.make(shape.vertices.data(), shape.vertices.size() * sizeof(CarVertex), sizeof(CarVertex),
              {{3, GL_FLOAT, false}, {3, GL_FLOAT, false}, {3, GL_FLOAT, false}, {4, GL_UNSIGNED_BYTE, true}}, indices,
              true);
}

void CarMover::update() {
    followNodes();
    followPaint();
    bool casts = model.shadow && model.shadow->active();
    // exchange stores the new value and returns the old one, so the car is touched once per change
    // and not in every frame.
    if (std::exchange(castsShadow, casts) != casts) touch();
    if (std::exchange(opacity, model.opacity) != model.opacity) touch();
}

void CarMover::followNodes() {
    for (size_t i = 0; i < posed.size(); i++) {
        const CarModel::Piece& piece = model.pieces()[i];
        std::optional<mat4> now = model.placeOf(piece);
        // Places start out as none, so the first update poses every section that is shown.
        if (now == posed[i].place && piece.look == posed[i].look) continue;
        const CarSection& section = shape.sections[i];
        scratch.resize(section.vertexCount);
        if (now) shape.pose(section, *now, piece.look, scratch);
        const Posed fresh{now, piece.look, now ? reaches[i].through(*now) : Bounds()};
        // Has to follow the posing above, because touchChange compares against the new vertices in
        // scratch.
        touchChange(section, std::exchange(posed[i], fresh), fresh);
        // A hidden section keeps stale vertices in the buffer. drawSections skips it, and once it
        // is shown again its place differs and it is posed anew.
        if (!now) continue;
        if (!points.empty()) std::ranges::transform(scratch, &points[section.firstVertex], &CarVertex::position);
        glBindBuffer(GL_ARRAY_BUFFER, mesh.vertices);
        glBufferSubData(GL_ARRAY_BUFFER, GLintptr(section.firstVertex * sizeof(CarVertex)),
                        GLsizeiptr(scratch.size() * sizeof(CarVertex)), scratch.data());
    }
}

/// A nut that turns or a dent that blinks must not have the whole car drawn anew. `scratch` holds the new vertices.
void CarMover::touchChange(const CarSection& section, const Posed& before, const Posed& now) {
    if (before.place != now.place) {
        if (section.surface == CarSurface::body) return touch();  // and all the rest goes along
        // Both regions count: the one it has left and the one it now covers.
        touch(before.reach);
        return touch(now.reach);
    }
    if (!now.place) return;
    // The old vertices are not kept anywhere, so they are worked out again from the old look.
    std::vector<CarVertex> old(scratch.size());
    shape.pose(section, *before.place, before.look, old);
    auto differs = [&](uint32_t index) {
        return std::memcmp(&old[index - section.firstVertex], &scratch[index - section.firstVertex], sizeof(CarVertex));
    };
    Bounds changed;
    // A triangle with one changed corner counts as a whole, in its old and its new position, since
    // the change spreads over its entire face.
    for (uint32_t i = section.firstIndex; i < section.firstIndex + section.indexCount; i += 3) {
        const auto corners = std::span(shape.indices).subspan(i, 3);
        if (std::ranges::none_of(corners, differs)) continue;
        for (uint32_t index : corners)
            for (const auto* vertices : {&old, &scratch})
                changed.add((*vertices)[index - section.firstVertex].position);
    }
    touch(changed);
}

void CarMover::followLivery() {
    if (std::exchange(livery, model.livery()) == model.livery()) return;
    // replace is given no size, so the liveries that follow one another on a car must be equally
    // large.
    if (!livery) paint = Texture();
    else if (!paint) paint = Texture(livery->width, livery->height, livery->pixels.data());
    else paint.replace(livery->pixels.data());  // another decal is tried on, and fresh memory would cost a frame
    touch(extent().all);
}

void CarMover::followPaint() {
    if (!model.paintInUse()) return followLivery();
    // The livery's texture goes when layers appear. With `paint` empty, the budget below is the
    // full one, so the layers develop at once instead of sweeping in.
    if (std::exchange(livery, nullptr)) paint = Texture();
    // A change of the whole car would not fit into one frame: it sweeps over the car within a few.
    constexpr uint64_t texelsInAFrame = 70'000, framesForAll = 100;
    const uint64_t passed = world().frameNumber - std::exchange(lastFrame, world().frameNumber);
    // A car updated in each frame gets 70,000 texels; one last updated 250 frames ago gets 100
    // times that, not 250. The lower limit of 1 covers a second update in the same frame.
    const uint64_t frames = paint ? std::clamp<uint64_t>(passed, 1, framesForAll) : framesForAll;
    CarPaint* layers = model.paintInUse();
    auto change = layers->develop(frames * texelsInAFrame);
    // Done before the returns below, which would otherwise leave the water behind.
    if (change && !change->water.empty()) followWater(layers->water(), change->water);
    const bool soft = showsOutlines(*layers);
    if (soft && !crumbs) crumbs.emplace();
    else if (!soft) crumbs.reset();
    // True when texture and layers disagree: there is a texture though the layers are blank, or
    // none though they are not. The one is dropped, the other made in full.
    if (bool(paint) == layers->blank()) {
        paint = layers->blank() ? Texture() : Texture(layers->width, layers->height, layers->pixels().data());
        if (paint && change && soft) uploadSoftly(*layers, change->tiles);
        return touch(extent().all);
    }
    if (!paint) return;
    if (!soft) outlinesAreSoft = false;
    if (!change) {  // what the wash has brought to light, once all of it has settled
        // The first update without a change softens all used tiles; later ones return here until
        // the outlines have gone and come back.
        if (!soft || std::exchange(outlinesAreSoft, true)) return;
        uploadSoftly(*layers, usedTiles(*layers));
        return touch(extent().all);
    }
    soft ? uploadSoftly(*layers, change->tiles) : uploadTiles(*layers, change->tiles);
    for (size_t i = 0; i < posed.size(); i++) {
        const CarSection& section = shape.sections[i];
        if (section.surface == CarSurface::none || !posed[i].place) continue;
        Bounds changed = change->places[size_t(section.surface)];
        if (changed.empty()) continue;
        float margin = posed[i].look.weights == SectionLook().weights ? 0.02f : 0.25f;  // a dent has moved the skin
        // The changed places are given for the car at rest. The inverse of rest leads into the
        // section's own frame, and its place from there to where it is now, such as on an opened
        // lid.
        touch(
            Bounds{changed.low - margin, changed.high + margin}.through(*posed[i].place * glm::inverse(section.rest)));
    }
}

void CarMover::followWater(const WaterFilm* film, const Bounds& changed) {
    // The region is cut to the car's own bounds, so water reaching beyond them doesn't have more
    // redrawn.
    touch(Bounds{glm::max(changed.low, shape.bounds.low), glm::min(changed.high, shape.bounds.high)});
    if (!film) return wet.reset();
    if (!wet) wet.emplace(*film);
    wet->follow(*film);
}

void CarMover::uploadTiles(const CarPaint& layers, const std::vector<bool>& tiles) {
    constexpr int side = CarPaint::tile;
    int columns = layers.width / side;
    paint.bind(0);
    // Lets a tile be read straight out of the full-width picture. It has to go back to 0
    // afterwards, or later uploads, such as those of uploadSoftly, would be read with this row
    // length.
    glPixelStorei(GL_UNPACK_ROW_LENGTH, layers.width);
    for (int first = 0; first < int(tiles.size()); first++) {
        if (!tiles[size_t(first)]) continue;
        // With 8 columns and tiles 5 to 8 changed, the run ends at 8, because 8 % 8 is 0: tiles 5
        // to 7 go up together and 8 starts the next row. The same test stops the run at the end of
        // the list, as long as the rows are complete.
        int end = first + 1;  // neighbours in a row go up together
        while (end % columns && tiles[size_t(end)]) end++;
        int x = first % columns * side, y = first / columns * side;
        glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, (end - first) * side, side, GL_RGBA, GL_UNSIGNED_BYTE,
                        &layers.pixels()[size_t(y * layers.width + x)]);
        first = end - 1;
    }
    glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
}

// softTile gives a square of its own instead of a piece of the big picture, so tiles go up one by
// one and need no row length.
void CarMover::uploadSoftly(const CarPaint& layers, const std::vector<bool>& tiles) {
    constexpr int side = CarPaint::tile;
    paint.bind(0);
    for (int index = 0; index < int(tiles.size()); index++) {
        if (!tiles[size_t(index)]) continue;
        int x = index % (layers.width / side) * side, y = index / (layers.width / side) * side;
        glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, side, side, GL_RGBA, GL_UNSIGNED_BYTE, softTile(layers, x, y).data());
    }
}

Mover::Extent CarMover::extent() const {
    Extent extent{.all = castsShadow ? shadow.bounds() : Bounds(), .clear = {}};
    for (size_t i = 0; i < posed.size(); i++) {
        extent.all.add(posed[i].reach);
        if (shape.sections[i].glass) extent.clear.add(posed[i].reach);
    }
    return extent;
}

/// However a car leans on its springs, its shadow lies flat.
void CarMover::drawShadow(const Shot& shot) const {
    mat4 level = place;
    level[0].y = level[2].y = 0;
    // Up becomes vertical but keeps its length, so a scaled car keeps the scale of its shadow.
    level[1] = {0, glm::length(place[1]), 0, 0};
    if (castsShadow && opacity > 0.5f) shadow.draw(shot, level);
}

void CarMover::drawSections(const Shot& shot, bool glass) const {
    // Mirrored views go without water and crumbs. Crumbs also give way to water, and are left out
    // where the distance brings their share to 0.
    const bool showsWater = wet && paint && !shot.mirrored;
    const float slip = Crumbs::share(glm::distance(shot.view.eye, vec3(place[3])));
    const bool crumbled = crumbs && paint && !showsWater && !shot.mirrored && !glass && slip > 0;
    // Each condition adds a define and so picks its own shader variant. The uniforms below are set
    // under the same conditions and have to stay in step with them.
    Program& program =
        Program::shared("car", "car",
                        std::string(glass ? "#define GLASS\n" : "") + (paint ? "#define PAINT\n" : "") +
                            (showsWater ? "#define WET\n" : "") + (crumbled ? "#define CRUMBLED\n" : "") +
                            (opacity < 1 ? "#define FADES\n" : ""));
    program.use();
    if (opacity < 1) program.set("uOpacity", opacity);
    if (showsWater) wet->apply(program);
    if (crumbled) crumbs->apply(program, paint, slip);
    program.set("uToScreen", shot.toScreen * place);
    program.set("uPlace", place);
    program.set("uEye", shot.view.eye);
    shot.light.apply(program);
    paint.bind(0);
    useBlend(glass ? Blend::cover : Blend::solid);

    Sieve sieve(shot, place);
    Run run{0, 0};  // sections whose indices follow one another go out in one call
    for (size_t i = 0; i < posed.size(); i++) {
        const CarSection& section = shape.sections[i];
        if (section.glass != glass || !posed[i].place || !shot.sees(posed[i].reach, place)) continue;
        // Without a graphics card the triangles go through the sieve and `run` stays empty.
        // Mirrored views skip the sieve, as they use the coarse indices.
        if (!points.empty() && !shot.mirrored) {
            sieve.add(std::span(points).subspan(section.firstVertex, section.vertexCount), section.firstVertex,
                      std::span(shape.indices).subspan(section.firstIndex, section.indexCount));
            continue;
        }
        const Run next = shot.mirrored ? coarse[i] : Run{section.firstIndex, section.indexCount};
        // Runs of {0, 300}, {300, 120} and {600, 90}: the first two grow to 420 indices, then 600
        // differs from 420, so they are drawn and a new run starts at 600. The last one goes out
        // after the loop.
        if (next.first != run.first + run.count) {
            mesh.draw(run.first, run.count);
            run = {next.first, 0};
        }
        run.count += next.count;
    }
    mesh.draw(run.first, run.count);
    mesh.draw(sieve.passed());
}

}

DRAWN_BY(CarModel, CarMover);
