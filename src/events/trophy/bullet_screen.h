#pragma once
#include "core/records.h"
#include "engine/engine.h"

struct BulletScreenInfo {
    std::string Content;
    float Speed = 0;  ///< seconds that it takes to cross the screen
    int PosY = 0;
};

/// One comment that flies across the screen.
class BulletScreenItem : public Component {
public:
    BIND(Node, ScaleRoot);
    BIND(Widget, BulletScreenBg);
    BIND(Text, BulletScreenText);
    SETTING(std::vector<std::string>, BgColors);    ///< looks
    SETTING(std::vector<std::string>, TextColors);  ///< one for each of them
    Event<BulletScreenItem*> ShowFinishAc;          ///< it has crossed

    void ShowBulletScreen(const BulletScreenInfo& info);
    void Show(bool pPlayAnim) { scaleRootTo(1, pPlayAnim); }
    void Hide(bool pPlayAnim) { scaleRootTo(0, pPlayAnim); }
    void CloseAnim();  ///< stops it at once, and tells nobody

private:
    void scaleRootTo(float scale, bool animated);

    Tween MoveTween;
};

/// Comments that fly across the sell yard, a row after the other: the template "_Events/BulletScreen".
class BulletScreenControl : public Component {
public:
    static inline Ref<BulletScreenControl> Instance;

    BIND(Node, BulletScreenRoot);
    SETTING(std::vector<int>, BulletScreenHeights);  ///< of its rows, from the middle upwards: where no price stands
    RefList<BulletScreenItem> IdleBulletScreenItems, UseBulletScreenItems;

    // Dropped outside the yard.
    void ShowBulletScreen(const std::string& pContent, float pSpeed) { ShowBulletScreen(onNextRow(pContent, pSpeed)); }
    void ShowBulletScreen(const BulletScreenInfo& pBulletScreenInfo);
    // Kept until the yard is next entered.
    void AddBulletScreenPop(const std::string& pContent, float pSpeed) {
        AddBulletScreenPop(onNextRow(pContent, pSpeed));
    }
    void AddBulletScreenPop(const BulletScreenInfo& info) { BulletScreenPop.push_back(info); }

    void SwitchBulletScreen(SceneId pId);

    void onCreate() override { Instance = this; }
    void onFirstFrame() override;

private:
    BulletScreenInfo onNextRow(const std::string& content, float speed);
    void ShowFinish(BulletScreenItem* item);

    size_t HeightIndex = 0;
    bool OpenBulletScreen = false;
    std::vector<BulletScreenInfo> BulletScreenPop;
};
