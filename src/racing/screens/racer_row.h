#pragma once
#include "engine/ui/ui.h"
#include "racing/drive/race.h"
#include "racing/drive/statistics.h"

/// One line of the standings, of the grid or of the results. It fills the parts that its template has.
class RacerInfoUI : public Component {
public:
    BIND(Text, position, name);
    BIND_OPTIONAL(Text, vehicleName, bestLapTime, totalTime);
    BIND_OPTIONAL(Image, Avatar, CarImage);
    BIND_OPTIONAL(Widget, RankImage);
    SETTING(std::vector<std::string>, looks);        ///< of another's row, and of the player's
    SETTING(std::vector<std::string>, RankSprites);  ///< looks by place; the last holds for all further ones

    static void showRanks(const RefList<RacerInfoUI>& rows, const Race& race);  ///< rows to spare are hidden
    /// The same for a list that changes while it is read: whoever has changed places glides to his new one.
    static void followRanks(const RefList<RacerInfoUI>& rows, const Race& race);

private:
    void show(const Rundo::Statistics& racer, RaceType type);

    float heightNow() const;  ///< where it is seen, y down

    const Racer* pictured = nullptr;
    const Racer* followed = nullptr;
};
