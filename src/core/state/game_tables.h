#pragma once
#include "core/records.h"
#include "engine/data/ordered_map.h"
#include <glm/vec4.hpp>
#include <vector>

/// Lets a colour be the key of a map. All four parts must be exactly equal.
struct ColorHash {
    size_t operator()(glm::vec4 color) const {
        return std::hash<float>()(((color.r * 256 + color.g) * 256 + color.b) * 256 + color.a);
    }
};

/// What the sheets hold, reached as `GameData::…`. Read it with `at` or `find`, and change nothing.
/// Each group is declared, loaded and explained in the file of core/tables/ named above it.
struct GameTables {
    template<class Value> using ByText = OrderedMap<std::string, Value>;
    template<class Value> using ByNumber = OrderedMap<int, Value>;

    // car_tables.h
    static void InitCarConfigurationGLD();                   ///< also the progress tables and the computer's cars
    static ByText<CarConfiguration> AllCarConfigurationDic;  ///< by car type
    static std::vector<CarAttrition> AllCarAttritionList;
    static ByNumber<CarPopularity> AllCarPopularityList;  ///< by popularity amount
    static std::vector<CarSpaceGld> AllCarSpaceGldList;
    static OrderedMap<CommonParamType, CommonConfigGld> AllCommonParamDic;
    static ByNumber<CarDealer> AllCarDealerDic;
    static ByNumber<CarBarnGld> AllCarBarnGldDic;  ///< by barn level, from 1

    // progress_tables.h
    static ByNumber<CarPreparingTypeGLD> AllCarPreparingTypeGLDDic;  ///< by the number of the OpeType
    static ByNumber<CarMarketGLD> AllCarMarketGLDDic;
    static std::vector<CarPopularityLevelGLD> AllCarPopularityLevelGLDList;
    static ByNumber<CarPopularityLevelGLD> AllPopularityLvDic;  ///< by level
    static ByNumber<CarOrderTERMS> AllCarOrderTERMSDic;         ///< by dimension
    static ByNumber<CarOrderTERMSStarLevel> AllCarOrderTERMStarLevelSDic;
    static const ByNumber<std::vector<CarTERMSTyp>> AllCarTetmsSlot;

    // market_tables.h
    static void InitCurGLD();
    static ByNumber<std::vector<CurGLD>> AllCurGLDDic;  ///< by chapter
    static ByText<CurGLD> CurCarTypeGldDic;             ///< by car type
    static ByNumber<CurGLD> AllCurGLDOder;              ///< by `index`, from 1
    static ByNumber<CarStar> AllCarStarGldDic;          ///< this and the next four by stars
    static ByNumber<ByText<int>> CarStarLevelWeightDic, CarStarLevelProfitDic;
    static ByNumber<std::vector<int>> CarStarYearRangeDic, CarStarKmRangeDic;
    static ByNumber<OfflineGld> AllCarOfflineGldDic;          ///< by popularity level
    static ByText<std::vector<CarKingGld>> AllCarKingGldDic;  ///< by car type
    static ByText<CarKingGld> AllCarKingTypeDic;              ///< by "type_variant"

    // dialog_tables.h
    static void InitDialogGld();  ///< also opens the message file
    static ByText<DialogGroup> DialogGroupDic;
    static ByText<DialogLine> DialogLineDic;
    static ByText<std::vector<DialogLine>> RandomLineDic;
    static ByText<CustomerData> CustomerDataDic;
    static ByText<ByText<int>> DialogRewardDic;  ///< by dialog group, then currency
    static std::vector<std::string> RandomDialogList;

    // order_tables.h
    static void initOrderTables();
    static ByText<OrderCar> orderCars;  ///< by dialog group; only of those that name a car
    static std::vector<StoryCue> storyCues;
    static ByText<LineFacts> lineFacts;  ///< by line; only of those that do more than talk

    // workshop_tables.cpp
    static void InitColorGld();
    static void InitRefitGld();
    static void InitRentData();                    ///< despite its name, the sets of operations
    static ByText<ByText<glm::vec4>> CarColorDic;  ///< by car type, then "1", "2", …; see CarData::Color
    static OrderedMap<glm::vec4, std::string, ColorHash> AllCarColorsDic;  ///< the colours' names
    static ByNumber<std::vector<PartPtr>> PartDataGroupDic;
    static ByText<PartPtr> PartDataAllDic;
    static const ByNumber<std::string> PartStarStrDic;  ///< a part's stars as a grade: "E" to "SSS"
    static ByText<std::vector<int>> OpeGldDic;          ///< the groups of each set of operations
    static const ByNumber<std::vector<OpeType>> OpeGroupDic;

    // task_tables.h
    static void InitGameTaskGLD();
    static void InitGameGuideGLD();
    static void InitActivityGld();  ///< not at start-up: the activities call it
    static std::vector<GameTaskGLD> AllGameTaskList;
    static std::vector<GameAchievementGLD> AllGameAchievementGLDList;
    static std::vector<GameCoinCarTaskGLD> AllGameCoinCarTaskGLDList;
    static ByText<GameGuideEventGld> AllGameGuideEventGldDic;
    static ByText<ComActivity> ActivityDic;

    // shop_tables.h
    static void InitGameLotteryGLD();
    static void InitGameStoreGLD();
    static std::vector<GameLotteryType> AllGameLotteryTypeList;
    static ByNumber<std::vector<GameLotteryWeight>> AllGameLotteryWeughtDic;  ///< by box
    static ByText<GameStoreGLD> AllGameStoreGLDDic;
    static ByNumber<GameGiftGLD> AllGameGiftGLDDic;
    static ByText<StoreConfigData> StoreDataDic;                                    ///< the store service fills it
    static const StoreConfigData* GetStoreConfigData(const std::string& pStoreId);  ///< or null

    // race_tables.h
    static void InitRaceLevel();
    static ByText<AiCarConfiguration> AllAiCarConfigurationDic;
    static ByNumber<RaceLevel> AllRaceLevelDic;

    // reward_tables.h. Empty until the rewards load them.
    static void InitDailyRewardGld();
    static void InitMixReward();
    static void RefreshDailyReward();                   ///< every day draws its parts and cars anew
    static ByNumber<DailyRewardGld> AllDailyRewardDic;  ///< from 1
    static ByNumber<MixRewardGld> MixLoginRewardDic, MixLoginCycleDic, MixLevelUpRewardDic, MixChallengeRewardDic,
        MixOrderRewardDic;  ///< from 0

    // rent_tables.h. No sheet fills them.
    static ByText<RentSlotData> AllRentSlotDic;
    static ByNumber<RentEventData> AllRentEventDic;

private:
    static void initProgressTables();
    static void initAiCars();
};
