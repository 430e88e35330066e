#pragma once
#include "core/records.h"
#include "engine/data/afresh.h"

/// The customers' orders, the running one, and the values of its chat.
struct Messages {
    static inline MessagePtr CurMessage = afresh(CurMessage);  ///< whose chat is open or whose job is being done
};
