#pragma once
#include "framework/game/lesson.h"
#include "framework/guide/speech_popup.h"

/// The verbs of all lessons. The player only ever taps Pip's lines and the hand; the lesson then does the deed itself.
///     Shield shield;
///     auto speech = say({"txt_ftue_dialog_30010"}, place);
///     co_await hold(speech, 1);
///     co_await spot(speech, SellBtn, 30, 130);
///     co_await letGo(speech);
/// No verb waits for a popup that is gone, whatever has closed it.
class GuidedLesson : public Lesson {
protected:
    using Speech = Ref<GameDialogPopup>;

    /// While it lives, the back key does nothing and no touch gets to what lies below the popups.
    class Shield {
    public:
        Shield();
        ~Shield();
        Shield(const Shield&) = delete;

    private:
        Ref<Node> cover;
    };

    static void reportGuide(const std::string& place, int stepOffset = 0);
    enum class Stand { middle, low, high };  ///< where Pip hides nothing of what he talks about
    static Speech say(std::vector<std::string> keys, const std::string& place, Stand stand = Stand::middle);
    static void standAt(Speech speech, Stand stand);
    Routine hold(Speech speech, int line);  ///< until that line, from 1, is read and tapped; the speech stays there
    /// A spotlight on a key or a place of the screen, and a hand so far to its right, until the player taps there.
    Routine spot(Speech speech, GuideTarget target, float handOffset, float radius);
    Routine letGo(Speech speech);                                      ///< until it has ended and is gone
    Routine handOn(Ref<Node> target, float handOffset, float radius);  ///< the same as `spot`, without a speech
    Routine pause(float time);  ///< nothing answers meanwhile, not even a popup that was just opened
};
