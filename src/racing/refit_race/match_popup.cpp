/*
 * Runs the whole matching as one routine once the popup has been shown. It fills the player's
 * card, draws a rival and keeps its avatar, name and car in GameData, then waits in search, fills
 * the rival's card from there and changes the scene. Both cards film their car on a stand of their
 * own. GameData::CurCar must be set beforehand.
 */
#include "core/cars/car_stock.h"
#include "core/draws.h"
#include "core/game_data.h"
#include "core/messages/messages.h"
#include "framework/game/game_manager.h"
#include "framework/popups/popup.h"
#include "framework/widgets/numbers.h"
#include "racing/drive/entrants.h"
#include "racing/refit_race/race_stand.h"

namespace {
/// One of the two cards of the matching.
class RaceMatchSide : public Component {
public:
    BIND(Text, NameText, RankText, ScoreText);
    BIND(Image, IconImage, CarImage);
    BIND(GameProgressBar, CarProgressBar, RefitProgressBar);
    SETTING(float, standYaw);
    SETTING(int, league);

    void show(const std::string& name, const std::string& avatar, int score) {
        NameText->text = name;
        RankText->text = formatText(texts::of("ui_duel_silver"), league);
        IconImage->sprite = "role/" + avatar;
        CarProgressBar->SetProgress(0.1f);
        RefitProgressBar->SetProgress(0.2f);
        ScoreText->text = std::to_string(score);
    }

    Ref<GameCarHandler> standUp(const CarPtr& car, Node* popup) {
        auto stand = RaceStand::create(popup, CarImage);
        stand->CamYaw->pitch = 12;
        stand->CamYaw->yaw = standYaw;
        stand->show(car);
        return stand->CarHandler;
    }
};
COMPONENT(RaceMatchSide);

/// Pretends to look for a rival, makes one up, shows both, and goes on to the car viewer.
class GameRaceMatchPopup : public ZubPopupBase {
public:
    BIND(RaceMatchSide, UiRoot_Player, UiRoot_NPC);
    BIND(Node, VsUi, MatchAnimUi, NpcLoadImage);
    BIND(Widget, InMatchCanvas);

    void ProcessShowFinished() override {
        // The base call is put off until the routine ends; without a car it comes at once and the
        // popup closes.
        if (GameData::CurCar) return void(StartMatchEffect());
        ZubPopupBase::ProcessShowFinished();
        ClosePopup();
    }

private:
    Routine StartMatchEffect() {
        int score = drawBetween(1000, 99998);
        UiRoot_Player->show(GameData::PlayerName.get(), GameData::PlayerAvatar.get(), score);
        UiRoot_Player->standUp(GameData::CurCar, &node());
        GameData::NpcAvatar = formatText("playeravatar_{0:D3}", drawBetween(1, 8));
        GameData::NpcName = texts::of(nameKeyFor(GameData::NpcAvatar));
        GameData::NpcCar = CarStock::Make(Messages::GetRandomUnlockedCar());
        co_await search();

        InMatchCanvas->alpha = 0;
        NpcLoadImage->hide();
        // The rival stays close to the player: with a score of 1000 and a draw of -200 it gets
        // 800, so it can't fall below zero.
        UiRoot_NPC->show(GameData::NpcName, GameData::NpcAvatar, score + drawBetween(-200, 49));
        // Waits for the rival's car so that the VS sign doesn't come while its picture is still
        // hidden.
        co_await UiRoot_NPC->standUp(GameData::NpcCar, &node())->built();
        co_await seconds(0.1);
        VsUi->show();
        VsUi->scale = vec3(5);
        scaleTo(VsUi, 1, 0.2f, Ease::quadIn);
        co_await seconds(world().random.between(3, 4));

        GameManager::EnterScene(RoomVisit::view(GameData::CurCar, AfterLook::noList));
        ZubPopupBase::ProcessShowFinished();
        ClosePopup();
    }

    Routine search() {
        double deadline = world().clocks.game + world().random.between(2, 5);
        float sinceTurn = world().random.between(0, 0.1f);
        while (world().clocks.game < deadline) {
            co_await nextFrame();
            // Adds up frame times and turns the picture by a quarter once they exceed 0.2 s: from
            // zero, with frames of 0.07 s, that is the third, at 0.21. The excess is dropped, not
            // carried over.
            if ((sinceTurn += world().clocks.frame) <= 0.2f) continue;
            sinceTurn = 0;
            MatchAnimUi->angles.z = wrappedAngle(MatchAnimUi->angles.z - 90);
        }
    }
};
COMPONENT(GameRaceMatchPopup);
}
