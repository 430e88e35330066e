/*
 * Passes the weights and marks of one surface's shapes on to the car model, which restyles the
 * handler's node, and remembers the weights.
 */
#include "car/paint_handler.h"

COMPONENT(ComPaintHandler);

namespace {

bool isShape(int shape) { return shape >= 0 && size_t(shape) < SectionLook::shapeCount; }

}

Ref<ComPaintHandler> ComPaintHandler::addTo(Node* node, CarModel* model, CarSurface surface) {
    if (!node) return {};
    auto handler = node->add<ComPaintHandler>();
    handler->model = model;
    handler->ownSurface = surface;
    return handler;
}

void ComPaintHandler::setBlendShapeWeight(int shape, float weight) {
    if (!isShape(shape)) return;
    // Kept as given, for the getter; the look takes a fraction, so 50 becomes 0.5.
    weights[size_t(shape)] = weight;
    model->restyle(&node(), [&](SectionLook& look, const CarSection&) { look.weights[size_t(shape)] = weight / 100; });
}

float ComPaintHandler::getBlendShapeWeight(int shape) const { return isShape(shape) ? weights[size_t(shape)] : 0; }

// Unlike a weight, the brightness is passed on unscaled and is not remembered here.
void ComPaintHandler::markBlendShape(int shape, float brightness) {
    if (!isShape(shape)) return;
    model->restyle(&node(), [&](SectionLook& look, const CarSection&) { look.marks[size_t(shape)] = brightness; });
}
