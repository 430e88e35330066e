#pragma once
#include "core/rewards/energy.h"
#include "framework/widgets/numbers.h"
#include <map>

/// One unit of a counter that refills: full, empty, or the one that is filling, which pulses.
class RefillCell : public Component {
public:
    BIND(Widget, FillImage);
    int SelfIndex() const { return int(node().index()); }

    void UpdateState(int count, int capacity);

private:
    Tween pulse;
};
class ZubPowerItem : public RefillCell {};
class GameLifeItem : public RefillCell {};

/// Shows a counter and runs its refill, ten times a second while it is active. The books make up for the rest.
class RefillBar : public Component {
public:
    BIND_OPTIONAL(Text, ValueText);
    BIND_OPTIONAL(GameProgressBar, ProgressBar);  ///< of the next unit
    BIND_OPTIONAL(GameCountDown, CountDown);
    BIND_OPTIONAL(Node, AddMark);  ///< a tap offers more, so it goes while nothing fits in

    void UpdateLifeState();
    void UpdateProgress(float progress);

    void onFirstFrame() override { UpdateLifeState(); }
    void onFrame() override;

private:
    virtual int count() const = 0;
    virtual int capacity() const = 0;
    virtual int shownMaximum() const = 0;
    virtual RefillState refill() = 0;

    double Timer = 0;  ///< game time of the next step
};

/// The bar of an energy. Bars are known by name, also while they are hidden.
class ZubPowerBarControl : public RefillBar {
public:
    SETTING(std::string, SelfName);
    SETTING(std::string, PowerName);
    SETTING(int, FillTime, Energy::FillTime);
    SETTING(bool, startsHidden);  ///< until a room shows it
    SETTING(bool, UseLocalMax);
    SETTING(int, LocalMaxPower, 5);
    BIND(Node, IconTrans);  ///< where icons fly

    static Ref<ZubPowerBarControl> GetBar(const std::string& name);
    /// Negative to spend. Without a bar of that name, the energy of that name changes and the result is false.
    static bool Add(const std::string& name, int value);
    void Add(int count) { Energy::Add(PowerName, count); }
    void ShowAtTopLayer(int layer);
    void HideAtLowLayer();

    void onCreate() override;

private:
    int count() const override;
    int capacity() const override;
    int shownMaximum() const override;
    RefillState refill() override { return Energy::refill(PowerName, FillTime); }

    static inline ClassWide<std::map<std::string, Ref<ZubPowerBarControl>>> ExistBar;
};

/// The lives of the refit race; hidden unless that race is switched on.
class GameLifeControl : public RefillBar, public Lives {
public:
    static inline Ref<GameLifeControl> Instance;

    void onCreate() override;
    void onFirstFrame() override;

private:
    int count() const override;
    int capacity() const override;
    int shownMaximum() const override;
    RefillState refill() override { return Lives::refill(); }
};
