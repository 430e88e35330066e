/*
 * Pays out a new popularity level, celebrates it and starts what the level opens up. ProcessStart
 * stores the reward at once; InitUI then plays badge, cells and keys in turn and lets the popup
 * close only at its end. The plain key and OnRvResult both lead to GetReward, which shows the
 * claim and ends in ClosePopup; after a video the reward is first stored a second time.
 * unshownCash holds cash that is stored but not yet told to the currency bar, and tellBar empties
 * it, in onDestroy at the latest.
 */
#include "rewards/level_up_popup.h"
#include "core/cars/car_types.h"
#include "core/cars/part_data.h"
#include "core/market/market_levels.h"
#include "core/money.h"
#include "core/popularity.h"
#include "core/rewards/rewards.h"
#include "core/scene_id.h"
#include "core/selling/sell_yard.h"
#include "core/shop/shop.h"
#include "core/tables/market_tables.h"
#include "core/tasks/tasks.h"
#include "core/zub_keys.h"
#include "engine/ui/key_parts.h"
#include "framework/currency/payment.h"
#include "framework/game/game_manager.h"
#include "framework/sound/sound_manager.h"
#include "rewards/celebration.h"
#include "rewards/reward_look.h"

COMPONENT(GameCurLevelUpgradeItem);
COMPONENT(GameCurLevelUpgradePopup);

namespace {
constexpr size_t cellsInFirstRow = 4;
constexpr float step = 0.3f, cellStep = 0.16f;  // seconds
constexpr int levelOfGoals = 2, levelOfKingCars = 3, levelOfRefitRace = 4;
constexpr int lockedPort = -1;
constexpr const char* forSale = "ui_level_for_sale";

/// Make and model. Chinese would otherwise break in the middle of a name.
std::string onTwoLines(std::string name) {
    // Only the first space becomes a break: "Make Model X" turns into "Make" over "Model X". A
    // name with no space stays as it is.
    if (size_t gap = name.find(' '); gap != std::string::npos) name[gap] = '\n';
    return name;
}

std::string counted(const char* key, int count) {
    return RewardLook::counted(texts::of(key), "x", std::to_string(count));
}
}

Ref<GameCurLevelUpgradeItem> GameCurLevelUpgradeItem::Create(Node* parent) {
    return create<GameCurLevelUpgradeItem>("_Popup/GameCurLevelUpgradeItem", parent);
}

void GameCurLevelUpgradePopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    // The player may have risen further while this one waited in the queue.
    std::optional<int> queued = PopQue ? parseInt(PopQue->Info) : std::nullopt;
    // With no PopQue, or an Info that gives no number, the current level is used.
    SelfLevelGLD = &GameData::AllPopularityLvDic.at(queued.value_or(Popularity::CarPopularityLevel()));
    RewardCoin = SelfLevelGLD->RewardCoin;
    SellYard::noteLevelPaid(SelfLevelGLD->Level);
    // Stored before the first animation, so closing or destroying the popup early does not cost
    // the player the reward.
    GetReallyReWard();
    BtnRv->setPlacement("Level_upgrade", "内容_升级奖励RV双倍");
    BtnRv->OnRewardAc.add(this, &GameCurLevelUpgradePopup::OnRvResult);
    InitUI();
}

void GameCurLevelUpgradePopup::ProcessShowFinished() {
    ZubPopupBase::ProcessShowFinished();
    handleBackEvent = false;  // until its keys are there: else the back key would take the doubling away unseen
    playSound("_Sounds/LevleUp_01");
}

// Runs once at opening and once more after a video. With a RewardCoin of 500, the second run
// brings the stored total to 1000, and unshownCash too if the bar has not been told yet.
void GameCurLevelUpgradePopup::GetReallyReWard() {
    Money::addUnbooked(ZubKeys::GetAllEarnCurrencyKey(ZubKeys::GoldKey), RewardCoin);
    Money::addUnbooked(ZubKeys::GoldKey, RewardCoin);
    unshownCash += RewardCoin;
    // A RefitType with no entry in the part table grants nothing; buildCells makes the same lookup
    // and then shows no part cell.
    if (const std::string& part = SelfLevelGLD->RefitType; GameData::PartDataAllDic.find(part))
        Rewards::grant({.AssetType = ZubKeys::RefitKey, .AssetId = part, .AssetAmount = 1});
    Money::report(ZubKeys::GoldKey, RewardCoin, "等级奖励");
}

Routine GameCurLevelUpgradePopup::InitUI() {
    // Both are scaled to nothing before the first wait, so they stay unseen until their turn
    // below.
    Bg->scale = BtnBg->scale = vec3(0);
    co_await raiseBadge();
    // Not awaited: the badge moves up while Bg grows, both within one step.
    moveYTo(&IconAlpha->node(), BadgeHeight, step, Ease::quadOut);
    buildCells();
    co_await scaleTo(Bg, 1, step, Ease::quadOut);
    co_await popCells();
    co_await seconds(step);
    co_await scaleTo(BtnBg, 1, step, Ease::backOut);
    // Ends the block set in ProcessShowFinished. Until then ClosePopup returns without doing
    // anything.
    handleBackEvent = true;
    scaleTo(LevelAnim, 1.15f, 0.9f, Ease::sineInOut).repeat(true);
    // A tap may have come while the keys were still growing; IsClick then keeps the mask up.
    BtnMask->show(IsClick);
}

// Takes about 1.9 seconds: 0.5 to fall and 0.4 to crouch, while LevelAnim grows over the same 0.9,
// then a wait of 1 second in which the 0.45 second leap runs out.
Routine GameCurLevelUpgradePopup::raiseBadge() {
    constexpr float fallTime = 0.5f, crouchTime = 0.4f, leapTime = 0.45f, fallsFrom = 400, restsAt = 44;
    // Starts with the level before, so for level 5 the badge reads 4 until the leap.
    LevelTxt->text = std::to_string(SelfLevelGLD->Level - 1);
    IconAlpha->alpha = 0;
    fadeTo(IconAlpha, 1, 0.15f);
    LevelAnim->scale = vec3(0.7f);
    scaleTo(LevelAnim, 1.1f, fallTime + crouchTime, Ease::quadIn);
    for (auto& part : {LevelAnim, LevelBg}) {
        part->position.y = fallsFrom;
        moveYTo(part, restsAt, fallTime, Ease::backOut);
    }
    co_await seconds(fallTime);
    co_await scaleTo(LevelBg, 0.84f, crouchTime, Ease::quadInOut);

    LevelTxt->text = std::to_string(SelfLevelGLD->Level);
    LevelBg->scale = vec3(1.5f);
    scaleTo(LevelBg, 1, leapTime, Ease::backOut);
    LevelAnim->scale = vec3(1.6f);
    scaleTo(LevelAnim, 1, leapTime, Ease::quadOut);
    Partic->find<Celebration>()->play();
    playSound("_Sounds/levelupg");
    co_await seconds(1);
}

void GameCurLevelUpgradePopup::buildCells() {
    const CarPopularityLevelGLD& level = *SelfLevelGLD;
    // Cash has to be the first cell, as GetReward rewrites the text of RewardItemList[0] and lets
    // the flight start there.
    addCell("Icons/icon_dollar_XL", ZubKeys::GetStringStr(float(RewardCoin)));
    if (auto markets = GameData::AllCurGLDDic.find(level.Level))
        for (const CurGLD& market : *markets)
            if (market.CurID > 0) addCar(market);
    const std::tuple<const char*, const char*, int> places[] = {
        {"Icons/ico_stall_reward", "popup_lvup_car_port", level.BarnPort},
        {"Icons/ico_stall_sale", "popup_lvup_car_port_sell", level.SellPort},
        {"_Hud/key_showroom", "popup_lvup_car_port_show", level.RefitPort}};
    for (auto [icon, name, count] : places)
        if (count > 0) addCell(icon, counted(name, count), forSale);
    PartPtr part = GameData::PartDataAllDic.valueOr(level.RefitType);
    RefitIconMini->node().parent()->show(part != nullptr);
    if (!part) return;
    RefitIconMini->sprite = part->GetIcon();
    RefitIconMini->node().parent()->findOrAdd<PartOfKey>()->key = &BtnRv->node();
    addCell(part->GetIcon(), counted("txt_com_refit", 1));
}

void GameCurLevelUpgradePopup::addCar(const CurGLD& market) {
    bool king = isKingOnly(market.CarTypeID);
    // The first match gives the tag: a car for kings only is marked as such even if its market is
    // open, and the race prize tag is reached only by a market that is not open.
    addCell("cars/ico_" + market.CarTypeID, onTwoLines(RewardLook::modelName(market.CarTypeID)),
            king                                     ? "ui_tag_king"
            : MarketLevels::isOpen(market)           ? forSale
            : market.LockType == CurGLD::ByChallenge ? "ui_level_race_prize"
                                                     : "ui_level_to_unlock");
    // Relies on addCell having just put this car's cell at the end of the list.
    if (king) RewardItemList.back()->NoGiftTag->look = "tag.yellow";
}

void GameCurLevelUpgradePopup::addCell(const std::string& icon, const std::string& text, const char* tag) {
    // Counts the cells made so far: the fourth sees 3 and goes to the first row, the fifth sees 4
    // and goes to the second.
    Ref<Node> row = RewardItemList.size() < cellsInFirstRow ? RewardRoot1 : RewardRoot2;
    row->show();
    auto cell = GameCurLevelUpgradeItem::Create(row);
    cell->m_Icon->sprite = icon;
    cell->PirceTxt->text = text;
    cell->NoGiftTag->node().show(tag);
    if (tag) cell->TagText->text = tag;
    // Stays at nothing until popCells reaches it.
    cell->node().scale = vec3(0);
    RewardItemList.push_back(cell);
}

// One cell after another, each 0.16 seconds up and 0.16 back, so six cells take 1.92 seconds and
// the keys wait for them.
Routine GameCurLevelUpgradePopup::popCells() {
    for (auto cell : RewardItemList) {
        playSound("_Sounds/effect_pop");
        co_await scaleTo(&cell->node(), 1.5f, cellStep);
        co_await scaleTo(&cell->node(), 1, cellStep);
    }
}

void GameCurLevelUpgradePopup::ClickChildBtn(std::string pName) {
    if (pName == "GetBtn") GetReward(1);
}

void GameCurLevelUpgradePopup::OnRvResult(bool success) {
    // A failed video leaves doubled unset, so a later one can still pay; after a success, further
    // calls stop here.
    if (!success || std::exchange(doubled, true)) return;
    // Comes before GetReward, whose tellBar then takes both payments together. If a plain claim
    // was already made, GetReward returns at once and the added cash is told when the popup
    // closes.
    GetReallyReWard();
    GetReward(2);
}

// Pays nothing: rote only multiplies the amount in the cash cell, so 2 with a RewardCoin of 500
// reads as 1000, which matches the two payments.
void GameCurLevelUpgradePopup::GetReward(int rote) {
    if (std::exchange(IsClick, true)) return;
    BtnMask->show();
    BtnBg->hide();
    IconAlpha->alpha = 0;
    Partic->hide();
    bgCanvas->alpha = 0.4f;  // the bar is to be seen
    if (auto cash = RewardItemList[0]) {
        cash->PirceTxt->text = ZubKeys::GetStringStr(float(rote) * float(RewardCoin));
        flyToBar(ZubKeys::GoldKey, ui::placeOf(&cash->node()));
    }
    tellBar(GameData::ComFlyTime);
    scaleTo(RewardRootParent, 1.2f, step, Ease::backOut);
    // Delayed by one step so that it starts as the growth above ends; the popup closes 0.6 seconds
    // after the claim.
    scaleTo(RewardRootParent, 0, step).delay(step).then([this] { ClosePopup(); });
    fadeTo(Bg->find<Widget>(), 0, step / 2);
}

void GameCurLevelUpgradePopup::tellBar(float delay) {
    // The exchange sets the amount to 0, so the calls from GetReward, ClosePopup and onDestroy
    // tell the bar about the same cash only once.
    if (unshownCash > 0) ZubCurrencyBarControl::showStoredGain(ZubKeys::GoldKey, std::exchange(unshownCash, 0), delay);
}

void GameCurLevelUpgradePopup::ClosePopup() {
    if (!handleBackEvent) return;
    ZubPopupBase::ClosePopup();
    tellBar(0);
    runFollowUps();
}

void GameCurLevelUpgradePopup::onDestroy() {
    // Matters when the popup is destroyed without a ClosePopup that got through; otherwise nothing
    // is left to tell.
    tellBar(0);
    ZubPopupBase::onDestroy();
}

void GameCurLevelUpgradePopup::runFollowUps() {
    // The level is the player's current one, which can be above SelfLevelGLD when this popup
    // waited in the queue.
    int level = Popularity::CarPopularityLevel();
    bool inYard = GameManager::sceneStands(SceneId::CarsSell);
    auto& ports = SellYard::AllCarSellPortDic();
    // inYard is part of the condition, so outside the CarsSell scene no port is updated.
    for (int port = 0; inYard && port < int(ports.size()); ++port)
        if (ports[port].State == lockedPort) SellYard::UpdateSellCarPortAc(port);
    MarketLevels::RedPointAc();
    Rewards::askForRating(level);
    if (level == levelOfGoals) SellYard::CheckMixRewardPop();
    if (inYard && level == levelOfRefitRace) GameManager::CheckRaceEnable();
    if (inYard && level == levelOfKingCars) Tasks::UpdateCarKingBtn();
    if (inYard && level > levelOfKingCars) SellYard::CheckCarKingFtue();
    Shop::CheckGuideGiftPopup(level);
    GameManager::CheckUiState();
    // Starts with level 3: at level 2 the goals are brought up and no page ad is asked for.
    if (level > levelOfGoals) GameManager::TryShowPageAds(2, "升级弹窗关闭");
    if (level == levelOfGoals) Tasks::UpdateCoinCarTaskBtn();
    Shop::CheckNoAdBtnState();
}
