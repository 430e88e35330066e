#pragma once
#include "core/messages/messages.h"
#include "framework/ads/video_button.h"
#include "framework/popups/order_chat.h"
#include "messages/list/message_entry.h"

class Camera;
class ComCarCreateRT;
class ComDialogLineItem;

/// The player's phone: the list of orders, and over it the chat of one. While that one's job runs it lives on, hidden.
class ComDialogPopup : public OrderChat, public Messages {
public:
    static inline Ref<ComDialogPopup> Instance;

    // Opening, hiding and closing (phone.cpp)

    BIND(Widget, BarRoom);  ///< opens above the title while the currency bars are raised
    BIND(Text, NameText);
    BIND(Node, DialogBackBtn, DialogCloseBtn);
    Ref<ZubPopupBase> interruption;  ///< a picture, a question or an offer over the chat, which waits for it

    void HidePopForTask();
    void ShowPopForTask();
    void showTitle(const std::string& words);
    void showTyping(size_t dots);

    void ProcessAwake() override;
    void ProcessStart() override;
    void ProcessShowFinished() override;
    void ClickChildBtn(std::string pName) override;
    bool ProcessBackKeyEvent() override;
    void ForceClosePopup() override;
    void ClosePopup() override;
    void DestroyPopup() override;
    void onFrame() override;
    void onDestroy() override;

    // The list (phone_list.cpp)

    BIND(Node, ListPanel, StoryEmpty, OrderEmpty, RefreshRow, SkinBtn, SkinDot, SkinHand);
    BIND(Scroll, StoryList, OrderList);
    BIND(Text, StoryCount, OrderCount, RefreshClock, GemRefreshBtn);
    BIND(ZubAdsBtnRv, RvRefreshBtn);
    BIND(Image, Wallpaper);
    SETTING(int, GemCost, 5);              ///< of filling the list at once
    SETTING(float, mostStoryHeight, 473);  ///< further stories are scrolled to
    RefList<ComDialogMessageItem> MessageItemList;

    void AddRefreshMessage();

    // The chat up to its job (phone_chat.cpp)

    BIND(Node, ChatPanel, RewardHolder, CarPriceTip, SelectRoot);
    BIND(Widget, RewardStrip);
    BIND(Scroll, LineRoot);
    OrderedMap<std::string, Ref<ComDialogLineItem>> LineItemDic;

    bool chatIsOpen() const { return ChatPanel->shown(); }
    bool isAwayForJob() const { return state == State::awayForJob; }
    bool isTappedOn() const;                    ///< a finger has just tapped where answers stand
    void ProcessStartDialog(MessagePtr order);  ///< also one that another screen lists
    void LeaveDialog();
    void UpdateDialogSize();  ///< keeps the newest line in sight
    void showChatTitle();
    Ref<Node> addAnswer(const std::string& path);
    void clearAnswers();
    Ref<ComCarCreateRT> photoFor(const DialogLine& line);  ///< it goes with the chat; null without a car

    // The end of an order (phone_finish.cpp)

    Routine ProcessFinishTask(bool pShowPopAnim) override;
    Routine CheckDialogFinished(std::function<void(bool)> pResAc) override;

private:
    enum class State {
        free,        ///< the player may leave
        committed,   ///< the order has been accepted or refused, and runs its course
        awayForJob,  ///< hidden; the back key belongs to the room
    };

    void setState(State next);
    void showWaysOut();  ///< only keys that answer
    bool tapsAnswers() const;
    void SetMainCamEnable(bool enable);
    void askToLeave(bool closesPhone);
    void leaveOnAnswer(bool closesPhone, bool dropsOrder);

    void InitMessageItems();
    void AddMessageItem(MessagePtr message);
    void RmMessageItem(MessagePtr message);
    void UpdateMessageLayout();
    void showRefreshClock();
    void refreshForGems();
    void InitSkinItems();
    void OnRefreshSkinEvent();
    void UpdateChangeSkinBtn();
    void pickSkin();

    Routine StartDialog(MessagePtr order);
    Routine openChat(MessagePtr order);
    Routine preparePhotos();
    void destroyPhotos();
    void clearChat();
    void stopChat();  ///< leaves its lines on the screen
    Routine WaitForDialogLines(std::string pStartLine);
    Routine offerRetry();
    Routine refuse();
    Routine ProcessGoMessage();
    void goToJob();
    void startDiscount();

    Routine FinishMessageBuyCar(float pDelayTime);
    Routine waitForOneAnswer(std::string words);
    Routine WaitRewardUiProgress();
    Routine handOutReward(int tutorialStep);
    void endOrder();

    State state = State::free;
    float sinceTap = 0;  ///< seconds since a finger was where answers stand
    DialogLine m_LastLine;
    bool triesAgain = false;  ///< the answer to `offerRetry`
    Ref<Node> CurMessageReward;
    OrderedMap<std::string, Ref<ComCarCreateRT>> photos;  ///< by line
    Ref<Camera> MainCam;                                  ///< while the phone keeps it switched off
};
