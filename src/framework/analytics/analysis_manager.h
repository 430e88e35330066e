#pragma once
#include "core/analytics.h"
#include "framework/start/service.h"

/// A back end for the game's own events: a component below the service object. `pLog` asks for a line in the log.
class ZubAnalysisBase {
public:
    virtual ~ZubAnalysisBase() = default;
    virtual void InitAnalysis() = 0;
    virtual void SendEvent(const std::string& pKey, bool pLog) = 0;
    virtual void SendEventByValue(const std::string& pKey, const std::string& pValue, bool pLog) = 0;
    virtual void SendEventByDic(const std::string& pKey, const EventValues& pDic, bool pLog) = 0;
    virtual void EndAnalysis() = 0;
    virtual void PageBegin(const std::string& pKey, bool pLog) = 0;
    virtual void PageEnd(const std::string& pKey, bool pLog) = 0;
};

/// Finds the back ends and hands each of them what the game sends through `Analytics`.
class ZubAnalysisManager : public ZubBasicService, public Analytics {
public:
    static inline Ref<ZubAnalysisManager> Instance;
    SETTING(std::vector<std::string>, LoadPrefabs,
            std::vector<std::string>{"DefaultAnalysisPrefab", "CustomAnalysisPrefab"});
    RefList<ZubAnalysisBase> AnalysisBases;

    void onCreate() override;
    void InitService() override;
    void EndAnalysis();

private:
    void InitAnalysis();
    void handOn(const AnalyticsEvent& event);
};
