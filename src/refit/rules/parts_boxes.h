#pragma once
#include "core/cars/part_data.h"
#include "core/tables/shop_tables.h"

/// The shelf of spare parts: boxes fill it, and melting turns what lies there into coins.
struct PartsBoxes {
    static std::string bestGrade();  ///< of performance parts, at the player's level
    static std::string gradeOf(const PartData& part);

    /// Draws the parts, stores them and counts the box. The caller has taken its price.
    static std::vector<PartPtr> GetReward(const GameLotteryType& box);
    static PartPtr GetIndex(const GameLotteryType& box, bool Prop);  ///< `Prop`: a performance part of any group
    /// The first row whose running sum has reached `roll`.
    static const GameLotteryWeight& rowAt(const std::vector<GameLotteryWeight>& rows, int roll);
    static bool comesFree(const PartData& part);  ///< the box for a video holds its group
    static bool mayHold(const PartData& part);    ///< some box can bring this very part at the player's level

    static std::vector<PartType> groupsOf(const std::string& tab);
    static std::vector<PartPtr> ownedIn(PartType group);  ///< the plainest first

    static int spareCopies(const PartData& part, bool keepsOne);  ///< that bring coins when they are melted
    static int melt(const PartData& part, int copies);  ///< off the shelf; the caller pays the coins that it answers
};
