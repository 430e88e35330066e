#pragma once
#include "core/analytics.h"
#include "core/game_data.h"
#include "core/tutorial_steps.h"

/// Reports the event of the tutorial step that the player is at, if it has one.
inline void sendLessonEvent(std::initializer_list<std::pair<int, const char*>> eventsByStep) {
    for (auto [step, event] : eventsByStep)
        if (GameData::CurFtueStep == step) Analytics::SendEvent(event);
}
