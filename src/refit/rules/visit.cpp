/*
 * Tracks one car through three maps of parts by group: what is previewed, what is fitted, and a
 * record that changes are measured against. The stance, which stands for the suspension, is
 * followed in the same way. begin sets SelfCar and the starting state, so it has to come before
 * the other methods. tryOn alters the previews and sometimes the fitted parts, sumUp prices the
 * difference, and checkOut buys it or puts it back. Both tryOn and checkOut end by listing the
 * changes anew, and finish judges the fitted parts.
 */
#include "refit/rules/visit.h"
#include "core/cars/car_stock.h"
#include "core/messages/messages.h"
#include "core/money.h"
#include "core/tasks/tasks.h"
#include "core/zub_keys.h"
#include "refit/rules/part_lists.h"

namespace {
PartPtr partIn(const PartMap& parts, PartType group) { return parts.valueOr(groupKey(group)); }
// Two empty groups are not the same: a null on either side gives false.
bool same(const PartPtr& one, const PartPtr& other) { return one && other && one->Id == other->Id; }
}

void RefitVisit::begin(CarPtr car) {
    SelfCar = std::move(car);
    // Previews start out equal to the fitted parts, so the bill is empty until something is tried
    // on.
    SelfCar->PreviewPartDic = SelfCar->CurPartDic;
    // Has to be set before recordStance, which takes this value when the car belongs to no running
    // order.
    stance = fittedStance();
    // A customer's car came as the factory built it. What was paid on it before the game ended is part of the job.
    bool ordered = Messages::CurMessage && Messages::CurMessage->SelfCar == SelfCar;
    RecordPartDic = ordered ? SelfCar->DefaultPartDic : SelfCar->CurPartDic;
    recordStance = ordered ? factoryStance() : stance;
    PreviewCost_Gold = PreviewCost_Gem = 0;
    listChanges();
}

// For a clean part the one to show is the factory's, which is null where the group came empty. A
// part that is already shown gives two nulls, and tryOn then leaves the previews alone.
RefitVisit::Swap RefitVisit::GetOnOffData(const PartData& pData) const {
    PartPtr shown = partIn(SelfCar->PreviewPartDic, pData.Type);
    if (pData.IsClean) return {partIn(SelfCar->DefaultPartDic, pData.Type), shown};
    if (shown && shown->Id == pData.Id) return {};
    return {std::make_shared<PartData>(pData), shown};
}

RefitVisit::Swap RefitVisit::tryOn(const PartPtr& part) {
    Swap swap = GetOnOffData(*part);
    std::string key = groupKey(part->Type);
    // A factory rim is not stored as a preview. Its group is erased instead, so an empty wheel
    // group in the previews stands for the factory's rims.
    bool factoryRim = swap.on && part->Type == PartType::WheelHub && !swap.on->isTuningPart();
    if (swap.on && !factoryRim) SelfCar->PreviewPartDic[key] = swap.on;
    else if (swap.off) SelfCar->PreviewPartDic.erase(key);
    // Clean suspension works on the three stance numbers, not on a fitted part, so it takes its
    // own path.
    if (part->IsClean && part->Type == PartType::Suspension) swapStance();
    else if (part->IsClean) fit(part->Type, swap.on);
    else if (swap.on && isSpare(*part) && !SelfCar->hasPaidPart(key)) fit(part->Type, swap.on);
    listChanges();
    return swap;
}

// Moves ids between the car and its spares. The displaced part is noted before the map changes,
// because its id is read from there. Adding comes before erasing: if a paid part is fitted over
// itself, its id is added and then removed again, and it does not end up both fitted and spare.
void RefitVisit::fit(PartType group, const PartPtr& part) {
    std::string key = groupKey(group);
    if (SelfCar->hasPaidPart(key)) SelfCar->SpareParts.push_back(SelfCar->CurPartDic.at(key)->Id);
    if (part) {
        std::erase(SelfCar->SpareParts, part->Id);
        SelfCar->CurPartDic[key] = part;
    } else {
        SelfCar->CurPartDic.erase(key);
    }
    CarStock::noteNewLook(*SelfCar);
}

RefitVisit::Stance RefitVisit::factoryStance() const {
    return {SelfCar->DefaultBodyHeight, SelfCar->DefaultWheelWide, SelfCar->DefaultWheelEulr};
}

// The size check also protects swapStance, which copies the spare numbers into the fixed array of
// three. An empty SpareStance means that there is nothing to bring back.
bool RefitVisit::canRestoreStance() const {
    return SelfCar->SpareStance.size() == stance.size() && stance == factoryStance() && !SuspensionChanged();
}

/// Back to the factory's and, with the next tap, to the one that was paid for.
void RefitVisit::swapStance() {
    if (canRestoreStance()) {
        std::ranges::copy(SelfCar->SpareStance, stance.begin());
    } else {
        // Read from the car before fitStance overwrites it. With {30, 0, 0} fitted and a factory
        // stance of {0, 0, 0}, the first tap saves the 30 and fits zeros, and the next copies the
        // 30 back. If the car already has the factory stance, an older saved one is kept.
        Stance paid = fittedStance();
        stance = factoryStance();
        if (paid != stance) SelfCar->SpareStance.assign(paid.begin(), paid.end());
    }
    fitStance();
    Messages::saveWork();
}

void RefitVisit::fitStance() {
    SelfCar->BodyHeight = stance[0];
    SelfCar->WheelWide = stance[1];
    SelfCar->WheelEulr = stance[2];
    CarStock::noteNewLook(*SelfCar);
}

// The clean cell counts as shown whenever no tuning part is previewed, so an empty group selects
// it too.
bool RefitVisit::isShown(const PartData& part) const {
    PartPtr shown = partIn(SelfCar->PreviewPartDic, part.Type);
    return part.IsClean ? !(shown && shown->isTuningPart()) : shown && shown->Id == part.Id;
}

bool RefitVisit::isSpare(const PartData& part) const { return std::ranges::count(SelfCar->SpareParts, part.Id) > 0; }

bool RefitVisit::isOfCar(const PartData& part) const {
    if (part.Type == PartType::Suspension) return false;  // always the same part, and work each time
    auto isIn = [&part](const PartMap& parts) {
        PartPtr own = partIn(parts, part.Type);
        return own && own->Id == part.Id;
    };
    return isIn(SelfCar->CurPartDic) || isIn(SelfCar->DefaultPartDic) || isSpare(part);
}

bool RefitVisit::isPaid(const PartData& part) const { return isOfCar(part) || PartLists::isOwned(part); }

std::vector<PartPtr> RefitVisit::unpaidParts() const {
    std::vector<PartPtr> parts;
    for (auto& [group, all] : GameData::PartDataGroupDic) {
        PartPtr shown = partIn(SelfCar->PreviewPartDic, PartType(group));
        PartPtr fitted = partIn(SelfCar->CurPartDic, PartType(group));
        // A part over an empty group is listed whatever its Order, but one that replaces another
        // fitted part needs an Order of at least 0. Parts that are already paid for are listed as
        // well; sumUp leaves them out of the cost.
        if (shown && (!fitted || (!same(shown, fitted) && shown->Order >= 0))) parts.push_back(shown);
    }
    if (SuspensionChanged()) parts.push_back(PartLists::suspensionWork());
    return parts;
}

void RefitVisit::sumUp() {
    PreviewCost_Gold = PreviewCost_Gem = 0;
    for (const PartPtr& part : unpaidParts()) {
        if (isPaid(*part)) continue;
        // A part with neither currency adds to neither sum.
        if (part->GetCurrencyKey() == ZubKeys::GoldKey) PreviewCost_Gold += float(part->CostValue);
        if (part->GetCurrencyKey() == ZubKeys::GemKey) PreviewCost_Gem += float(part->CostValue);
    }
}

RefitVisit::Receipt RefitVisit::checkOut(Checkout way, const Charge& charge) {
    Receipt receipt;
    std::vector<PartType> groups;
    // The groups are gathered first because settle changes both maps, which must not happen while
    // they are being walked. Both are needed: a new part may be in the previews alone, and a
    // removed one on the car alone.
    for (const PartMap* parts : {&SelfCar->PreviewPartDic, &SelfCar->CurPartDic})
        for (auto& [key, part] : *parts)
            if (part && !std::ranges::count(groups, part->Type)) groups.push_back(part->Type);
    for (PartType group : groups) settle(group, way, charge, receipt);

    // Comes after the parts, so they have first call on the money.
    if (SuspensionChanged()) {
        if (buy(*PartLists::suspensionWork(), way, charge, receipt)) {
            fitStance();
            // The new stance has been paid for, so the older one can no longer be brought back.
            SelfCar->SpareStance.clear();
        } else receipt.putBack.push_back(PartType::Suspension);
    }
    listChanges();
    Messages::saveWork();
    return receipt;
}

// Makes preview and car agree on one group. A bought preview is fitted; one that is not bought
// gives way to the fitted part, or is erased if there is none. An empty preview empties the group
// on the car, whichever way the checkout goes.
void RefitVisit::settle(PartType group, Checkout way, const Charge& charge, Receipt& receipt) {
    std::string key = groupKey(group);
    PartPtr shown = partIn(SelfCar->PreviewPartDic, group), fitted = partIn(SelfCar->CurPartDic, group);
    if (same(shown, fitted)) return;
    if (shown && way != Checkout::discard && buy(*shown, way, charge, receipt)) return fit(group, shown);
    // Factory rims are never among the previews, but they are still on the car.
    if (!shown && same(fitted, partIn(SelfCar->DefaultPartDic, group))) return;
    if (!shown) fit(group, nullptr);
    else if (fitted) SelfCar->PreviewPartDic[key] = fitted;
    else SelfCar->PreviewPartDic.erase(key);
    receipt.putBack.push_back(group);
}

// Tries the free sources first: the car's own parts, then a copy from the shelf, and only then
// money. True means that the part may be fitted. A shelf copy is used up in a lesson too.
bool RefitVisit::buy(const PartData& part, Checkout way, const Charge& charge, Receipt& receipt) {
    if (isOfCar(part)) return true;
    if (PartLists::isOwned(part)) {
        GameData::SetPartAmount(part.Id, GameData::GetPartAmount(part.Id) - 1);
        SelfCar->ShelfParts.push_back(part.Id);
        return true;
    }
    std::string currency = part.GetCurrencyKey();
    // A part without a currency can't be bought, and no currency is reported as lacking.
    if (currency.empty()) return false;
    float price = float(part.CostValue);
    if (!Money::covers(currency, price)) {
        if (!std::ranges::count(receipt.lacking, currency)) receipt.lacking.push_back(currency);
        return false;
    }
    // A lesson passes the same test of the money, but the receipt's sums stay as they were.
    if (way != Checkout::lesson) {
        charge(currency, price);
        (currency == ZubKeys::GemKey ? receipt.spentGem : receipt.spentGold) += price;
    }
    return true;
}

void RefitVisit::listChanges() {
    NewChangeTypes.clear();
    PartChangeDic.clear();
    if (fittedStance() != recordStance) NewChangeTypes.push_back(PartType::Suspension);
    for (auto& [key, part] : SelfCar->CurPartDic)
        if (part && !same(part, RecordPartDic.valueOr(key))) {
            NewChangeTypes.push_back(part->Type);
            PartChangeDic[key] = part;
        }
    // A group that has been emptied is entered as a clean part in PartChangeDic only;
    // NewChangeTypes does not name it.
    for (auto& [key, part] : RecordPartDic)
        if (part && !SelfCar->CurPartDic.has(key)) PartChangeDic[key] = PartLists::cleanPart(part->Type);
}

// Comparing the sizes catches a part in a group that the factory left empty: with four factory
// parts and five fitted, the walk over the four would miss the fifth.
bool RefitVisit::IsChange() const {
    return SelfCar->DefaultPartDic.size() == SelfCar->CurPartDic.size() &&
           std::ranges::all_of(SelfCar->DefaultPartDic, [this](auto& entry) {
               return same(entry.second, SelfCar->CurPartDic.valueOr(entry.first));
           });
}

bool RefitVisit::fulfilsOrder() const {
    // Without a particular part in the order, any listed change in the wanted group will do.
    if (Messages::RefitId.empty()) return std::ranges::count(NewChangeTypes, Messages::RefitType);
    // It may have been fitted in an earlier visit, and could then never be bought again.
    PartPtr fitted = partIn(SelfCar->CurPartDic, Messages::RefitType);
    return fitted && fitted->Id == Messages::RefitId;
}

void RefitVisit::finish() {
    bool wasRefitted = SelfCar->IsRefit;
    // A king car keeps its mark as it was, and so can't count for the daily task below.
    if (!SelfCar->isKingCar()) SelfCar->IsRefit = !IsChange();
    Messages::saveWork();
    // Counts only the step from not refitted to refitted; another visit to a refitted car adds
    // nothing.
    if (SelfCar->IsRefit && !wasRefitted) Tasks::UpdateDailyTaskAc(GameTaskType::RefitCarCount);
}
