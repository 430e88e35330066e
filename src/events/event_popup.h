#pragma once
#include "core/tables/reward_tables.h"
#include "framework/popups/popup.h"

/// While it lives, a popup takes neither touches nor the back key, and nobody can close it.
class BusyPopup {
public:
    explicit BusyPopup(ZubPopupBase* popup) : popup(popup) { answer(false); }
    ~BusyPopup() { answer(true); }
    BusyPopup(const BusyPopup&) = delete;

private:
    void answer(bool answers);
    Ref<ZubPopupBase> popup;
};

/// Base of the popups that list an event's goals.
class EventGoalsPopup : public ZubPopupBase {
protected:
    /// Stores the claim and its prize in one frame, then presents the prize. Nothing for a goal that is claimed.
    Routine ProcessRewardEffect(MixRewardGld goal, int rate = 1);
    virtual void goalClaimed() {}  ///< before the prize is shown
    virtual void prizeSeen() {}
};

/// The races' lobby, or the word that it is still closed. False in that case.
bool openRaceLobby();

/// Shows the first and last day of an activity in that text, or hides it.
void showDates(Text& line, const std::string& activity);
