#pragma once
#include "engine/data/picture.h"
#include "engine/space/camera.h"
#include "engine/ui/canvas/sprite.h"

/// What hangs below a studio is not seen on the screen, wherever it stands: the studio's own camera films it, on a
/// clear ground and in soft light, or in the light of a `Place` inside. For icons, photos and turning previews.
///     <Studio pixels="512 512"><Camera at="0 1 -8" fov="30"/><node name="Stand"/></Studio>
///     Preview->sprite = studio->sprite();        // an Image that shows what the camera sees, frame by frame
///     auto picture = studio->photograph();
class Studio : public Component, public Listed<Studio> {
public:
    SETTING(vec2, pixels, vec2(512));

    Studio() : Listed(this) {}
    ~Studio() override;
    static Studio* around(const Node& node);  ///< null for what stands in the open

    Ref<Camera> camera() const;  ///< the first below it that is active and enabled
    /// A sprite's path for the live picture. It is drawn only while an image shows it and something changes.
    /// Set `pixels` first.
    std::string sprite();
    const std::shared_ptr<Sprite>& liveSprite() const { return live; }  ///< null until `sprite` is called
    /// What the camera sees at this moment, without any wait. None without a camera or a renderer.
    std::optional<Picture> photograph() const;

    static inline std::function<Picture(const Studio&)> photographer;  ///< set by the renderer

private:
    std::shared_ptr<Sprite> live;
};
