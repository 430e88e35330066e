#pragma once
#include <string>
#include <utility>

/// A popup that waits for its turn.
struct ZubPopQue {
    ZubPopQue(std::string pPrefab, int pOrder) : Prefab(std::move(pPrefab)), Order(pOrder) {}

    std::string Prefab;  ///< path of its template
    int Order;           ///< higher ones are served first
    std::string Info;    ///< a note for the popup or the queue, such as "DailyPop"
    int Index = 0;
    bool IgnorePop = false;  ///< opens even over another popup
};
