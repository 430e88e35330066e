#pragma once
#include <memory>

// Announces the records, for headers that only pass them on. Cars, operations, parts and messages are shared: whoever
// holds one holds the same object as the file's record does.

struct CarData;      // cars/car_data.h
struct OpeData;      // cars/ope_data.h
struct PartData;     // cars/part_data.h
struct CarSaveData;  // cars/car_save_data.h
struct MessageItem;  // message_item.h
struct RewardData;   // reward_data.h
enum class SceneId;  // scene_id.h
enum class OpeType;

using CarPtr = std::shared_ptr<CarData>;
using OpePtr = std::shared_ptr<OpeData>;
using PartPtr = std::shared_ptr<PartData>;
using MessagePtr = std::shared_ptr<MessageItem>;

// tables/car_tables.h
struct CarConfiguration;
struct CarAttrition;
struct CarPopularity;
struct CarSpaceGld;
struct CommonConfigGld;
struct CarDealer;
struct CarBarnGld;
enum class CommonParamType;

// tables/progress_tables.h
struct CarPreparingTypeGLD;
struct CarMarketGLD;
struct CarPopularityLevelGLD;
struct CarOrderTERMS;
struct CarOrderTERMSStarLevel;
enum class CarTERMSTyp;

// tables/market_tables.h
struct CurGLD;
struct CarStar;
struct OfflineGld;
struct CarKingGld;

// tables/dialog_tables.h
struct DialogGroup;
struct DialogLine;
struct CustomerData;

// tables/order_tables.h
struct OrderCar;
struct StoryCue;
struct LineFacts;
enum class Cue;

// tables/task_tables.h
struct GameTaskGLD;
struct GameAchievementGLD;
struct GameCoinCarTaskGLD;
struct ComActivity;
struct GameGuideEventGld;

// tables/shop_tables.h
struct GameLotteryType;
struct GameLotteryWeight;
struct GameStoreGLD;
struct GameGiftGLD;
struct StoreConfigData;

// tables/race_tables.h
struct AiCarConfiguration;
struct RaceLevel;

// tables/reward_tables.h
struct DailyRewardGld;
struct MixRewardGld;

// tables/rent_tables.h
struct RentSlotData;
struct RentEventData;
