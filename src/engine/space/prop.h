#pragma once
#include "engine/space/surface.h"

/// A model in the tree. Each node of the file becomes a node of that name below this one, before fields are bound: with
/// a `Surface` where it has triangles, with a disabled `Camera` where it is a stored view. A node that the template
/// writes inside under such a name *is* that node, and so gives it components, settings and children:
///     <Prop model="models/props/foam_lance">
///       <node name="Nozzle"><Particles name="Spray" .../></node>
///       <Surface name="Label" colour="red"/>
///     </Prop>
class Prop : public Component {
public:
    SETTING(std::string, model);  ///< path without ending
    SETTING(Tint, colour);        ///< for all its surfaces
    SETTING(float, alpha, 1);

    /// For code that knows the path only while the game runs. The new node is named as the file.
    static Ref<Prop> create(const std::string& model, Node* parent);
    const Model& file() const { return *loaded; }

    void onBuild() override;
    void onCreate() override { onBuild(); }

private:
    Node* nodeFor(const ModelNode& part, Node& parent, Node* written);
    std::shared_ptr<const Model> loaded;
};

/// A baked place: the backdrop that is kept while the camera rests, and the light on all that moves in it. Its parts
/// move, hide and change colour like those of any prop. The newest active one is drawn. Its parts "Floor" and "Top"
/// reflect, "Glow" is added to the picture, "Sky" is the farthest.
class Place : public Prop, public Listed<Place> {
public:
    SETTING(bool, reflects, true);  ///< when it has a floor that can
    SETTING(float, haze);  ///< metres to where mist hides nearly all; its sky then goes along with the camera. 0: none

    Place() : Listed(this) {}
};
