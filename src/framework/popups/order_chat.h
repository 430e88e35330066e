#pragma once
#include "framework/popups/popup.h"

/// The phone on which customers write. While a job runs it lives on, hidden; the room that did the job hands it back
/// and waits for the pay:
///     co_await OrderChat::current->ProcessFinishTask(true);
class OrderChat : public ZubPopupBase {
public:
    static inline Ref<OrderChat> current;  ///< the phone that is open or hidden; it enters itself here

    virtual Routine ProcessFinishTask(bool pShowPopAnim) = 0;
    /// For a refit in stages: answers true when the last is done, or false and lets the customer ask for the next.
    virtual Routine CheckDialogFinished(std::function<void(bool)> pResAc) {
        pResAc(true);
        co_return;
    }
};
