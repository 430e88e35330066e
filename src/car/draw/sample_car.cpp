#include "car/model/car_model.h"
#include "engine/engine.h"

namespace {

/// A car without a record, for "_Fx/ShaderSamples": it is drawn just as a real one is.
class SampleCar : public Component {
public:
    SETTING(std::string, type);
    SETTING(bool, dirty);
    SETTING(bool, wet);
    SETTING(bool, rusty);
    SETTING(float, opacity, 1);

    void onCreate() override {
        constexpr int smallestPaint = 256;
        auto model = node().add<CarModel>();
        model->build(CarShape::of(type, CarForm::distant));
        model->shadow = &node();
        model->opacity = opacity;
        if (!dirty && !rusty) return;
        model->preparePaint(smallestPaint, 1);
        model->paint().fill(dirty ? PaintLayer::dirt : PaintLayer::rust, true);
        if (wet) model->paint().stroke(PaintLayer::foam, false, vec3(0), vec3(0), 1, 1, allSurfaces);
    }
};

COMPONENT(SampleCar);

}
