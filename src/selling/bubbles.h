#pragma once
#include "engine/engine.h"

struct CarSellPort;

std::string clockText(int64_t seconds);  ///< "02:03:04"; whole days are not shown

/// A key that stands over a spot of the yard, and shrinks as the camera draws back.
class YardBubble : public Component {
public:
    void standOver(Ref<Node> spot);
    virtual void Hide() = 0;  ///< what a tap on it does
    void tapped();
    ACTIONS(tapped);
};

/// Tells what a port is doing. A tap on it is a tap on the port.
class ComCarSellPortStateUI : public YardBubble {
public:
    BIND(Node, UIParent);
    BIND_LIST(Node, UIState);    ///< free, selling, sold
    BIND_LIST(Node, LockState);  ///< level too low, for sale
    BIND(Text, TimerTxt, SellPriceTxt, PriceTxt, ExpTxt, LockPriceTxt, LockLevelTxt);
    BIND(Image, LockPriceIcon);
    int Index = 0;
    std::optional<int> SelfState;

    static Ref<ComCarSellPortStateUI> Create(Node* tParent);
    void InitUI(int state);
    void showTimeLeft();
    void Hide() override;

private:
    const CarSellPort& port() const;
    void showLock();
};

/// Asks for a car on a free port.
class ComCarSellPortTipUI : public YardBubble {
public:
    BIND(Node, UIParent);
    int Index = 0;

    static Ref<ComCarSellPortTipUI> Create(Node* tParent);
    void Hide() override;
};

/// Shows what the showroom has earned; a tap collects it.
class ComCarRefitPortStateUI : public YardBubble {
public:
    BIND(Text, PriceTxt);

    static Ref<ComCarRefitPortStateUI> Create(Node* tParent);
    void InitUI(float value);
    void Hide() override;
};
