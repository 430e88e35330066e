#pragma once
#include "engine/core/event.h"
#include "engine/core/world.h"

enum class SceneId;
struct CarData;
struct MessageItem;
struct OpeData;
struct PartData;
struct Picture;
struct RentSlotData;
struct RewardData;
struct StoreConfigData;

/// `All` is accepted wherever a layer is. It reaches the sounds of `Main` and changes no layer's switch.
enum class SoundLayer { Music, Main, All };

/// What a rewarded or full-screen ad pays for.
struct AdsItemData {
    std::string rvItemId = "None";  ///< the placement; who hears a result compares it with their own
    int rewardAmount = 1;
};

/// The hub through which the parts of the game tell each other what happened, without knowing each other.
struct ZubEvents {
    using Name = const std::string&;
    using Names = const std::vector<std::string>&;
    using Car = std::shared_ptr<CarData>;

    // Popups. Each tells its `popupKey`.
    static inline Event<Name> popupShowedEvent, popupClosedEvent, popupDestroyedEvent;
    static inline Event<> removeClosedEvent;  ///< closes every popup that is fully shown

    // Buttons, by name.
    static inline ClassWide<bool> enableUiTouch{true};   ///< false: no button answers
    static inline Event<Name> handleUiButtonEvent;       ///< clicks every button of that name
    static inline Event<Name> uiButtonClickEvent;        ///< a button was clicked
    static inline Event<Name, bool> uiButtonPressEvent;  ///< went down (true) or up

    // Named groups of the screen.
    static inline Event<Name, bool, float, float> SetCanvasAlphaAc;  ///< group, takes touches, alpha, seconds
    static inline Event<Names, bool, float, float> SetListCanvasAlphaAc;
    static inline Event<Name, bool, float> MoveCanvasAc;  ///< group, slides in (true) or out, seconds
    static inline Event<Names, bool, float> MoveListCanvasAc;
    static void SetCanvasAlpha(Name pName, bool pRaycast, float pValue, float pAnimTime) {
        SetCanvasAlphaAc(pName, pRaycast, pValue, pAnimTime);
    }

    // Currencies and energy, by name.
    static inline Event<Name> CurrencyValueChangedAc;
    static inline Event<> CurrencyForceInitAc;  ///< every bar reads its amount anew
    static inline Event<Name> PowerChangeAc;

    // Sound.
    static inline Event<SoundLayer, bool> muteAudiEvent, pauseAudioEvent;
    static inline Event<SoundLayer> stopAudioEvent;

    // Start-up, saving and the cloud.
    static inline Event<Name, Name> InitGameFailedAc;            ///< error, message
    static inline Event<Name, Name, const Picture*> SaveDataAc;  ///< file name, content, the picture if it is one
    static inline Event<Name> DeleteDataAc, RemoveFileSuccessAc;
    static inline Event<Name, bool> UploadFileSuccessAc;  ///< file name, with picture
    static inline Event<Names> RestartGameAc;             ///< the player took the cloud's files
    static inline Event<Names> SelectLocalAc;             ///< the player kept the files of this device

    // The course of the game.
    static inline Event<SceneId> SceneLoadAc;  ///< the scene stands; the loading screen still covers it
    static inline Event<Car> GetNewCarAc, BuySceneGetCarAc;
    static inline Event<Car> SellCarFinshedEvent, SelectCarRepairEvent, RefitCarEvent;
    static inline Event<Name> UpdateCoinCarStateAc;  ///< type of the car bought
    static inline Event<> FinshedCoinCarStateAc;
    static inline Event<std::shared_ptr<MessageItem>> MessageFinishAc;
    static inline Event<Name> MessageStateChangeAc;  ///< dialog group
    static inline Event<> MessageLevelUpgradeAc;
    static inline Event<Name, int> CarRaceEndAc;  ///< car type, rank

    // Repair and refit.
    static inline Event<> OpeToolShowedAc;
    static inline Event<Car, std::shared_ptr<OpeData>> OpeToolFinishedAc;
    static inline Event<> SwitchNextOpeAc;
    static inline Event<int> RefitSelectCateAc, LotteryRefitSelectCateAc;  ///< category
    static inline Event<std::shared_ptr<PartData>> RefitSelectItemAc;
    static inline Event<> RefitRefreshItemAc;

    // Rent.
    static inline Event<const RentSlotData&> RefreshRentSlotAc;
    static inline Event<const RentSlotData&, Name, int> RentSlotAddCurrencyAc;  ///< slot, currency, amount
    static inline Event<> RefreshRentPopupAc, CloseRentPopupAc;

    // Shop.
    static inline ClassWide<DateTime> HideStoreFreeGiftTime;  ///< the free gift has no red point until then
    static inline Event<> refreshStoreItemEvent, HideStoreFreeGiftRefreshAc;
    static inline Event<Name, const std::vector<RewardData>&> ShowRewardEvent;  ///< store id, what it granted
    static inline Event<bool> ShowCarKingNumAc, ShowPopup;
    static inline Event<bool> initBillingResultEvent;
    static inline Event<bool, const StoreConfigData&, bool> purchaseResultEvent;  ///< real purchase, pack, success

    // Ads. The limits are seconds between two requests.
    static inline ClassWide<bool> BannerAdEnable{true};
    static inline ClassWide<float> BannerFailedTimeLimit{15}, RvFailedTimeLimit{15}, PageAdsFailedTimeLimit{15},
        FvFailedTimeLimit{15}, FeedAdsFailedTimeLimit{15};
    static constexpr const char* AdsNotInit = "NotInit";
    static constexpr const char* AdsLoadFailed = "LoadFailed";
    static inline Event<> BannerShowEvent, BannerClickEvent, BannerClosedEvent, BannerFailedEvent, BannerNotInitEvent;
    static inline Event<> refreshRvStatusEvent, RvShowedEvent, RvClickEvent;
    static inline Event<const AdsItemData&, bool> rewardVideoResultEvent, fullScreenAdsResultAc;  ///< item, it pays
    static inline Event<> pageAdsCloseEvent, PageAdsShowedEvent, PageAdsClickdEvent, PageAdsFailPlayEvent;
    static inline Event<> refreshFuScreenAdsStatusEvent, FullScreenAdsSkipEvent, FullScreenAdsShowedEvent,
        FullScreenAdsClickdEvent;
    static inline Event<> SplashAdsLoadedEvent, SplashAdsClickedEvent, SplashAdsShowedEvent, SplashAdsClosedEvent;
    static inline Event<Name> SplashAdsFailedEvent;  ///< reason
    static inline Event<> FeedAdsLoadedEvent, FeedAdsClickedEvent, FeedAdsClosedEvent, FeedAdsShowedEvent,
        FeedAdsFailedEvent;

    // Answers to a request for a permission, by its name.
    static inline Event<Name> PeGrantedAc, PeDeniedAc, PeDeniedAndDontAskAgainAc;
};

/// What the level list of the cheat panel tells.
struct GameEvents {
    static inline ClassWide<bool> enableUiTouch{true};
    static inline Event<int> SelectLevelAc;
    static inline Event<Ref<Node>> ClickLevelItem;
};
