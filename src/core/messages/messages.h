#pragma once
#include "core/game_data.h"
#include "core/message_item.h"
#include "engine/core/event.h"
#include "engine/data/afresh.h"

/// The customers' orders on the player's phone: how they arrive and leave, and the values of the running chat.
struct Messages {
    static constexpr int loopOrderLimit = 3;

    // The list itself is `GameData::MessageItemList`.
    static MessagePtr AddMessage(const std::string& pGroup);  ///< null when the group cannot be built now
    static void RmMessage(const std::string& pGroup);         ///< every order of the group
    static bool deleteMessage(MessagePtr message);            ///< this one; false when it was not listed
    static void CleanMessages();
    static void dropStaleMessages();   ///< bids for a car that is gone, tuned or on show; cars of races only
    static bool hasSomethingToRead();  ///< bids that have lapsed still stand in the list, but the phone won't show them
    static bool rings();               ///< for an order that came while the phone was closed, as long as it stands
    static bool isListed(const std::string& group);
    static void saveWork();     ///< after work on any car: stores the player's, and the running order with its own
    static void noteJobDone();  ///< stores that only the running order's pay is left
    static bool isLoopOrder(const MessageItem& message);  ///< neither story, daily sell order nor discount
    static int loopOrderCount();

    static inline Ref<Living> phone;  ///< the popup sets it; hidden during a job, it still counts
    static inline Event<MessagePtr> messageAddedAc, messageRemovedAc;
    static inline Event<> CheckMessageCount;  ///< `hasSomethingToRead` or `rings` may have changed
    static inline const Saved<bool> HaveNewMessage{"DialogHaveNewMessage"};  ///< one came while the phone was closed
    static inline bool AddNewMessage = afresh(AddNewMessage);  ///< one came; whoever plays its sound clears this
    static inline const Saved<bool> firstSellOrderSent{"Refresh_R_Car_Lumbra2"};

    // The refill of the loop orders.
    static DateTime RefreshTime();  ///< when the next one is due
    static void setRefreshTime(DateTime time);
    static void restartRefreshClock();
    static int MessageRefresDuration();                  ///< seconds
    static inline double TempTimer = afresh(TempTimer);  ///< running time at which the phone next redraws that clock
    static inline const Saved<int> RefreshPriceOffTime{"RefreshPriceOffTime", -1};  ///< seconds until the next discount

    // Orders that wait until the yard is open and the phone closed.
    static void AddMessageInQue(const std::string& pMessage);
    static void bringStories(Cue cue, const std::string& of);  ///< all that wait for it
    static void addStoryOnce(const std::string& group);        ///< queues it, once per install
    static void queueTwins();  ///< of stories that older builds have listed twice, the one without work waits again
    static void AddDelayMessage(const std::string& pMessage, int pTimeSecond);  ///< another one pending is queued
    static void deliverWaitingMessages();                                       ///< cheap enough for every frame
    static std::vector<std::string> queuedMessages();
    static inline const Saved<std::string> NeedAddMessages{"NeedAddMessages", "{}"}, DelayMessageId{"DelayMessageId"};
    static inline const Saved<DateTime> DelayMessageTime{"DelayMessageTime"};

    // The running chat.
    static inline MessagePtr CurMessage = afresh(CurMessage);  ///< stays set while its job runs
    static inline bool SkipByRv = afresh(SkipByRv);
    /// Three things, each in chats of its own: the sum on the bill, which the customer pays after the job; the discount
    /// of `SingleChat::bargain`, 2 for half the price and 1 for a fifth off; the number of new parts for
    /// `SingleChat::tuning`.
    static inline int TotalScore = afresh(TotalScore);
    static inline int RefitExpFactor = afresh(RefitExpFactor, 1);
    static inline float RewardFactor = afresh(RewardFactor, 1);
    static inline float RewardWaitTime = afresh(RewardWaitTime, 3);
    static inline bool hasWish = afresh(hasWish);  ///< the refit order asks for a part; others take whatever they get
    static inline PartType RefitType = afresh(RefitType, PartType::Color);  ///< of this group,
    static inline std::string RefitId = afresh(RefitId);                    ///< and this very one, if it is named
    static inline std::string CurRandomLineTag = afresh(CurRandomLineTag);
    static inline OrderedMap<std::string, int> RandomTxtDic =
        afresh(RandomTxtDic);  ///< the variant drawn for each random text

    // Building an order. Nothing but the pools of names and the last discount's car is changed.
    static MessagePtr GetMessage(const std::string& pGroup);
    static std::string GetRandomName(int pGroup);  ///< a customer of pool 1 or 2; none comes twice until all have
    /// A model up to the player's level plus `pOffset`. `pLimitCarType` is a kind of car, or -1 for any.
    /// `pLimitCar` names a model to avoid, and leaves out human-powered ones too.
    static std::string GetRandomUnlockedCar(int pLimitCarType = -1, int pOffset = 0, bool pNotSuperCar = false,
                                            const std::string& pLimitCar = "");
    static OrderedMap<std::string, int> GetRandomReward(const std::string& pId);
    /// Whether the order brings more than the cheapest part of that group costs.
    static bool paysFor(const MessageItem& order, PartType wish);

    static inline bool m_AddNewMessage = afresh(m_AddNewMessage, true);  ///< the queue may hold something
};
