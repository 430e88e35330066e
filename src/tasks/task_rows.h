#pragma once
#include "core/tasks/tasks.h"
#include "framework/ads/video_button.h"

void reportTaskClaim(const std::string& kind, const std::string& id, bool forVideo, int money, int popularity);

/// What the three kinds of rows share: a bar, the keys of a state, and a glide to another place in the list.
class TaskRow : public Component {
public:
    BIND(Node, GetBtn);

    virtual void ClickBtn(std::string name) = 0;
    ACTIONS(ClickBtn);

protected:
    static constexpr float untilRowMoves = 0.375f;  ///< seconds after its last claim

    void showProgress(int progress, int need);
    void showKeys(int state);
    bool advance(const Saved<int>& stored, Tasks::State next);  ///< false if the row is that far already
    void glideTo(size_t place);
    void glideToEnd() { glideTo(SIZE_MAX); }

    BIND(Node, GoBtn, FinishBtn);
    BIND(ZubAdsBtnRv, BtnRv, Btnx2Rv);  ///< one more pay after the claim; twice the pay in its place
    BIND(Image, DoubledIcon);           ///< on that key: popularity is paid once
    BIND(Widget, FilledImg, Ground);
    BIND(Text, ProgressTxt);
    SETTING(std::vector<std::string>, stateLooks);  ///< of the ground, by state

private:
    int shownState = Tasks::running;
};

/// A daily task.
class GameTaskItem : public TaskRow {
public:
    const GameTaskGLD* SelfTaskGld = nullptr;

    static Ref<GameTaskItem> Create(Node* parent, const GameTaskGLD& row);
    void ClickBtn(std::string name) override;

private:
    void InitUI(const GameTaskGLD& row);
    void SetBtnState() { showKeys(SelfTaskGld->State()); }
    void claim(Tasks::State next, int rate, bool forVideo);

    BIND(Text, DesTxt, RewardGemTxt, RewardPopTxt);
    BIND(Image, GemIcon, Picture);
};

/// The bonus for reaching all daily tasks.
class GameTaskDailyGroupItem : public TaskRow {
public:
    void onCreate() override;
    void InitUIState();
    void ClickBtn(std::string name) override;

private:
    void showPay();
    void claim(Tasks::State next, int rate, bool forVideo);

    BIND(Text, RewardNumTxt, RewardText_Gem);
};

class GameAchievementItem : public TaskRow {
public:
    static inline Event<> RefreshStateAc;  ///< a claim may have earned another achievement
    const GameAchievementGLD* SelfGld = nullptr;

    static Ref<GameAchievementItem> Create(Node* parent, const GameAchievementGLD& row);
    void ClickBtn(std::string name) override;

private:
    void InitUI(const GameAchievementGLD& row);
    void SetBtnState();
    void ProcessReward(int rate);

    BIND(Text, TitleTxt, TitleNumTxt, DesTxt, RewardNumTxt);
    BIND(Image, Medal, RewardIcon);
};
