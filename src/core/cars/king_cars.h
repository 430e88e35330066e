#pragma once
#include "core/game_data.h"
#include "core/tables/market_tables.h"
#include "engine/core/event.h"
#include "engine/data/afresh.h"

/// Which king cars the player has obtained, and how far the others are. What is obtained stays so for good.
struct KingCars {
    // Values of `CarKingGld::UnlockType`.
    static constexpr const char *byGems = "金币购买", *byLevel = "升级奖励", *byLogin = "累计登录奖励",
                                *byRace = "挑战奖励";
    static bool isBlended(const CarKingGld& king);

    static inline const CarKingGld* toBlend = afresh(toBlend);  ///< the note for the blend popup
    static inline Event<const CarKingGld&> UpdateUIItemAc;      ///< the list shows that this one is obtained now
    static inline Event<> CloseAC;                              ///< closes the blend popup

    static int GetCarKingState(const std::string& carid, int type);  ///< 1 obtained, else 0
    static void SetCarKingState(const std::string& carid, int type, int state);
    static bool isObtained(const CarKingGld& king);
    static int obtainedCount();
    static int obtainedCount(const std::string& carLevel);  ///< of one class of cars, such as "B+"

    enum class Blend { open, needsKingCars, needsPopularity };
    static Blend blendState(const CarKingGld& king);
    struct Progress {
        int cars;    ///< five-star cars of the types it needs
        bool ready;  ///< enough, and of each type where it needs several
    };
    static Progress blendProgress(const CarKingGld& king);
    static std::vector<std::string> blendSlots(const CarKingGld& king);  ///< the car type that each slot takes
    static bool fitsSlot(const CarData& car, const std::string& slotType);
    static bool hasCarsFor(const CarKingGld& king);  ///< it can be blended now
    static bool hasCarsForABlend();                  ///< the same for any: for the red point

    static void checkReunionStory();  ///< queues it, once, when its king car and level are reached
};
