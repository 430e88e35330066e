/*
 * Keeps, for each section of a shared shape, the node it follows and the look it wears; pieces and
 * sections run in step by index. `build` comes first, since the other methods work on these pieces
 * or the shape. Paint and livery are made on other threads by the prepare methods and collected by
 * `paint` and `wearLivery`, which wait if the work is unfinished.
 */
#include "car/model/car_model.h"
#include "engine/space/pose.h"

COMPONENT(CarModel);

void CarModel::build(std::shared_ptr<const CarShape> shape) {
    ownShape = std::move(shape);
    ownPieces.assign(ownShape->sections.size(), {});
    std::vector<Node*> made;
    for (const ModelNode& part : ownShape->bodyNodes) {
        // `made` fills in the order of `bodyNodes`, so a part's parent has to stand before it
        // there; a negative parent means the car itself.
        Node* own = follow(part.name, part.parent < 0 ? &node() : made[size_t(part.parent)]);
        own->position = part.at;
        own->angles = anglesOf(part.turn);
        own->scale = part.scale;
        made.push_back(own);
    }
    setColour({ownShape->ownColour});
}

Ref<Node> CarModel::follow(const std::string& section, Node* parent, const SectionLook& look) {
    auto made = parent->addChild(section);
    // All sections of this name move to the new node, away from any they followed before.
    for (size_t i = 0; i < ownPieces.size(); i++)
        if (ownShape->sections[i].name == section) ownPieces[i] = {made, look};
    return made;
}

void CarModel::restyle(const Node* node, const std::function<void(SectionLook&, const CarSection&)>& change) {
    for (size_t i = 0; i < ownPieces.size(); i++)
        if (node && ownPieces[i].node && ownPieces[i].node->isWithin(node))
            change(ownPieces[i].look, ownShape->sections[i]);
}

void CarModel::setFinish(const Node* node, const CarFinish& finish) {
    for (Piece& piece : ownPieces)
        if (node && piece.node == node) piece.look.finish = finish;
}

void CarModel::setColour(const CarFinish& finish) {
    for (size_t i = 0; i < ownPieces.size(); i++) {
        const CarSection& section = ownShape->sections[i];
        // Pattern sections take the colour only under a livery. Wearing or removing one does not
        // call this method, so they change at its next call.
        if (section.coloured || (section.pattern && worn)) ownPieces[i].look.finish = finish;
        else if (section.pattern) ownPieces[i].look.finish.reset();
        // It lies a little above the lid, so a picture across its edges would look torn.
        if (section.name == "flat_pattern" && ownPieces[i].node) ownPieces[i].node->show(!worn);
    }
}

void CarModel::gild(const Node* node) {
    restyle(node, [](SectionLook& look, const CarSection& section) { look.gilded = section.metal; });
}

std::optional<mat4> CarModel::placeOf(const Piece& piece) const {
    // Within the car the way does not lead through the world: the answer stays the same to the bit while it drives.
    mat4 place(1);
    const Node* at = piece.node;
    if (!at) return {};
    for (; at && at != &node(); at = at->parent()) {
        if (!at->shown()) return {};
        place = localMatrix(at) * place;
    }
    // `at` is null when the piece hangs outside the car's tree; `place` then leads to the world
    // and is brought back into the car's frame.
    return at ? place : glm::inverse(worldMatrix(&node())) * place;
}

std::optional<CarHit> CarModel::cast(const Ray& ray, float length) const {
    std::optional<CarHit> nearest;
    mat4 toWorld = worldMatrix(&node());
    for (size_t i = 0; i < ownPieces.size(); i++) {
        auto place = placeOf(ownPieces[i]);
        if (!place) continue;
        const CarSection& section = ownShape->sections[i];
        mat4 matrix = toWorld * *place;
        Ray own = ray.through(glm::inverse(matrix));
        auto meeting = ownShape->meet(section, own, length);
        if (!meeting) continue;
        // The reach shrinks to this hit, so that later sections count only if they are nearer.
        length = meeting->distance;
        nearest = {ray.at(length), glm::normalize(glm::mat3(matrix) * meeting->normal), length, section.surface,
                   section.rest * vec4(own.at(length), 1)};
    }
    return nearest;
}

void CarModel::preparePaint(int width, int dirtVariant) {
    // The job shares ownership of the shape, which so lives on even if `build` replaces it
    // meanwhile.
    preparing = std::async(std::launch::async, [shape = ownShape, width, dirtVariant] {
        return std::make_unique<CarPaint>(*shape, width, dirtVariant);
    });
}

CarPaint& CarModel::paint() {
    if (!layers) {
        // `get` empties the future, so it runs only once, and `preparePaint` must have come
        // before. A livery put on earlier found no layers and is handed over now.
        layers = preparing.get();
        if (worn) layers->setLivery(worn);
    }
    return *layers;
}

void CarModel::prepareLivery(int width, std::vector<Sticker> stickers, float side) {
    comingLivery = std::async(std::launch::async, [shape = ownShape, width, stickers = std::move(stickers), side] {
        return std::make_shared<const Livery>(*shape, width, stickers, side);
    });
}

void CarModel::wearLivery() {
    // Nothing waits if none was prepared or it was already collected; the livery now worn then
    // stays.
    if (!comingLivery.valid()) return;
    worn = comingLivery.get();
    if (layers) layers->setLivery(worn);
}

void CarModel::removeLivery() {
    if (layers && worn) layers->setLivery(nullptr);
    worn = nullptr;
}
