#pragma once
#include "engine/engine.h"
#include <map>

constexpr float topBarsHeight = 108;  ///< of the main screen's, as in _Hud/Bars.xml

/// Lets others lift its widget above the popups, by its id or with its whole group, and put it back.
class ZubUiLayer : public Component {
public:
    SETTING(std::string, UnqueId);
    SETTING(std::string, GroupId);
    SETTING(int, OffsetLayer);  ///< added to every order that it is given
    int OldLayer = 0;           ///< its order at home, less the offset

    static inline ClassWide<std::map<std::string, Ref<ZubUiLayer>>> UiLayerDic;
    static inline ClassWide<std::map<std::string, RefList<ZubUiLayer>>> UiLayerGroupDic;
    static inline ClassWide<int> AsTopCount;  ///< raises not yet lowered, of all groups together

    void SetLayer(int pLayer);
    void SetDefaultLayer();
    static void SetAsTopLayerById(const std::string& pId, int pLayer);
    static void SetAsLowLayerById(const std::string& pId);
    /// Raises and lowerings must come in pairs; `RaisedLayer` sees to that.
    static void SetAsTopLayerByGroup(const std::string& pGroup, int pLayer);
    static void SetAsLowLayerByGroup(const std::string& pGroup);

    void onCreate() override;
    void onFirstFrame() override { noteHome(); }
    void onDestroy() override;

private:
    void noteHome();
    bool homeKnown = false;
};

/// One raise of a group, lowered at the latest when this goes. As a field of a popup or a local of a routine:
///     RaisedLayer topBar;      topBar.raise();      topBar.lower();
class RaisedLayer {
public:
    RaisedLayer() = default;
    RaisedLayer(const RaisedLayer&) = delete;
    ~RaisedLayer() { lower(); }
    void raise(const std::string& group = "TopCenter", int order = 90);  ///< nothing while it holds one
    void lower();                                                        ///< nothing unless it holds one

private:
    std::string held;
};
