/*
 * Builds the barn's slots from the sheet's barn rows on the first call and afterwards hands out
 * the same map; states are read from the key store, not from the map.
 */
#include "core/garage.h"
#include "engine/data/afresh.h"

Saved<int> CarBarnPort::State() const { return Saved<int>("CarBarnPortKey_" + std::to_string(Index), -1); }

Saved<int> CarBarnPort::UnLockRedPoint() const {
    return Saved<int>("CarBarnUnLockRedPointKey_" + std::to_string(Index), -1);
}

static OrderedMap<int, CarBarnPort> allCarBarnPortDic = afresh(allCarBarnPortDic);

OrderedMap<int, CarBarnPort>& Barn::AllCarBarnPortDic() {
    if (!allCarBarnPortDic.empty()) return allCarBarnPortDic;
    for (const CarSpaceGld& row : CarSpaceGld::AllOfKind(CarSpaceType::Barn)) {
        CarBarnPort port{int(allCarBarnPortDic.size()), row};
        // Only a slot still at -1 is written, so a later launch leaves a stored state alone.
        if (row.UnLock && port.State() == -1) port.State() = 0;
        allCarBarnPortDic[port.Index] = port;
    }
    return allCarBarnPortDic;
}

int Barn::OpenPortCount() {
    return int(std::ranges::count_if(AllCarBarnPortDic(), [](auto& entry) { return entry.second.State() == 0; }));
}
