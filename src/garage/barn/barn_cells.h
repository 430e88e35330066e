#pragma once
#include "car/car_cell.h"
#include "core/garage/barn.h"

/// A car in one of the barn's lists, with the keys that lead on from it.
class BarnCarCell : public CarCell {
public:
    BIND_OPTIONAL(Node, GotoShowBtn, GotoRefitBtn);

    virtual void ClickBtn(std::string pName);
    ACTIONS(ClickBtn);

protected:
    void offerShowOrRefit();
    void openPreview(const std::string& reportedName);
};

/// A guest: a car of an order or a reward, which takes no place.
class GameCarBarnListSpecialItem : public BarnCarCell {
public:
    BIND(Image, GetTypeIcon);

    void InitUI(CarPtr car);
};

/// A place of the barn: taken, free, for sale, or waiting for a higher level.
class BarnPlaceCell : public BarnCarCell {
public:
    enum State { open, forSale, needsLevel };

    BIND_LIST(Node, BarnState);  ///< by `State`
    BIND_LIST(Node, Icons);      ///< within the open one: with a car, without
    BIND(Widget, BgImage);
    BIND(Text, BarnIndexTxt, BarnLockTitleTxt, BarnLockPriceTxt);
    BIND(Image, LockIcon);
    BIND(Node, UnLockBtn, LockRedPoint);
    SETTING(std::vector<std::string>, BGSprites);  ///< looks: with a car, without
    CarBarnPort* SelfCarBarnPort = nullptr;

    void InitUI();
    void ClickBtn(std::string pName) override;
    State state() const;

protected:
    virtual std::string currency() const = 0;
    virtual void buy() = 0;  ///< the level is high enough
    void payAndOpen();

private:
    void showOffer();

    std::optional<State> stateShown;
};
