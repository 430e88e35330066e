#pragma once
#include "engine/core/random.h"
#include "engine/script/player.h"

class ZubPopupBase;
class GameCurViewPopup;
class GameDriveCarSelectPopup;
class ComDialogPopup;
struct CurGLD;

/// A player who knows what the game is about. He follows Pip's hand, buys, repairs, sells and serves customers, with
/// real touches only. Each move depends on what is on the screen, so he finds his way from anywhere.
class Trader {
public:
    struct Pace {
        float thinking;    ///< seconds before each tap
        float reading;     ///< more of them where a speech or a customer waits for it
        std::string hand;  ///< the PACE of `play tool`
    };
    static inline const Pace clumsy{1.8f, 3, "slow"}, quick{0.5f, 1, ""}, hasty{0, 0, "fast"};

    Trader(ScriptPlayer& player, Pace pace, int seed) : player(player), pace(std::move(pace)), chance(seed) {
        makePlan();
    }

    void move();  ///< a tap, a tool's whole work, or a moment of waiting

    float skipShare = 0;  ///< of the repairs

private:
    using Move = std::function<void()>;  ///< empty: there is nothing to do but wait
    using Names = std::vector<std::string>;

    /// His whims, drawn anew whenever he sets out from the yard.
    struct Plan {
        bool chats, hurriesSale, skipsRepair, rerolls, buysPort, visitsBarn, visitsShowroom;
        int firstOffer, inspections, order;
        bool races = false;
    };

    void makePlan();
    Move choose();
    Move inPopup(ZubPopupBase& popup);
    Move onCards(GameCurViewPopup& cards);
    Move onPhone(ComDialogPopup& phone);
    Move inYard();
    Move atPorts();
    Move inMarket();
    int offerToLookAt() const;
    Move inWorkshop();
    Move inTuning();
    Move inLobby(GameDriveCarSelectPopup& lobby);
    Move inRace();
    Move inShowroom();
    Move inBarn();
    static const CurGLD* wantedLevel();

    Move tap(std::optional<vec2> point);
    Move tapFirst(const Names& keys, const std::string& holder = "");
    Move setOut(Move first);
    Move say(const std::string& line);

    ScriptPlayer& player;
    Pace pace;
    Random chance;
    Plan plan{};
    Ref<Living> lastPopup;
    int movesInPopup = 0;
    bool reads = false;  ///< the chosen move answers words
};
