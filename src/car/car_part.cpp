/*
 * Builds the triangles of a refit part from the node of a model file that its design names; paint,
 * gild and coat then pass looks on to that model and do nothing before fitTo has made it.
 */
#include "car/car_part.h"

COMPONENT(CarPart);

namespace {
const std::string folder = "models/parts/";
}

std::shared_ptr<const Model> CarPart::madeFor(const std::string& carType) {
    return loadModel(folder + "car_" + carType);
}

void CarPart::fitTo(const std::string& carType, CarForm form) {
    auto source = file.empty() ? madeFor(carType) : loadModel(folder + file);
    // A distant car takes the node ending in "_far" if there is one, or else the full one.
    const ModelNode* root = form == CarForm::distant ? source->find(design + "_far") : nullptr;
    if (!root) root = source->find(design);
    if (!root) return;
    model = node().add<CarModel>();
    model->build(std::make_shared<CarShape>(source, *root));
}

void CarPart::paint(const CarFinish& finish) {
    if (model) model->setColour(finish);
}

void CarPart::gild() {
    if (model) model->gild(&node());
}

void CarPart::coat(vec4 film) {
    if (model) model->restyle(&node(), [&](SectionLook& look, const CarSection&) { look.film = film; });
}
