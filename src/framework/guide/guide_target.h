#pragma once
#include "engine/engine.h"
#include "engine/ui/widgets/shapes.h"
#include "framework/buttons/button.h"

/// The veil of all lessons: its hole fits the key that it shows, with a bright rim, or lets light fall on a place.
class GuideLight : public Veil {
public:
    SETTING(std::string, rim, "section/90");
    vec2 stretch{};  ///< added to the radius, right and up: a key with round corners, not a place

    void paint(Canvas&, const Ground&) override;
};

/// Takes the tap for what is shown: wherever it is lit, and on the hand inside. Its widget's dark corners don't answer.
class GuideKey : public ZubCommButtonView {
public:
    void fit(vec2 size, float corner);
    void onPointerUp(const Pointer& pointer) override;

private:
    bool isLit(vec2 place) const;
    float corner = 0;  ///< radius
};

/// What a guide points at: a key, which the light fits and whose words the hand leaves free, or a place of the screen.
struct GuideTarget {
    vec2 place{};
    vec2 half{};     ///< of the key's size; nothing for a place
    float lift = 0;  ///< units by which the place lies above the middle of the key or the object

    GuideTarget(vec2 place) : place(place) {}
    GuideTarget(Node* key);
    template<class T> GuideTarget(const Ref<T>& key) : GuideTarget(static_cast<Node*>(key.get())) {}
    static GuideTarget inSpace(Ref<Node> object, float metresAbove = 0);

    void follow();                 ///< to where the key or the object is now
    vec2 lit(float radius) const;  ///< half the size of the hole
    void light(GuideLight& veil, GuideKey& key, float radius) const;
    /// The hand comes from below, or from above if there is no room over `floor`; never from beyond the screen's edge.
    /// With an offset to the left it lies on that side.
    void reach(Node& hand, vec2 offset, float floor) const;

private:
    Ref<Node> key, object;
    float metresAbove = 0;
};
