/*
 * Builds the blocks of level numbers, one block for a chapter, and keeps their colours in step
 * with the choice. On creation each block and number adds itself to ChangeIndexUIStateAc, and
 * nothing is coloured until that event fires. The look then follows from lastSelectLevel and the
 * player's popularity. A tap writes lastSelectLevel and fires SelectIndexViewAc; it does not
 * recolour anything itself.
 */
#include "market/levels/level_index.h"
#include "core/game_data.h"
#include "core/popularity.h"
#include "core/zub_keys.h"
#include "framework/widgets/tip_message.h"
#include "market/levels/level_cards.h"
#include <algorithm>

COMPONENT(GameCurIndexItem);
COMPONENT(GameCurIndexParentItem);

namespace {
// The values serve as indices into the look and colour lists, so their order must match those: a
// block needs three entries, a number a fourth for chosen.
enum Shade { plain, inChosenChapter, outOfReach, chosen };

Shade shadeOfChapter(int chapter) {
    if (Popularity::CarPopularityLevel() < chapter) return outOfReach;
    // lastSelectLevel counts from 0 and the table from 1: a stored 4 looks up level 5. If that is
    // not found, no chapter counts as chosen.
    const CurGLD* level = GameData::AllCurGLDOder.find(MarketLevels::lastSelectLevel + 1);
    return level && level->CurGroupID == chapter ? inChosenChapter : plain;
}

bool isChosen(const CurGLD& level) { return level.index == MarketLevels::lastSelectLevel + 1; }
}

Ref<GameCurIndexItem> GameCurIndexItem::Create(Node* tParent, const CurGLD& curGLD) {
    auto item = create<GameCurIndexItem>("_Popup/GameCurIndexItem", tParent);
    item->SelfCur = curGLD;
    item->IndexID->text = std::to_string(curGLD.index);
    GameCurViewPopup::ChangeIndexUIStateAc.add(item.get(), &GameCurIndexItem::ChangeColor);
    return item;
}

void GameCurIndexItem::ChangeColor() {
    Shade shade = shadeOfChapter(SelfCur.CurGroupID);
    SelectBg->node().show(isChosen(SelfCur));
    SelectBg->grey = shade == outOfReach;
    IndexID->colour = TextColors.at(isChosen(SelfCur) ? chosen : shade);
}

void GameCurIndexItem::SelectCurItem() {
    if (shadeOfChapter(SelfCur.CurGroupID) == outOfReach)
        return ZubTipMessage::Show("txt_tip_notenough_popularity", ZubKeys::PopKey);
    if (isChosen(SelfCur)) return;
    MarketLevels::lastSelectLevel = SelfCur.index - 1;
    GameCurViewPopup::SelectIndexViewAc();
}

Ref<GameCurIndexParentItem> GameCurIndexParentItem::Create(Node* tParent, std::vector<CurGLD> curGLDs) {
    auto block = create<GameCurIndexParentItem>("_Popup/GameCurIndexParentItem", tParent);
    // An empty list throws here, so a chapter needs at least one row.
    block->number = curGLDs.at(0).CurGroupID;
    block->CurTitleTxt->with = block->LockLevelTxt->with = std::to_string(block->number);
    std::ranges::sort(curGLDs, {}, &CurGLD::index);
    for (const CurGLD& level : curGLDs)
        if (level.CurID > 0) GameCurIndexItem::Create(&block->ItemParent->node(), level);
    GameCurViewPopup::ChangeIndexUIStateAc.add(block.get(), &GameCurIndexParentItem::ChangeUIState);
    return block;
}

void GameCurIndexParentItem::ChangeUIState() {
    Shade shade = shadeOfChapter(number);
    LockState->show(shade == outOfReach);
    ItemParent->look = BgLooks.at(shade);
    CurTitleTxt->colour = TextColors.at(shade);
}
