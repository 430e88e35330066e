#pragma once
#include "engine/engine.h"

/// Labels that a template may put on an object.
class ZubTag : public Component {
public:
    SETTING(std::vector<std::string>, Tags);
    SETTING(std::vector<int>, Orders);
};

/// Decides what is drawn over what, for a widget among its siblings or for a see-through object in space.
class ZubRenderSortOrder : public Component {
public:
    SETTING(int, sortOrder);

    void onCreate() override;
};

/// Marks the root of a map scene, which needs no managing.
class GameMapSceneManager : public Component {};

struct ZubExtensionTool {
    /// They are gone from the child list at once, so a list can be filled anew in the same frame.
    static void RemoveAllChildren(Node* pTrans) { pTrans->destroyChildren(); }
};
