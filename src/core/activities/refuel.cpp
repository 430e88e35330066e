/*
 * Keeps the refuel event's record on disk, pays for each filled car and tracks progress towards
 * the king car. `readRecord` restores the record or begins the event, `finishRefuel` changes it in
 * memory, and the caller stores it with `writeRecord`. The number of refuels is saved apart from
 * that record.
 */
#include "core/activities/refuel.h"
#include "core/analytics.h"
#include "core/cars/special_cars.h"
#include "core/draws.h"
#include "core/rewards/energy.h"
#include "core/rewards/rewards.h"
#include "core/store/record_file.h"
#include "core/zub_keys.h"
#include "engine/data/files.h"
#include <algorithm>

namespace {
constexpr int charges = 5;
constexpr int tips[] = {200, 300, 400, 500};
constexpr int lastColour = int(RefuelEvent::CarColors.size()) - 1;

// Maps a state in mid-drive to the stop it leads to: `Enter` becomes `WaitTap`, `ToStation`
// becomes `InStation`, and `OutStation` becomes `PrepareCar`, ready for the next car.
RefuelEvent::CarState whereItRests(RefuelEvent::CarState state) {
    using enum RefuelEvent::CarState;
    if (state == Enter || state == WaitTap) return WaitTap;
    return state == ToStation || state == InStation ? InStation : PrepareCar;
}
}

const MixRewardGld RefuelEvent::TargetGld{
    .Id = 1,
    .Group = "20220501_worker_call",
    .TargetNum = 51,
    .RewardList = {{.AssetType = ZubKeys::CarKey, .Order = 100, .AssetId = SpecialCar::gift, .AssetAmount = 1}}};

void RefuelEvent::WorkerCallRecord::afterReading() {
    CurState = whereItRests(CurState);
    OilPercent = std::clamp(OilPercent, 0, 100);
    // The colour is an index into `CarColors`, so a number from the file must be brought into its
    // range.
    CarColor = std::clamp(CarColor, 0, lastColour);
}

RefuelEvent::WorkerCallRecord RefuelEvent::readRecord() {
    WorkerCallRecord record;
    if (openRecordFile(recordFile, "{}", [&](const std::string& text) { return fromJson(text, record, recordFile); }))
        return record;
    ZubKeys::SetPowerCurUnlock(PowerKey, charges);
    ZubKeys::SetPower(PowerKey, charges);
    record.CarColor = drawBetween(0, lastColour);
    // Stored at once, so that the next read finds a record and does not hand out the charges
    // again.
    writeRecord(record);
    return record;
}

void RefuelEvent::writeRecord(const WorkerCallRecord& record) { savedFiles().write(recordFile, toJson(record)); }

int RefuelEvent::finishRefuel(WorkerCallRecord& record) {
    int tip = drawOne(tips);
    Rewards::grant({.AssetType = ZubKeys::GoldKey, .AssetAmount = tip}, {.label = "五一活动"});
    Energy::Add(PowerKey, -1);
    record.OilPercent = 0;
    record.CarColor = drawBetween(0, lastColour);
    // Counted before the report, so that `gas_count` includes this refuel.
    countRefuel();
    Analytics::SendEventByDic("Event_51_Refuel_Gas_Click", {{"gas_count", std::to_string(WorkerCallNum)}});
    return tip;
}

void RefuelEvent::countRefuel() {
    WorkerCallNum += 1;
    progressChanged();
}

bool RefuelEvent::isPrizeDue() { return WorkerCallNum >= TargetGld.TargetNum && TargetGld.GainState() <= 0; }

std::string RefuelEvent::progressText() {
    // Refuels go on counting past the target, but the text stops there: 60 of them still read
    // "51/51".
    return formatText("{0}/{1}", std::min(WorkerCallNum.get(), TargetGld.TargetNum), TargetGld.TargetNum);
}
