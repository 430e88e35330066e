#pragma once
#include "core/state/store_product_keys.h"
#include "engine/data/date_time.h"
#include "engine/data/ordered_map.h"
#include <vector>

/// Currencies and energies: their names, their stored amounts, and how they are written and pictured.
/// To pay or charge the player, with totals and events, use `Money::add`.
struct ZubKeys : StoreProductKeys {
    using Name = const std::string&;

    // Currencies and other things that a reward may hold.
    static constexpr const char *GoldKey = "Gold", *GemKey = "Gem", *PopKey = "Popularity", *BoxKey = "Box";
    static constexpr const char *RefitKey = "RefitKey", *CarKey = "Car", *CarUnlockKey = "CarUnlockKey";
    static constexpr const char *CardBrokenKey = "CardBroken", *CardRepairKey = "CardRepair";
    static constexpr const char* Card5StarCarKey = "Card5StarCar";  ///< counted per car type, which is its postfix
    static constexpr const char *RvTicketKey = "RvTicket", *GiftKey = "Gift", *RvFreeKey = "RvFree", *VipKey = "Vip";
    static constexpr const char *DialogSkinKey = "DialogSkin", *LoginPackKey_1 = "LoginPack_1";
    static constexpr const char *PowerKey = "Power", *EnergyKey = "Energy", *DriveOilKey = "DriveOil";

    // Amounts. Never below 0.
    static double GetCurrency(Name pName, Name pPostFix = "");
    static void SetCurrency(Name pName, double pAmount);
    static void SetCurrency(Name pName, Name pPostFix, double pAmount);
    static std::string GetCurrencyKey(Name pName);
    static std::string GetCurrencyKey(Name pName, int pChapter);
    /// The totals ever earned and spent are currencies themselves, of these names.
    static std::string GetAllEarnCurrencyKey(Name pCurrencyName);
    static std::string GetAllCostCurrencyKey(Name pCurrencyName);

    // Energies: units held, room for them, and when the running refill began.
    static int GetPower(Name pKey);
    static void SetPower(Name pKey, int pValue);
    static int GetPowerCurUnlock(Name pKey);
    static void SetPowerCurUnlock(Name pKey, int pValue);
    static int PowerMinUnlocked(Name pKey) { return pKey == DriveOilKey ? 10 : 4; }
    static int PowerMaxUnlocked(Name pKey) { return pKey == DriveOilKey ? 10 : 7; }
    static DateTime GetPowerDateTime(Name pKey);  ///< the first read starts the refill
    static void SetPowerDateTime(Name pKey, DateTime pTime);

    // Pictures and texts. A currency that has none gives its own name.
    static std::string GetCurrencyIcon(Name pName, Name pPostFix = "");
    static std::string GetCurrencyName(Name pType);
    static std::string GetCurrencyDes(Name pType);
    static std::string GetCurrencyUseTxt(Name pType);
    static std::string GetNotEnoughKey(Name pCurrency);
    static std::string GetCurrencyKeyByStr(Name pType);  ///< the currency that a word of the sheets means
    static std::string GetDialgTxtReplace(Name pTxt);    ///< puts the name of the open chat's car in place of its tag

    // Short numbers: 1500 is "1.50K"; in Chinese 12345678 is "1234.5万". Digits are cut, not rounded.
    static std::string GetStringStr(double pNum);
    static std::string GetStringStr(Name pNum, int pFirst);  ///< of digits with commas between their thousands
    /// `pFirst` digits make a unit; `pLast` decimals, and at most `pMax` digits in all, are kept.
    static std::string GetEnStringStr(Name pNum, int pFirst, int pLast, int pMax);
    static float GetValueFromStr(Name pTxt);
    static const std::vector<std::string>& NumUnit();
    static const std::vector<std::string> EnNumArray, CnNumArray, CHTNumArray;

    // A car's scores.
    static constexpr const char *AccScore = "AccScore", *TopSpScore = "TopSpScore", *NitroScore = "NitroScore",
                                *ControlScore = "ControlScore";
    static const std::vector<std::string> CarScoreKeys;
    static const OrderedMap<std::string, float> ScorePerDic;  ///< what fills a score's bar
    static const OrderedMap<std::string, float> ScoreFacDic;  ///< its weight in the total

    // Words of the sheets.
    static constexpr const char *RefitTabOutlook = "外观件", *RefitTabProp = "性能件";
    static constexpr const char *Cost_Cash = "钱", *Cost_Gem = "金币", *Cost_Lottery = "抽奖";
    static constexpr const char *DialogSelect_Auto = "自动跳转", *DialogSelect_Btn = "按钮跳转";
    static constexpr const char *DialogSelect_Rv = "RV跳转", *DialogSelect_Cost = "货币跳转";
    static constexpr const char *CarNameTag = "[车名替换]", *CashTag = "[Cash替换]";
    static constexpr const char *StarTag = "[星级替换]", *ExpTag = "[经验替换]";
    static constexpr const char* Role_Main = "character_main";
    static const std::vector<std::string> Role_Customer, Role_Lumbra;  ///< roles that each order casts anew

    static constexpr const char *Race_Competition = "Competition", *Race_Challenge = "Challenge";
    static constexpr const char *UiLayer_TopBar = "TopBar", *UiLayer_TopCenter = "TopCenter";
    static constexpr const char *AllCanvas = "AllCanvas", *PathStart = "PathStart";
    static constexpr const char *comBgMusic = "_Sounds/BgMusic_001", *comClickAudio = "_Sounds/click_001";
};
