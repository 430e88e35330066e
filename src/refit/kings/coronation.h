#pragma once
#include "rewards/car_showcase.h"

/// `<Kings.Coronation/>`: how a new king comes to his stage and to his crown, over the turntable that shows him.
class Coronation : public Component {
public:
    BIND(Node, Blended, Burst);
    BIND(Widget, Flash);
    Ref<CarShowcase> showcase;  ///< set by whoever crowns
    vec2 stage{0};              ///< the middle of what it shows, on the screen

    /// These pictures leave their places, face each other over the empty stage, draw back and dash together. Without
    /// any, the king crouches.
    Routine blend(RefList<Image> pictures);
    Routine appear();           ///< the king, in a flash
    Routine crown();            ///< until it touches his roof; it bounces on, and stays for as long as he is shown
    vec2 placeOfCrown() const;  ///< on the screen

private:
    void gather(const RefList<Image>& pictures);
    void flash();
    Routine settle(float roof);
    void gleam(float cover, float time);
    void dip();

    Ref<Node> body, kingsCrown;
};
