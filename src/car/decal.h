#pragma once
#include "car/model/car_model.h"

/// One picture of a decal part. With a `zone` it fills that zone of whichever car it is put on; without one it lands
/// where its node's +z meets the car, upright as the node is.
class CarDecal : public Component {
public:
    SETTING(std::string, picture);  ///< path without ending
    SETTING(Tint, ink);             ///< multiplies its colours

    /// "side": both flanks, the picture's right at the nose. "bonnet", "roof", "boot": its foot towards the nose.
    SETTING(std::string, zone);
    /// A motif: as large as fits into a zone on top, instead of stretched over it. On the bonnet it stands upright for
    /// who looks from the front; on roof and boot for who looks from behind, as in a race.
    SETTING(bool, keepsShape);
    SETTING(bool, lettered);  ///< not mirrored on the left flank

    SETTING(float, radius, 0.5f);  ///< without a zone: half the picture's width, metres
    SETTING(float, angle);         ///< without a zone: degrees about its middle

    /// `zones` is the car's parts file. There are none when the car lacks the zone or the ray misses.
    std::vector<Sticker> stickersFor(const CarModel& car, const Model& zones) const;

private:
    std::vector<Sticker> inZone(const ModelNode& box) const;
    std::vector<Sticker> atRay(const CarModel& car) const;
};

/// Fits the decals on and below its node to one car model. Offsets add up when it runs again.
class GameDecalOffset : public Component {
public:
    SETTING(vec3, PosOffset);
    SETTING(float, EulrOffset);  ///< added for the first decal, taken off for the others; not for those named "_Top_"
    SETTING(float, ScaleOffset);

    void UpdateOffset();
};
