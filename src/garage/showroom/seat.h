#pragma once
#include "core/records.h"
#include "engine/engine.h"

/// A stand in the strip at the foot of the showroom.
class RefitPortSeatItem : public Component {
public:
    BIND(Text, CarIndex);
    BIND(Image, CarIcon);
    BIND(Node, NoneCar, LockSpace, SelectTip);
    BIND(Widget, SpaceBg);
    SETTING(std::vector<std::string>, BgSprite);  ///< looks: without a car, with one

    static Ref<RefitPortSeatItem> Create(int Index, Node* pParent);
    void InitUI(int Index);
    void SelectState();
    void SelectSeat();
    ACTIONS(SelectSeat);

private:
    int SelfIndex = 0;
    CarPtr carShown;
};
