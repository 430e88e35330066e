#pragma once
#include "engine/engine.h"
#include <map>

/// Shows one currency and counts up or down to each new amount. Bars are known by name, so that any room can change a
/// currency in sight of the player.
class ZubCurrencyBarControl : public Component {
public:
    SETTING(std::string, SelfName);  ///< mostly the currency's; a second bar of a currency needs another
    SETTING(std::string, CurrencyName);
    SETTING(bool, UseTextKMStyle, true);  ///< "12.34K" for 12345
    BIND(Node, IconTrans);                ///< where icons fly
    BIND_OPTIONAL(Text, ValueText);

    static Ref<ZubCurrencyBarControl> GetCurrencyBar(const std::string& pName);
    /// Costs are negative. Without a bar of that name only the stored amount changes, and the result is false.
    static bool AddCurrency(const std::string& pName, double pValue, bool pSave = true, float pEffectDelay = 0);
    /// The amount is stored at once, unless `pSave` is false; the count starts after `pEffectDelay` seconds.
    void AddValue(double pValue, bool pSave = true, float pEffectDelay = 0);
    /// For a gain that was stored behind the bar's back: counts up by it, but never beyond the stored amount.
    static void showStoredGain(const std::string& name, double gain, float delay = 0);
    void Init();  ///< shows the stored amount at once
    void UpdateText(double pValue);
    void ShowAtTopLayer(int pLayer);
    void HideAtLowLayer();

    void onCreate() override;
    void onFirstFrame() override;
    void onFrame() override;

private:
    static inline ClassWide<std::map<std::string, Ref<ZubCurrencyBarControl>>> ExistCurrencyBar;
    double m_CurValue = 0, m_ToValue = 0;
    double m_AddSpeed = 200;  ///< units a second
    double m_TimeCount = 0;   ///< the count rests until this game time
};

/// A label that follows a currency, such as "x3", and vanishes below 1.
class ComCurrencyChangeHandler : public Component {
public:
    SETTING(std::string, CurrencyKey);
    SETTING(std::string, PreFix, "x");
    SETTING(bool, KeepFloat);
    BIND(Text, NumText);

    void UpdateText(const std::string& pCurrency);
    void onFirstFrame() override;
};

/// The label of the video tickets. They never run out, so it shows the sign for that in place of a number.
class RvTicketChangeHandler : public Component {
public:
    SETTING(std::string, CurrencyKey, "RvTicket");
    BIND(Text, NumText);
    BIND(Node, InfinityGo);

    void UpdateText(const std::string& pCurrency);
    void onFirstFrame() override;
};
