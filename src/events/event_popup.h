#pragma once
#include "core/tables/reward_tables.h"
#include "framework/popups/popup.h"

/// Base of the events' popups, which have to stand still while a prize is shown or a chat is played.
class EventPopup : public ZubPopupBase {
protected:
    /// While it lives, the popup takes neither touches nor the back key, and nobody can close it.
    class Busy {
    public:
        explicit Busy(ZubPopupBase* popup) : popup(popup) { answer(false); }
        ~Busy() { answer(true); }
        Busy(const Busy&) = delete;

    private:
        void answer(bool answers);
        Ref<ZubPopupBase> popup;
    };

    /// Stores the claim and its prize in one frame, then presents the prize. Nothing for a goal that is claimed.
    Routine ProcessRewardEffect(MixRewardGld goal, int rate = 1);
    virtual void goalClaimed() {}  ///< before the prize is shown
    virtual void prizeSeen() {}
};

/// The races' lobby, or the word that it is still closed. False in that case.
bool openRaceLobby();

/// Shows the first and last day of an activity in that text, or hides it.
void showDates(Text& line, const std::string& activity);
