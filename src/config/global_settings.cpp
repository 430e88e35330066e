#include "config/global_settings.h"
#include "config/shipped_record.h"

static ShippedRecord<GlobalSettingData> shipped("GlobalSettingData.json");

GlobalSettingData& GlobalSettingData::Instance() { return shipped.get(); }

void GlobalSettingData::InitForRunning() const { logs::info("GlobalSettingData -> InitForRunning "); }
