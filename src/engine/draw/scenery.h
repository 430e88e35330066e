#pragma once
#include "engine/draw/baked_place.h"
#include "engine/space/studio.h"

/// All that one camera has before it, and what of it has changed since it was last gathered.
struct Sight {
    struct Thing {
        const Mover* mover;
        uint64_t serial;
        Mover::Extent extent;
        bool moved;      ///< to another place
        bool changed;    ///< all of it, moves included
        Bounds touched;  ///< else this much
        bool reflected;  ///< in a floor that reflects; what the camera carries is not
        int drawOrder = 0;
    };

    View view;
    vec4 background{0};
    const Lighting* light = nullptr;
    const BakedPlace* place = nullptr;
    bool placeChanged = false;
    std::vector<Thing> things;  ///< far ones first

    enum class Pass { solid, shadow, clear, onTop };  ///< in the order in which they are drawn
    using Wanted = std::function<bool(const Thing&, Pass)>;

    Shot shot(const Target& target) const;
    void draw(Pass pass, const Shot& shot, const Wanted& wanted = nullptr) const;
    void drawThings(const Shot& shot, const Wanted& wanted = nullptr) const;  ///< all passes
};

/// Keeps what the graphics card knows of the world's components, for as long as they live.
class Scenery {
public:
    /// `studio`: null for what stands in the open.
    Sight gather(const Camera& camera, const Studio* studio);
    BakedPlace* placeIn(const Studio* studio);  ///< null where there is none
    void releaseGone();

private:
    struct Drawn {
        Ref<Visible> visible;
        std::unique_ptr<Mover> mover;  ///< null for a class that has none
        Mover::Extent extent;
    };
    void addThing(Sight& sight, Visible& visible, const Camera& camera);

    std::unordered_map<uint64_t, Drawn> drawn;
    std::vector<std::unique_ptr<BakedPlace>> places;
    std::optional<Lighting> softLight;
};
