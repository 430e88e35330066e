// The refit screen opens and closes; its strip of categories and its list of parts.
#include "refit/screen/refit_screen.h"
#include "core/analytics.h"
#include "core/messages/messages.h"
#include "framework/popups/dialog_manager.h"
#include "framework/sound/sound_manager.h"
#include "refit/rules/part_lists.h"

COMPONENT(GameRefitUiControl);

namespace {
constexpr float panelHiddenY = -400;
}

// Everything starts hidden: onFirstFrame fades the canvas in, and ShowRefitUis later brings the
// panel and the back key.
void GameRefitUiControl::onCreate() {
    Instance = this;
    RootCanvas->alpha = 0;
    BtnBack->hide();
    BtnOkUi->hide();
}

void GameRefitUiControl::onFirstFrame() {
    CamPosRoot = create<RefitCamera>("_Car/CamPosList");
    CamPosRoot->SetCamDragEnable(true);
    fadeTo(RootCanvas, 1, slideTime);
    ScrollRectRoot->position.y = panelHiddenY;
    // The listeners must be in place before ChangeTab below, which sends the category event that
    // fills the list of parts.
    ZubEvents::RefitSelectCateAc.add(this, &GameRefitUiControl::InitItems);
    ZubEvents::RefitSelectItemAc.add(this, &GameRefitUiControl::OnSelectItemEvent);
    ZubEvents::RefitRefreshItemAc.add(this, &GameRefitUiControl::InitReviewList);
    connectSliders();
    // The visit has to begin before the wish, the OK key and the strips are set, because they are
    // drawn from its state.
    Init(GameData::CurCar);
    ScoreRoot->node().show(!RefitWish::hasOne());
    if (RefitWish::hasOne()) MessageTipRoot->show();
    showWish();
    // A wish decides by whether it is fulfilled; without one, the key appears if the visit already
    // holds changes.
    BtnOkUi->show(RefitWish::hasOne() ? fulfilsOrder() : !NewChangeTypes.empty());
    // CurTab starts as noTab, so this counts as a change and builds the strip for the first time.
    ChangeTab(looksTab);
}

void GameRefitUiControl::Init(CarPtr pCar) {
    CurCarHandler = GameCarHandler::CurCarHandler;
    begin(std::move(pCar));
    for (size_t slider = 0; slider < stance.size(); ++slider) Sliders[slider]->value = float(stance[slider]);
}

void GameRefitUiControl::showWish() {
    if (RefitWish::hasOne()) MessageTipRoot->SetMessageState(fulfilsOrder());
}

void GameRefitUiControl::ChangeTab(int pIndex) {
    // Tapping the tab that is already open does nothing, which keeps the chosen category.
    if (std::exchange(CurTab, pIndex) != pIndex) InitCategory();
}

// Rebuilds the strip and then selects a category by event, so that InitItems does the same work as
// after a tap.
void GameRefitUiControl::InitCategory() {
    CategoryParent->node().destroyChildren();
    AllCateUis.clear();
    bool ordered = Messages::CurMessage && Messages::CurMessage->Type == PhoneMessageType::Refit;
    for (PartType group : PartLists::categoriesOf(*SelfCar, bool(CurCarHandler->ModHood))) {
        // The size before the new cell is added is that cell's index: with two cells made, the
        // ordered group gets 2. Without an order the index stays 0.
        if (ordered && group == Messages::RefitType) StartIndex = int(AllCateUis.size());
        AllCateUis.push_back(GameRefitUiCategory::Create(int(group), &CategoryParent->node()));
    }
    if (!AllCateUis.empty()) ZubEvents::RefitSelectCateAc(AllCateUis[size_t(StartIndex)]->SelfGroup);
    InitReviewList();
}

// Shows one category: hood, engine sound, camera, exhaust and list all follow the group. The
// camera waits for UiShowed, and ShowRefitUis makes up for that first swing.
void GameRefitUiControl::InitItems(int pGroup) {
    shownGroup = PartType(pGroup);
    bool engine = shownGroup == PartType::Engine;
    // Before the panel is up, other groups leave the hood and the sound as they are, while the
    // engine group opens it at once.
    if (UiShowed || engine) {
        CurCarHandler->SetCoverOpen(engine);
        SetEngineSoundEnable(engine);
    }
    if (UiShowed) CamPosRoot->AdjustCameraByGroup(shownGroup, *SelfCar);
    for (auto& cell : AllCateUis)
        if (cell->SelfGroup == pGroup) CategoryParent->reveal(&cell->node(), UiShowed);
    SuspensionRoot->show(shownGroup == PartType::Suspension);
    ItemParent->node().show(shownGroup != PartType::Suspension);
    CurCarHandler->SetGasTailEnable(shownGroup == PartType::ExhaustPipe);
    createPartCells(shownGroup);
}

void GameRefitUiControl::createPartCells(PartType group) {
    Node* list = &ItemParent->node();
    list->destroyChildren();
    AllItemUis.clear();
    // Suspension has no cells to take a part off, as its key SuspResetBtn does that.
    if (group != PartType::Suspension) AllItemUis.push_back(GameRefitUiItem::Create(PartLists::cleanPart(group), list));
    // Clears the score first; it stays empty if no listed part is the selected one.
    showPartScore(nullptr);
    auto parts = PartLists::sorted(group);
    for (size_t place = 0; place < parts.size(); ++place) {
        if (!parts[place]->isTuningPart()) continue;
        auto cell = AllItemUis.emplace_back(GameRefitUiItem::Create(parts[place], list));
        // The number is the place in the sorted list, not in the strip. If the part at place 1 is
        // skipped, the names end in 0 and 2.
        cell->node().name = "GameRefitUiItem_" + std::to_string(place);
        if (cell->IsSelect) showPartScore(parts[place].get());
    }
    // Back to the start, so that the reveal below does not depend on where the previous category
    // was scrolled to.
    ItemParent->scrollTo(0);

    // Beyond the first few, the part that the customer wants, or else the one on the car, would be out of sight.
    auto wanted = std::ranges::find_if(
        AllItemUis, [](auto& cell) { return RefitWish::hasOne() && cell->SelfData->Id == Messages::RefitId; });
    if (wanted == AllItemUis.end())
        wanted = std::ranges::find_if(AllItemUis, [](auto& cell) { return cell->IsSelect; });
    if (wanted != AllItemUis.end()) ItemParent->reveal(&(*wanted)->node());
}

void GameRefitUiControl::SetEngineSoundEnable(bool pEnable) {
    Ref<Node> engine = CurCarHandler ? CurCarHandler->EngineRootModel : nullptr;
    if (engine && pEnable) ZubSoundManager::PlayOnTarget(engine, "_Sounds/engine_01");
    else if (engine) ZubSoundManager::StopOnTarget(engine);
}

// Until this has run, ClickChildBtn ignores the keys.
void GameRefitUiControl::ShowRefitUis() {
    Analytics::SendEvent("CarRefit_start");
    BtnBack->show();
    moveYTo(ScrollRectRoot, PanelMoveY, slideTime, Ease::quadOut);
    UiShowed = true;
    // InitItems chose the group while the panel was hidden and left the camera where it was.
    CamPosRoot->AdjustCameraByGroup(shownGroup, *SelfCar);
}

void GameRefitUiControl::ClickChildBtn(std::string pName) {
    if (!UiShowed || m_InBack) return;
    // Both tabs and the reset key are routed by name; the reset goes the same way as a tapped
    // part, so the bill and the wish follow it.
    if (pName == "BtnOutlook") ChangeTab(looksTab);
    else if (pName == "BtnPro") ChangeTab(powerTab);
    else if (pName == "BtnStore") openPopup("_Popup/GameLotteryPopup");
    else if (pName == "SuspResetBtn") OnSelectItemEvent(PartLists::cleanPart(PartType::Suspension));
    else if (pName == "BtnBuyYes") buyPreviews();
    else if (pName == "BtnBack") askToLeave();
    else if (pName == "BtnOk") askToFinish("改装完成");
    // optional: only the lesson presses it
    else if (pName == "BtnOk_Ftue") askToFinish("");
}

// Lets go of the shared camera, the hood and the events at once, but keeps the node until the fade
// is over. A second call returns at the first line, because Instance is null by then or belongs to
// another screen.
void GameRefitUiControl::CleanUi() {
    if (Instance.get() != this) return;
    Instance = nullptr;
    m_InBack = true;
    // The next visit may begin while this screen still fades, and its car is gone by then.
    ZubEvents::RefitSelectCateAc.remove(this, &GameRefitUiControl::InitItems);
    ZubEvents::RefitSelectItemAc.remove(this, &GameRefitUiControl::OnSelectItemEvent);
    ZubEvents::RefitRefreshItemAc.remove(this, &GameRefitUiControl::InitReviewList);
    RootCanvas->takesInput = false;
    if (CamPosRoot) CamPosRoot->SetCamDragEnable(false);
    if (CurCarHandler) CurCarHandler->SetCoverOpen(false);
    SetEngineSoundEnable(false);
    slideBill(false);
    fadeTo(RootCanvas, 0, slideTime);
    moveYTo(ScrollRectRoot, panelHiddenY, slideTime);
    // Matches the length of the fade and the slide started just above.
    after(slideTime, [this] { node().destroy(); });
}

void GameRefitUiControl::onDestroy() {
    // The camera rig was created apart from this screen's node, so it would stay behind if it were
    // not destroyed here.
    if (CamPosRoot) CamPosRoot->node().destroy();
}
