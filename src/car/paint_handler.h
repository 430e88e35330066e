#pragma once
#include "car/model/car_model.h"

/// One surface of a car, on the node that carries it: the body, the hood, a tyre.
class ComPaintHandler : public Component {
public:
    static Ref<ComPaintHandler> addTo(Node* node, CarModel* model, CarSurface surface);  ///< null without a node

    CarSurface surface() const { return ownSurface; }

    /// Shapes 0 to 2 of the body are its dents, shape 0 of the bumper is its blow. Weights are 0 to 100.
    /// A shape that does not exist is left alone.
    void setBlendShapeWeight(int shape, float weight);
    float getBlendShapeWeight(int shape) const;
    /// Lights up the place of a shape, to show the player where to work; 0 to 1.
    void markBlendShape(int shape, float brightness);

private:
    Ref<CarModel> model;
    CarSurface ownSurface = CarSurface::none;
    std::array<float, SectionLook::shapeCount> weights{};
};
