#pragma once
#include "core/garage/rent.h"
#include "engine/engine.h"

/// Pays the cars that are rented out and draws their events, in every scene, while `ShouldRefresh` is set.
class GameCarRentControl : public Component, public Rent {
public:
    static inline Ref<GameCarRentControl> Instance;
    const CarPopularityLevelGLD* CurPopGld = nullptr;  ///< as it was when the next event was timed
    double RefreshTime = 0, RentEventTime = 0;         ///< on the game clock

    static void Init();
    void InitRentTime();

    void onFirstFrame() override { InitRentTime(); }
    void onFrame() override;
    void onLateFrame() override;

private:
    static void updateSlot(RentSlotData& slot);
    static void ProcessCarBenifit(const CarData& car, RentSlotData& slot);
};
