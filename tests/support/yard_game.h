#pragma once
#include "core/scene_id.h"
#include "engine/space/pose.h"
#include "engine/test/play_script.h"
#include "framework/popups/dialog_manager.h"
#include "selling/sell_yard.h"
#include "support/launched_game.h"

/// The real game in its yard.
class YardGame : public LaunchedGame {
public:
    /// All six ports are open; `prepare` may then change the books.
    void openYard(const std::function<void()>& prepare = {}) {
        launch(SceneId::CarsSell, tutorialOver, [&] {
            for (auto& each : SellYard::AllCarSellPortDic()) each.State = CarSellPort::open;
            if (prepare) prepare();
        });
        play(0.5);
    }

    static constexpr const char* longestCar = "1030000";

    static GameCarsSellManager& yard() { return *GameCarsSellManager::Instance; }
    static GameCarPortBdTag& tag(int index) { return *yard().gameCarPortBdTags[index]; }
    static CarSellPort& port(int index) { return SellYard::AllCarSellPortDic()[index]; }
    static float gold() { return ZubKeys::GetCurrency("Gold"); }
    static RefList<GameCarMoveAc> cars() { return yard().node().findAll<GameCarMoveAc>(); }

    /// Puts a car up for sale, without the guide that follows the first one.
    static void sendIn(int index, const std::string& type = "1001000") {
        CarPtr car = LoadedGame::newCar(type);
        SellYard::SetSellCarDate(std::to_string(index), car);
        port(index).State = CarSellPort::selling;
        port(index).Timer = GameData::NowTime() + car->configuration().SellTimer * minutes;
        SellYard::UpdateSellCarPortAc(index);
    }
    static void sendAway(int index) {
        port(index).handOver();
        SellYard::UpdateSellCarPortAc(index);
    }

    /// Where a thing of the yard is seen, for `tapAt`.
    static vec2 pointOf(const Node* thing, vec3 beside = {}) {
        return ui::pointAt(ui::placeAt(yard().View->m_camera->toScreen(worldPosition(thing) + beside)));
    }
    void tapPort(int index) { tapAt(pointOf(&tag(index).node(), {0, 0, -0.5f})); }
    bool playUntilParked(int index) {
        return playUntil([&] { return tag(index).moveAc && tag(index).SelfUIState->active(); });
    }
    std::string script(const std::string& lines) { return playScript(*this, lines); }
};
