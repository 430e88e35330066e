#pragma once
#include "config/localization.h"
#include "engine/data/json.h"

/// The switches of this build, from "GlobalSettingData.json". Only tests change them.
struct GlobalSettingData {
    static GlobalSettingData& Instance();

    GameLanguage CurLanguage = GameLanguage::ChineseSimplified;  ///< of the age and terms popup in an editor
    bool isDebugMode = false;                                    ///< cheat panels, stand-in videos, extra logs
    bool EnableSdkSandbox = false;
    bool EnableGUIDebug = false;     ///< the log on screen
    bool IsEmptyPackage = false;     ///< no ads: rewarded videos pay without being shown
    bool EnableAnalysisLog = false;  ///< handed to the analytics back ends
    std::string CommitId;            ///< unless the file names one: the commit that was built

    MEMBERS(CurLanguage, isDebugMode, EnableSdkSandbox, EnableGUIDebug, IsEmptyPackage, EnableAnalysisLog, CommitId);
    void afterReading();
    void InitForRunning() const;
};
