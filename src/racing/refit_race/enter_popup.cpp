// The entry of the tuning race, and its end.
#include "car/pictures/car_icon.h"
#include "core/cars/car_save_data.h"
#include "core/events.h"
#include "core/game_data.h"
#include "core/rewards/energy.h"
#include "framework/buttons/button.h"
#include "framework/popups/popup.h"
#include "framework/widgets/numbers.h"
#include "framework/widgets/tip_message.h"
#include "racing/refit_race/race_stand.h"

namespace {
constexpr int livesPerRace = 2;

class GameRaceEnterItem : public ZubCommButtonView {
public:
    // Shared by the cells: one raise reaches the popup and each cell that InitUi has subscribed,
    // and a cell compares itself with the argument to learn whether it is the chosen one.
    static inline Event<GameRaceEnterItem*> SelectAc;

    BIND(Widget, BgImage);
    BIND(Image, IconImage);
    SETTING(std::vector<std::string>, BgSprites);  ///< looks: normal, selected
    CarPtr SelfCar;
    // Neither 0 nor 1 at first, so the first choice animates the unchosen cells as well.
    int SelectState = -1;

    void InitUi(CarPtr car) {
        SelfCar = std::move(car);
        SelectAc.add(this, &GameRaceEnterItem::OnSelectEvent);
        showCarIcon(IconImage, *SelfCar);
    }

    void OnBtnClickEvent() override {
        if (SelectState != 1) SelectAc(this);
    }

private:
    void OnSelectEvent(GameRaceEnterItem* cell) {
        int state = cell == this;
        BgImage->look = BgSprites.at(state);
        // A cell that goes from 0 to 0 starts no tween; -1 to 0 and 0 to 1 do.
        if (std::exchange(SelectState, state) != state) ShowSelectEffect();
    }

    void ShowSelectEffect() {
        constexpr float widths[] = {266, 296};
        // A tween left from a quick earlier choice would go on writing the width or scale against
        // the new one.
        cancelTweensBelow(&node());
        tween(this, ui::sizeOf(&node()).x, widths[SelectState], 0.2f, Ease::linear,
              [this](float width) { Widget::of(node())->w = width; });
        scaleTo(&BgImage->node(), SelectState == 1 ? 1 : 0.9f, 0.2f);
    }
};
COMPONENT(GameRaceEnterItem);

/// Chooses the car for the tuning race, which turns on a stand meanwhile.
class GameRaceEnterPopup : public ZubPopupBase {
public:
    BIND(Strip, ItemRoot);
    BIND(Image, CarText);
    BIND(GameProgressBar, CarProgressBar, RefitProgressBar);
    BIND(Text, TotalScoreText, LoadingText);
    SETTING(bool, AutoRotate, true);
    SETTING(float, RotateSpeed, 20);  ///< degrees a second
    CarPtr SelectCar;

    void ProcessStart() override {
        ZubPopupBase::ProcessStart();
        GameRaceEnterItem::SelectAc.add(this, &GameRaceEnterPopup::OnItemSelectEvent);
        for (auto& [number, car] : GameData::SaveData->AllCarDic)
            if ((car->Stars() > 4 || car->isKingCar()) && car->IsClear())
                create<GameRaceEnterItem>("_Popup/GameRaceEnterItem", &ItemRoot->node())->InitUi(car);
        auto first = ItemRoot->node().findBelow<GameRaceEnterItem>();
        // Without a fitting car no stand is made and SelectCar stays null; onFrame and
        // ClickChildBtn both check for that.
        if (!first) {
            LoadingText->text = "ui_duel_no_cars";
            return;
        }
        EnterCarRoot = RaceStand::create(&node(), CarText);
        // Read before the first choice, because OnItemSelectEvent turns the stand back to these
        // angles. The stand must also exist by then, as the handler shows the car on it.
        RecordEulr = {EnterCarRoot->CamYaw->pitch, EnterCarRoot->CamYaw->yaw};
        GameRaceEnterItem::SelectAc(first);
    }

    void onFrame() override {
        if (AutoRotate && EnterCarRoot) EnterCarRoot->CamYaw->yaw += world().clocks.frame * RotateSpeed;
    }

    void ClickChildBtn(std::string pName) override {
        if (pName != "RefitRaceBtn" || !handleBackEvent) return;
        if (!SelectCar) return ZubTipMessage::Show("ui_race_no_car_chosen");
        ZubEvents::MoveCanvasAc("AllCanvas", false, 0.2f);
        Lives::AddLife(-livesPerRace);
        ClosePopup();
        // Set before the match popup opens, which closes itself at once when CurCar is null.
        GameData::CurCar = SelectCar;
        openPopup("_Popup/GameRaceMatchPopup");
    }

private:
    void OnItemSelectEvent(GameRaceEnterItem* cell) {
        SelectCar = cell->SelfCar;
        // The yaw has grown with the turning in onFrame, so a new car starts from the recorded
        // view and not from where the last one stood.
        EnterCarRoot->CamYaw->pitch = RecordEulr.x;
        EnterCarRoot->CamYaw->yaw = RecordEulr.y;
        EnterCarRoot->CamYaw->snap();
        EnterCarRoot->show(SelectCar);

        constexpr float fullScore = 1700, fullTuning = 600;
        // A base of 850 and a total of 1150 fill both bars by half: 850 / 1700 and 300 / 600. The
        // upper bounds hold the bars at full beyond their scale, and the lower one covers a total
        // below the base.
        int total = SelectCar->GetTotalScore(), base = SelectCar->GetTotalBaseScore();
        TotalScoreText->text = std::to_string(total);
        CarProgressBar->SetProgress(std::min(float(base) / fullScore, 1.0f));
        RefitProgressBar->SetProgress(std::clamp(float(total - base) / fullTuning, 0.0f, 1.0f));
    }

    Ref<RaceStand> EnterCarRoot;
    vec2 RecordEulr{0};  ///< pitch and yaw of a new stand
};
COMPONENT(GameRaceEnterPopup);

/// Nothing is won in the tuning race, so its end has only a key that closes it.
class GameRaceEndPopup : public ZubPopupBase {
public:
    void ClickChildBtn(std::string pName) override {
        if (pName == "OkBtn") ClosePopup();
    }
};
COMPONENT(GameRaceEndPopup);

class GameRaceEndItem : public Component {};
COMPONENT(GameRaceEndItem);
}
