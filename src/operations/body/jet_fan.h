#pragma once
#include "engine/space/camera.h"

/// The solid heart of a jet: a picture a metre square below this node, which stands on the node's origin.
class JetFan : public Component {
public:
    SETTING(float, width, 0.8f);  ///< metres, where it lands

    /// In each frame. It lies flat before the camera, so that it never cuts into what it hits.
    void span(const Camera& camera, vec3 nozzle, vec3 target);
    void onShow() override { reach = 0; }

private:
    float reach = 0;  ///< share of its way
};
