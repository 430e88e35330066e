#pragma once
#include "engine/core/tween.h"
#include "engine/space/forms.h"
#include "engine/space/visible.h"

class Prop;

/// The triangles of one node of a model, and how they look now.
class Surface : public Visible {
public:
    SETTING(Tint, colour);  ///< multiplies its own colours
    SETTING(float, alpha, 1);
    SETTING(Tint, highlight, Tint(0, 0));  ///< laid over it by its cover: a flash, a mark of being chosen
    SETTING(Blend, blend);                 ///< `solid` leaves it to the material and to `alpha`
    SETTING(bool, onTop);                  ///< nothing hides it: for markers
    SETTING(bool, facesCamera);            ///< its +z always points the way the camera looks
    SETTING(std::string, picture);         ///< in place of the material's: a path, or a drawn one (docs/space.md)
    SETTING(vec2, pictureRepeat, vec2(1));
    SETTING(vec2, pictureOffset);
    SETTING(vec2, pictureFlow);  ///< added to the offset in each second: running fluid, a sweeping beam

    std::shared_ptr<const Model> model;
    const ModelNode* part = nullptr;  ///< of that model
    Ref<Prop> prop;                   ///< that it came with; it keeps it when it is moved to another parent
    std::vector<float> shapes;        ///< weights of the shape keys, 0 to 1

    void setShape(const std::string& name, float weight);
    vec4 shownColour() const;  ///< `colour` and `alpha`, its own and its prop's
};

/// A simple form without a file: markers, beams, streams, soft shadows.
///     <Shape form="plane" size="1.2 1 1.2" picture="spot" colour="#000000/60" shines="true"/>
class Shape : public Surface {
public:
    SETTING(Form, form);
    SETTING(vec3, size, vec3(1));  ///< read once: later, scale the node
    SETTING(bool, shines);         ///< needs no light
    SETTING(float, gloss, 0.2f);   ///< 0 dull, 0.5 paint, 1 chrome

    void onBuild() override;
    void onCreate() override { onBuild(); }
};

Tween fadeTo(Surface* surface, float alpha, float seconds, Ease ease = Ease::linear);
