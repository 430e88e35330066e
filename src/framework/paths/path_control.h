#pragma once
#include "engine/engine.h"
#include <map>

/// A way-point of a scene.
class GamePathNode : public Component {
public:
    SETTING(std::string, Key);  ///< a label
    SETTING(int, Order);        ///< its group
    SETTING(float, Weight, 1);
};

/// Knows the way-points of its scene by their groups.
class GamePathControl : public Component {
public:
    static inline Ref<GamePathControl> Instance;
    BIND_OPTIONAL(Node, PathNodeParent);  ///< holds them all; its own node unless there is one of this name

    const std::map<int, RefList<GamePathNode>>& AllNodeDic();  ///< each group in tree order

    void onCreate() override;

private:
    std::map<int, RefList<GamePathNode>> m_AllNodeDic;
};
