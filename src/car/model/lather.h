#pragma once
#include "car/model/car_shape.h"
#include "car/model/water_film.h"
#include "engine/core/random.h"
#include "engine/data/page_vector.h"

class CarPaint;

/// How a wash looks: foam with a thick rim, runs that creep down from it, and the water that takes it off. What counts
/// as washed is the paint's business. Strokes are only noted until a picture is wanted, so without one they cost
/// nothing.
class Lather {
public:
    explicit Lather(CarPaint& paint);

    void stroke(bool on, vec3 from, vec3 to, float radius, SurfaceSet surfaces);
    void fill(bool on, SurfaceSet surfaces);

    /// Works off the strokes, lets runs creep and water dry, and marks the texels whose foam has changed. Returns
    /// where the water has.
    Bounds catchUp();
    void layOn(vec4& layers, size_t texel) const;  ///< over a colour that is multiplied with its cover
    bool gone() const { return !foamed && strokes.empty() && water.dry(); }

    WaterFilm water;

private:
    struct Stroke {
        bool on;
        vec3 from, to;
        float radius;  ///< 0: all over
        SurfaceSet surfaces;
        double time;
    };
    /// Of one texel.
    struct Foam {
        uint8_t depth;  ///< how far within the outline of the strokes it lies
        int8_t slope;   ///< how much the nearest rim faces the light
        uint8_t run;    ///< the same as `depth`, within a run
    };
    struct Run {
        vec3 head;
        float radius, speed;  ///< metres; metres a second
        SurfaceSet surfaces;
    };

    void spread(const Stroke& stroke);
    void rinse(const Stroke& stroke);
    void coverAll(const Stroke& stroke);
    void creepUntil(double now);
    bool creep(Run& run);  ///< false when it has ended

    CarPaint& paint;
    PageVector<Foam> foam;  ///< by texel
    std::vector<Stroke> strokes;
    std::vector<Run> runs;
    Random random{1};  ///< of its own: what is only seen must not change the game's luck
    double creptUntil = 0;
    float runsOwed = 0;
    bool foamed = false;
};
