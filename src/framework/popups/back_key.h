#pragma once
#include "engine/engine.h"

/// Who wants to hear the back key.
class IBackEventLister {
public:
    virtual ~IBackEventLister() = default;
    virtual bool ProcessBackKeyEvent() = 0;  ///< true: taken, nobody else is asked
};

/// Hands the back key to the listener that came last, and further down while it is not taken.
class ZubBackEventService : public Component {
public:
    static inline Ref<ZubBackEventService> Instance;

    /// A listener is a component; it leaves the list when it is destroyed.
    template<class Listener> static void AddListener(Listener* pListener) {
        allBackEventListeners->emplace_back(*pListener, pListener);
    }
    static void RemoveListener(IBackEventLister* pListener);
    static void ProcessBackEvent();

    void onCreate() override;
    void onFrame() override;

private:
    static inline ClassWide<std::vector<Ref<IBackEventLister>>> allBackEventListeners;
};
