#pragma once
#include "engine/core/world.h"
#include "engine/ui/widget.h"

constexpr double slowestSecondTap = 0.5;  ///< seconds after the first: two taps that belong together

/// Beside a key: no tap is lost on it, nor later on a price that lay below. For what is tapped through, such as
/// speeches, each of which is a new popup.
class HearsEveryTap : public Component {};

/// Beside what may cost something. On it, and on all inside, the second of two taps is lost also when this has come to
/// light within an open screen, or been paid, since the first; taps that follow each other faster than twice a second
/// count as one; and calmer ones are lost, too, while they go on where the first has closed what lay over this. Where
/// the player knows the price, it is less strict with him.
class LosesSecondTap : public Component {
public:
    SETTING(bool, costsLater, false);  ///< a tap is free, but leads to a price: of calm ones only the first is lost
    SETTING(bool, unasked, false);  ///< the key that opens it tells no such price: the next tap there is lost for 1 s
    const double madeAt = world().clocks.real;  ///< as a rule with its screen
    double newSince = 0;                        ///< it has come up then, or been paid
    Ref<Node> wanted;  ///< the key inside that was tapped when there was too little money: its price is known
    Ref<Node> sold;    ///< the key inside that was paid and sells the same again, at the same price

    /// When it has come up or been paid, by a key that `sellsAgain` at the same price.
    void startAnew(Node* sellsAgain = nullptr) {
        newSince = world().clocks.real;
        wanted = nullptr;
        sold = sellsAgain;
    }
    void onShow() override { startAnew(); }
};

namespace ui {
/// A press that has only fetched the window, at this point from the upper left. Whoever clicks twice saw nothing of the
/// game at the first click.
void fetchedWindow(vec2 point);
}

/// Many people tap twice, and mean what they saw at the first tap. So the second is lost if another screen lies under
/// the finger by then, or another key that a list has slid there. All else hears every tap, however fast the hand.
class TapMemory {
public:
    /// What there is as a finger comes down.
    struct Sight {
        vec2 spot;
        Ref<Widget> screen;  ///< under the finger: a popup, or one of the room's
        bool isSeen;         ///< false where it only stops touches, as that of a popup which is closing
        Ref<Node> key;       ///< that hears the finger
        double time = world().clocks.real;
        bool isTappedThrough = false;  ///< its key has `HearsEveryTap`
    };
    static Sight look(vec2 spot, Widget* over, Node* key);

    void keep(const Sight& ofTap);  ///< now that the finger has lifted
    /// What has changed since the tap to which this one belongs as its second; null if it is none.
    const char* whyLost(const Sight& ofTap);

private:
    struct Tap : Sight {
        double end;  ///< about when the finger lifted
    };
    const char* tapsOn(const Sight& ofTap, const LosesSecondTap& costly) const;
    static const char* changeSince(const Tap& first, const Sight& now, const LosesSecondTap* costly);
    std::vector<Tap> latest;
};
