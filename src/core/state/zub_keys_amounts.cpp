/*
 * Builds the saved keys of currencies and energies and keeps their values in range. Getters clamp
 * as well as setters, so a stored number that is out of range does not reach a caller through
 * them. An energy's amount is limited by its current capacity, and that capacity by
 * PowerMinUnlocked and PowerMaxUnlocked.
 */
#include "core/game_data.h"
#include "core/zub_keys.h"
#include "engine/data/text.h"
#include <algorithm>
#include <cfloat>

namespace {
/// Money and popularity are the same in every chapter.
std::string withChapter(const char* prefix, const std::string& name, int chapter) {
    bool isShared = name == ZubKeys::PopKey || name == ZubKeys::GoldKey || name == ZubKeys::GemKey;
    // In chapter 3 the key of GoldKey still ends in "_1", while that of an unshared currency ends
    // in "_3".
    return formatText("{0}_{1}_{2}", prefix, name, isShared ? 1 : chapter);
}

Saved<double> amount(const std::string& name, const std::string& postfix) {
    // The postfix joins the name before the chapter is added, so it is the joined name that is
    // compared with the shared ones.
    return Saved<double>(ZubKeys::GetCurrencyKey(postfix.empty() ? name : name + "_" + postfix));
}

Saved<int> held(const std::string& energy) {
    return Saved<int>("ComPowerNumKey_" + energy, ZubKeys::PowerMinUnlocked(energy));
}
Saved<int> capacity(const std::string& energy) {
    return Saved<int>("ComPowerUnlockKey_" + energy, ZubKeys::PowerMinUnlocked(energy));
}
Saved<DateTime> refillStart(const std::string& energy) {
    return Saved<DateTime>("ComPowerDateKey_" + energy, GameData::NowTime);
}
}

std::string ZubKeys::GetCurrencyKey(Name pName) { return GetCurrencyKey(pName, GameData::CurLevel); }
std::string ZubKeys::GetCurrencyKey(Name pName, int pChapter) { return withChapter("ComCurrencyAm", pName, pChapter); }
std::string ZubKeys::GetAllEarnCurrencyKey(Name pCurrencyName) {
    return withChapter("AllEarn", pCurrencyName, GameData::CurLevel);
}
std::string ZubKeys::GetAllCostCurrencyKey(Name pCurrencyName) {
    return withChapter("AllCost", pCurrencyName, GameData::CurLevel);
}

// A foreign save may hold a debt, for which there is no level and no price.
double ZubKeys::GetCurrency(Name pName, Name pPostFix) {
    return std::clamp<double>(amount(pName, pPostFix), 0, FLT_MAX);
}

void ZubKeys::SetCurrency(Name pName, double pAmount) { SetCurrency(pName, "", pAmount); }
void ZubKeys::SetCurrency(Name pName, Name pPostFix, double pAmount) {
    // A NaN fails the comparison and is stored as 0, like a negative amount.
    amount(pName, pPostFix) = pAmount > 0 ? std::min<double>(pAmount, FLT_MAX) : 0;
}

int ZubKeys::GetPower(Name pKey) { return std::clamp<int>(held(pKey), 0, GetPowerCurUnlock(pKey)); }
// Raise the capacity before filling it: setting 8 while the capacity is 5 stores 5.
void ZubKeys::SetPower(Name pKey, int pValue) { held(pKey) = std::max(0, std::min(pValue, GetPowerCurUnlock(pKey))); }

int ZubKeys::GetPowerCurUnlock(Name pKey) {
    return std::clamp<int>(capacity(pKey), PowerMinUnlocked(pKey), PowerMaxUnlocked(pKey));
}
// Lowering the capacity leaves the stored amount alone; GetPower cuts it down when it is read.
void ZubKeys::SetPowerCurUnlock(Name pKey, int pValue) {
    capacity(pKey) = std::clamp(pValue, PowerMinUnlocked(pKey), PowerMaxUnlocked(pKey));
}

DateTime ZubKeys::GetPowerDateTime(Name pKey) { return refillStart(pKey); }
void ZubKeys::SetPowerDateTime(Name pKey, DateTime pTime) { refillStart(pKey) = pTime; }
