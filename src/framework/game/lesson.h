#pragma once
#include "engine/engine.h"

/// Base of the guided lessons. A scene's template places one beside its manager, which starts it without knowing it:
///     if (auto lesson = node().find<Lesson>()) lesson->StartFtue();
class Lesson : public Component {
public:
    /// Goes on from the saved tutorial step; ends at once when this scene has nothing to teach now.
    virtual Routine StartFtue() = 0;
    virtual bool hasSomethingToTeach() const { return true; }  ///< for a manager that has other plans if not
};
