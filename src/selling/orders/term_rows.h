#pragma once
#include "core/selling/buyer_orders.h"
#include "engine/engine.h"

/// One group of terms: what a buyer asks for, or what a car has and whether that will do.
class CarParameterItem : public Component {
public:
    BIND(Icon, m_TypeIcon);
    BIND(Widget, m_TypeIconBG, Swatch);
    BIND(Text, m_DesType);
    BIND(Icon, Verdict);
    SETTING(std::vector<std::string>, IconSprites);  ///< by group
    SETTING(std::vector<std::string>, BGColors);     ///< looks: neutral, met, not met
    SETTING(std::vector<std::string>, IconColors);   ///< the same
    int SelfType = 0;

    static Ref<CarParameterItem> Create(Node* tParent, int pairs);
    /// Fills the parent with one neutral row for each group.
    static RefList<CarParameterItem> createAll(Node* parent);
    static int groupOf(CarTERMSTyp kind);

    void InitIndex(int Index);
    void InitUI(const OrderTerm& pairs);
    void SetState(bool state, const std::string& value);
    void showSwatch(const std::string& hex);

private:
    void colourBy(int state);
};

/// One thing that an order pays beside its price.
class OrderRewardItem : public Component {
public:
    BIND(Text, m_Des);
    BIND(Image, m_Icon);
    SETTING(std::vector<std::string>, Iconsprites);  ///< by `CarOrderRewardType`

    static void Create(Node* tParent, CarOrderRewardType kind, int amount);
};

std::string filledText(const std::string& key, const std::string& value);  ///< translated, with its {0}
