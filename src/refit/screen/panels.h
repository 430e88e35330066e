#pragma once
#include "core/cars/car_data.h"
#include "engine/engine.h"

/// The car's three scores, and what its parts add.
class RefitScores : public Component {
public:
    void UpdateCarInfoPanel(CarData& car);

private:
    BIND_LIST(Widget, BaseBars);
    BIND_LIST(Widget, AddedBars);
    BIND_LIST(Text, BaseTexts);
    BIND_LIST(Text, AddedTexts);
    BIND(Text, TotalBaseText, TotalGainText);
};

/// What the part just chosen adds; hidden for one that adds nothing.
class RefitPartScore : public Component {
public:
    void SetSelectItemInfo(const PartData* pData);

private:
    BIND(Image, PartIcon);
    BIND(Text, ScoreTitle, ScoreGain);
};

/// What the customer of the running order has asked for.
class RefitWish : public Component {
public:
    static bool hasOne();  ///< the other refit orders take whatever they get

    void show();
    void SetMessageState(bool fulfilled);

private:
    BIND(Image, MessageAvatarImage, MessagePartTypeImage, MessageTipImage);
    BIND(Text, MessageTipText);
    BIND(Widget, MessagePartBgImage);
    BIND(Node, MessageFinishUi);
};
