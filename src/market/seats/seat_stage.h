#pragma once
#include "car/used_car_item.h"
#include "core/cars/market_item.h"
#include "market/offer_widgets.h"
#include <map>

/// What is seen of the seat market in space. The seats stand three to a hall, but there is one hall only, with the
/// chosen seat in it: on the way to another the camera starts in a copy, to which the old seats have been moved.
class SeatStage : public Component {
public:
    BIND(Camera, MainCam);
    BIND(Node, CamAnim, CarTrans, BuyParticle, LockParticle);
    SETTING(float, tAnimTime, 2);                            ///< seconds from seat to seat
    SETTING(vec3, CamOffsetPos, vec3(1.687f, 1.8f, -6.4f));  ///< from the chosen seat
    SETTING(vec3, CamRotatiomPos, vec3(15.2f, -18, 0));
    SETTING(float, carSpaceDistance, 7);
    SETTING(float, carSpaceposX, -2);
    SETTING(int, seatsPerHall, 3);
    SETTING(float, hallDistance, 34);
    SETTING(float, roadZ, -10);  ///< where cars come from and go to
    SETTING(float, lens, 58);    ///< its `fov` on the designed screen

    Routine setUp(int seat);  ///< until its hall's cars are built
    Tween glideTo(int seat);
    Routine CarModelAnim(int seat);  ///< what stood there drives out, and the car that the books now hold drives in
    void blinkLock(int seat);
    void cheer(int seat);

    void onLateFrame() override;

private:
    struct Spot {
        Ref<Node> root;
        Ref<GameCarSpaceItem> space;
        Ref<GameUsedCarItem> car;
    };

    vec3 bayOf(int seat) const { return {carSpaceposX + carSpaceDistance * float(seat % seatsPerHall), 0, 0}; }
    void buildHall(int seat);
    void leaveHall(float direction);
    static Ref<GameUsedCarItem> standCar(const Spot& spot, CarPtr car);
    Tween drive(Ref<GameUsedCarItem> car, float z, float seconds, Ease ease);
    Routine settle(Ref<Node> body);

    int hall = 0;
    std::map<int, Spot> spots;  ///< of that hall, by seat
    Ref<Node> hallBehind, seatsBehind;
    Ref<Node> street, trees;  ///< beside the hall, where its copy comes to stand
};
