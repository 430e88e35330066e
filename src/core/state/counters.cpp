/*
 * Keeps the saved counts and states that exist once per car type, part or dialog skin. Each helper
 * builds a Saved value from a fixed prefix and the id, and the GameData methods read or write
 * through it, so a changed prefix would lose the players' stored numbers.
 */
#include "core/game_data.h"
#include <algorithm>

namespace {
Saved<int> repaired(const std::string& type) { return Saved<int>("RepairedCarAmount_" + type); }
Saved<int> sold(const std::string& type) { return Saved<int>("SellCarAmount_" + type); }
Saved<int> soldForGoals(const std::string& type) { return Saved<int>("version_80_sellcar_" + type); }
Saved<int> partsOwned(const std::string& id) { return Saved<int>("CarPartAmount_" + id); }
Saved<int> skinState(int index) { return Saved<int>("ComDialogSkinLock_" + std::to_string(index)); }
Saved<int> skinPieces(int index) { return Saved<int>("DialogSkinPieceNum_" + std::to_string(index)); }
}

int GameData::GetRepairCarNum(const std::string& pType) { return repaired(pType); }
void GameData::AddRepairCarNume(const std::string& pType) { repaired(pType) += 1; }

int GameData::GetSellCarNum(const std::string& pType) { return sold(pType); }
void GameData::AddSellCarNum(const std::string& pType) {
    // One sale moves the count for this type, the count of all cars and, through AddMixCarSellNum,
    // the separate counts for the goals.
    sold(pType) += 1;
    CarSellCount += 1;
    AddMixCarSellNum(pType, 1);
}

int GameData::GetMixCarSellNum(const std::string& pCarType) { return soldForGoals(pCarType); }
void GameData::AddMixCarSellNum(const std::string& pCarType, int pAddNum) {
    // The sum is made in double because two large ints could overflow. A negative pAddNum cannot
    // take the count below zero: 3 and -5 give 0.
    soldForGoals(pCarType) = std::max(0, truncateToInt(double(soldForGoals(pCarType)) + pAddNum));
    GetMixCarTotalSellNum += 1;
}

int GameData::GetPartAmount(const std::string& pId) { return partsOwned(pId); }
void GameData::SetPartAmount(const std::string& pId, int pValue) { partsOwned(pId) = std::max(0, pValue); }

// Only state 1 means unlocked; any other stored number reads as locked.
bool GameData::GetDialogSkinUnlockState(int pIndex) { return skinState(pIndex) == 1; }
void GameData::SetDialogSkinUnlockState(int pIndex, int pState) { skinState(pIndex) = pState; }
int GameData::GetDialogSkinPieceNum(int pIndex) { return skinPieces(pIndex); }
void GameData::SetDialogSkinPieceNum(int pIndex, int pNum) { skinPieces(pIndex) = pNum; }
