#pragma once
#include "core/cars/car_data.h"
#include "core/records.h"
#include "engine/data/afresh.h"
#include <algorithm>

/// What the repair room is entered for, and what was done there. It outlives the visit.
struct Repair {
    enum Mode { repair, refit, show };
    static inline int CurSceneType =
        afresh(CurSceneType, repair);  ///< a `Mode`; set it with `GameData::CurCar` before entering
    static inline std::vector<OpeType> FinishedOpes = afresh(FinishedOpes);
    /// The parts fitted in the latest refit, by the number of their group.
    static inline OrderedMap<std::string, PartPtr> PartChangeDic = afresh(PartChangeDic);

    static bool IsFinished(OpeType type) { return std::ranges::count(FinishedOpes, type) > 0; }  ///< in this visit
};
