/*
 * Sends comments from right to left across the yard and reuses their items. A comment takes a row
 * in turn, then an idle item, or a new one if none is idle, and the item returns to the idle list
 * when it has crossed. Leaving the yard stops whatever still flies; comments queued meanwhile
 * start together on the next entry.
 */
#include "events/trophy/bullet_screen.h"
#include "core/scene_id.h"
#include "framework/game/game_manager.h"

COMPONENT(BulletScreenItem);
COMPONENT(BulletScreenControl);

void BulletScreenItem::ShowBulletScreen(const BulletScreenInfo& info) {
    constexpr float runOut = 500;  // beyond the left edge
    size_t pair = size_t(world().random.whole(0, int(BgColors.size())));
    BulletScreenBg->look = BgColors[pair];
    BulletScreenText->colour = TextColors.at(pair);
    BulletScreenText->text = info.Content;

    // Its left end starts outside the screen, however long the words are.
    float width = BulletScreenText->contentWidth(), edge = ui::screen().size.x / 2;
    // With a half screen of 500, a text 200 wide and a padding of 40 it starts at 640 and ends at
    // -1200. The time is fixed by Speed, so longer texts fly faster.
    ScaleRoot->position = {edge + width / 2 + BulletScreenBg->pad.both().x, info.PosY, 0};
    Show(false);
    MoveTween = moveXTo(ScaleRoot, -(width + edge + runOut), info.Speed).then([this] {
        Hide(false);
        ShowFinishAc(this);
    });
}

void BulletScreenItem::CloseAnim() {
    MoveTween.cancel();
    Hide(false);
}

void BulletScreenItem::scaleRootTo(float scale, bool animated) {
    if (animated) scaleTo(ScaleRoot, scale, 0.2f);
    else ScaleRoot->scale = vec3(scale);
}

void BulletScreenControl::onFirstFrame() {
    // The scene may already be loaded by now, so the present one is applied by hand before
    // listening for later ones.
    SwitchBulletScreen(SceneId(*GameManager::CurSceneIndex));
    ZubEvents::SceneLoadAc.add(this, &BulletScreenControl::SwitchBulletScreen);
}

void BulletScreenControl::SwitchBulletScreen(SceneId pId) {
    OpenBulletScreen = pId == SceneId::CarsSell;
    if (OpenBulletScreen) {
        // Works only after OpenBulletScreen is set above, since ShowBulletScreen drops everything
        // while it is false.
        for (const BulletScreenInfo& info : std::exchange(BulletScreenPop, {})) ShowBulletScreen(info);
        return;
    }
    for (auto& item : std::exchange(UseBulletScreenItems, {})) {
        item->CloseAnim();
        IdleBulletScreenItems.push_back(item);
    }
}

BulletScreenInfo BulletScreenControl::onNextRow(const std::string& content, float speed) {
    int row = BulletScreenHeights.at(HeightIndex);
    // Rows go round: with three heights the index runs 0, 1, 2, 0. Queued comments take their row
    // when they are added, not when they fly.
    HeightIndex = (HeightIndex + 1) % BulletScreenHeights.size();
    return {content, speed, row};
}

void BulletScreenControl::ShowBulletScreen(const BulletScreenInfo& pBulletScreenInfo) {
    if (!OpenBulletScreen) return;
    if (IdleBulletScreenItems.empty()) {
        IdleBulletScreenItems.push_back(create<BulletScreenItem>("_Popup/BulletScreenItem", BulletScreenRoot));
        // Subscribed once, at creation; a reused item keeps this listener, and a second one would
        // put it into the idle list twice.
        IdleBulletScreenItems.back()->ShowFinishAc.add(this, &BulletScreenControl::ShowFinish);
    }
    Ref<BulletScreenItem> item = IdleBulletScreenItems.front();
    IdleBulletScreenItems.erase(IdleBulletScreenItems.begin());
    UseBulletScreenItems.push_back(item);
    item->ShowBulletScreen(pBulletScreenInfo);
}

void BulletScreenControl::ShowFinish(BulletScreenItem* item) {
    std::erase_if(UseBulletScreenItems, [item](auto& flying) { return flying.get() == item; });
    IdleBulletScreenItems.push_back(item);
}
