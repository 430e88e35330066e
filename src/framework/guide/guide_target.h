#pragma once
#include "engine/engine.h"
#include "engine/ui/widgets/shapes.h"

/// The veil of all lessons: its hole fits the key that it shows, with a bright rim, or lets light fall on a place.
class GuideLight : public Veil {
public:
    SETTING(std::string, rim, "section/90");
    vec2 stretch{};  ///< added to the radius, right and up: a key with round corners, not a place

    void paint(Canvas&, const Ground&) override;
};

/// What a guide points at: a key, which the light fits and whose words the hand leaves free, or a place of the screen.
struct GuideTarget {
    vec2 place{};
    vec2 half{};  ///< of the key's size; nothing for a place

    GuideTarget(vec2 place) : place(place) {}
    GuideTarget(const Node* key);
    template<class T> GuideTarget(const Ref<T>& key) : GuideTarget(static_cast<const Node*>(key.get())) {}

    vec2 lit(float radius) const;  ///< half the size of the hole
    void light(GuideLight& veil, float radius) const;
    /// The hand comes from below, or from above if there is no room over `floor`; never from beyond the screen's edge.
    /// With an offset to the left it lies on that side.
    void reach(Node& hand, vec2 offset, float floor = -1e6f) const;
};
