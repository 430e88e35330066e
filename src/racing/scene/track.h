#pragma once
#include "engine/engine.h"
#include "engine/space/collider.h"
#include "engine/space/space.h"
#include "racing/drive/race.h"

/// A gate across the road, for the race types that have them.
class Checkpoint : public Component {
public:
    SETTING(CheckpointType, checkpointType);
    SETTING(float, timeToAdd, 12);  ///< seconds
};

/// A bottle on the road that fills the nitro.
class NitroBox : public Component {
public:
    BIND(Node, Look, Sparkle);

    void take();
};

/// The starting places, pole first.
class SpawnpointContainer : public Component {
public:
    static inline Ref<SpawnpointContainer> Instance;
    RefList<Node> spawnpoints() const { return node().descendants(); }
    void onCreate() override { Instance = this; }
};

/// The furniture of a track, and the way from its model to the `Course` that is driven.
class RundoTrackHandler : public Component {
public:
    static inline Ref<RundoTrackHandler> Instance;

    BIND(Node, pathContainer, spawnpointContainer, CinemaCamsParent, FinishLine);
    BIND_OPTIONAL(Camera, EndCamera);
    BIND_OPTIONAL(Node, EndParticle, EndTipText);
    BIND_OPTIONAL(Surface, StartLight);
    BIND_LIST(Node, PickupGroup);

    std::unique_ptr<Race> race;

    Course course() const;
    Race& stage(const RaceRules& rules);  ///< makes `race`, whose bottles and gates show here
    void setStartLight(vec3 colour);
    void layOutPickups();                     ///< draws anew which bottles of each group are there
    bool hides(vec3 place, vec3 from) const;  ///< something of the model stands between them

    void onCreate() override;

private:
    RefList<MeshCollider> sections;  ///< off: no ray or body meets them but `hides`

    void gather(const char* namePart, Node* container);
    RefList<NitroBox> nitroBoxes() const;
};
