#pragma once
#include "core/tables/reward_tables.h"
#include "engine/core/event.h"
#include <array>

/// The refuel event: where its car is, how many have been filled, and the king car for 51 of them.
struct RefuelEvent {
    static constexpr const char* PowerKey = "20220501call";  ///< the energy of which each refuel takes one
    static constexpr const char* recordFile = "20220501lcrec.rec";
    static constexpr std::array CarColors{"#FFFFFF", "#262626", "#00A5FF", "#FF8B00", "#919191"};

    enum class CarState { PrepareCar = 0, Enter = 10, WaitTap = 20, ToStation = 30, InStation = 35, OutStation = 40 };

    struct WorkerCallRecord {
        CarState CurState = CarState::PrepareCar;
        DateTime CoolDownTime;  ///< only kept for the file's sake
        int OilPercent = 0;
        int CarColor = 0;  ///< one of `CarColors`
        int FtueStep = 0;  ///< 1 once a car has been sent to the station

        MEMBERS(CurState, CoolDownTime, OilPercent, CarColor, FtueStep);
        void afterReading();
    };

    static const MixRewardGld TargetGld;
    static inline const Saved<int> WorkerCallNum{"Activiy20220501workercall"};  ///< refuels done
    static inline Event<> progressChanged;                                      ///< that count, or the claim

    /// A drive that was cut off counts as done. Without a usable file the event begins, with all its charges.
    static WorkerCallRecord readRecord();
    static void writeRecord(const WorkerCallRecord& record);

    /// Pays for a full tank, takes its charge and readies the record for the next car. Returns the cash.
    static int finishRefuel(WorkerCallRecord& record);
    static void countRefuel();

    static bool isPrizeDue();
    static std::string progressText();  ///< "12/51"
};
