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

void ComPaintHandler::SetBlendShapeWeight(int pShape, float pWeight) {
    if (!isShape(pShape)) return;
    weights[size_t(pShape)] = pWeight;
    model->restyle(&node(),
                   [&](SectionLook& look, const CarSection&) { look.weights[size_t(pShape)] = pWeight / 100; });
}

float ComPaintHandler::GetBlendShapeWeight(int pShape) const { return isShape(pShape) ? weights[size_t(pShape)] : 0; }

void ComPaintHandler::MarkBlendShape(int pShape, float pBrightness) {
    if (!isShape(pShape)) return;
    model->restyle(&node(), [&](SectionLook& look, const CarSection&) { look.marks[size_t(pShape)] = pBrightness; });
}

void ComPaintHandler::SetFinish(const CarFinish& pFinish) { model->setFinish(&node(), pFinish); }
