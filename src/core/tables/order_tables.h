#pragma once
#include "core/cars/part_data.h"
#include "core/records.h"
#include <string>
#include <vector>

/// The car that a chat's order is about.
struct OrderCar {
    static constexpr int noStar = -1, drawnStar = 0;
    struct Look {
        std::string model;
        int colour = 0;  ///< 0: drawn
    };

    std::string group;
    Look look;                             ///< without a model, one is drawn among the unlocked ones
    bool burnsPetrol = false;              ///< of a drawn model
    bool noSuperCar = false;               ///< of a drawn model
    bool onlyNamed = false;                ///< the order names the model, but carries no car
    bool staysWithPlayer = false;          ///< also when the customer sells or orders it
    int star = noStar;                     ///< `noStar`, `drawnStar` or 1 to 5
    bool drawnRepairs = false;             ///< as a market car has them
    std::vector<OpeType> repairs;          ///< these,
    std::vector<std::string> repairLists;  ///< or one of these sets of the sheet
    int king = -1;
    std::string part;                ///< a tuning part in place of the factory's
    std::vector<Look> furtherLooks;  ///< of other cars that the chat shows
};

/// What a story waits for.
enum class Cue {
    level,        ///< the player reaches it
    marketCard,   ///< a video opens that of a model
    firstRepair,  ///< of a model that the player owns
    order,        ///< of another chat, done
    refusal,      ///< of another chat
};

struct StoryCue {
    Cue cue{};
    std::string of;     ///< the level, model or chat
    std::string group;  ///< the chat that comes
    int seconds = 0;    ///< until then
};

/// What a sum in a chat is a share of.
enum class SumOf { one, price, worth, market, sale, work, parts, bill, reward, halfATopUp };

/// What a line of a chat does beside talking.
struct LineFacts {
    enum class Use {
        none,
        cash,  ///< the line names it
        pay,   ///< it changes hands; negative when the player pays
        bill,  ///< the line names it, and it is paid later
    };

    std::string line;
    Use use{};
    float factor = 0;
    SumOf of{};
    int furtherCar = 0;    ///< which one a photo shows, from 1; 0: the order's own
    bool maySkip = false;  ///< a video does the job
    PartType wish{};       ///< what the customer asks of the tuning room,
    std::string part;      ///< and the very one, if he names it
    std::string nextJob;   ///< the line with which he asks for another, once the job that begins here is done
};
