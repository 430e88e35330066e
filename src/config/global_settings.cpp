/*
 * Shares one record of the build's switches and completes it with the commit when the settings
 * name none.
 */
#include "config/global_settings.h"
#include "config/shipped_record.h"

static ShippedRecord<GlobalSettingData> shipped("GlobalSettingData.json");

GlobalSettingData& GlobalSettingData::Instance() { return shipped.get(); }

void GlobalSettingData::afterReading() {
    // Keeps the first line; without a line break `find` gives npos and `substr` takes everything.
    if (std::string line; CommitId.empty() && resources().read("commit.txt", line))
        CommitId = line.substr(0, line.find('\n'));
    InitForRunning();
}

void GlobalSettingData::InitForRunning() const { logs::info("GlobalSettingData -> InitForRunning "); }
