/*
 * Both components act once at the start: one puts a localized string on a label or image, the
 * other sets its object's visibility by language.
 */
#include "framework/widgets/localized.h"
#include <algorithm>

COMPONENT(GameUILocalizeView);
COMPONENT(GameActiveByLocalization);

void GameUILocalizeView::OnLocalize() {
    if (!PosStrs.empty()) key += PosStrs[world().random.whole(0, int(PosStrs.size()))];
    if (auto label = node().find<Text>(); label && key.empty()) key = label->text;
    if (!key.empty()) show(GameLocalization::Get(key));
}

void GameUILocalizeView::show(const std::string& value) {
    if (value.empty()) return;
    if (auto label = node().find<Text>()) label->text = value;
    if (auto image = node().find<Image>()) {
        image->sprite = value;
        image->setNativeSize();
    }
}

void GameActiveByLocalization::onFirstFrame() {
    bool listed = std::ranges::count(LangList, GameLocalization::gameLanguage) > 0;
    // Shown when both sides agree, so an empty list with `ActiveByList` false shows the object
    // everywhere.
    node().show(listed == ActiveByList);
}
