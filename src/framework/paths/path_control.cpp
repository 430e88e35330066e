/*
 * Collects the active way-points of a scene into groups on the first request and answers later
 * ones from that map, so later changes in the tree don't show.
 */
#include "framework/paths/path_control.h"
#include "framework/single_instance.h"

COMPONENT(GamePathNode);
COMPONENT(GamePathControl);

void GamePathControl::onCreate() { becomeInstance(this); }

const std::map<int, RefList<GamePathNode>>& GamePathControl::AllNodeDic() {
    // An empty result isn't kept: the search runs again next time.
    if (!m_AllNodeDic.empty()) return m_AllNodeDic;
    for (auto& point : (PathNodeParent ? *PathNodeParent : node()).findAll<GamePathNode>())
        if (point->active()) m_AllNodeDic[point->Order].push_back(point);
    return m_AllNodeDic;
}
