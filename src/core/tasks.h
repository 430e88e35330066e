#pragma once
#include "core/tables/task_tables.h"
#include "engine/core/event.h"

/// What was done today and ever.
struct Tasks {
    static bool EnableCarKing();  ///< since the first king car, or from level 3
    static void SetEnableCarKing(bool enabled);
    static inline Event<> UpdateCarKingBtn;
};
