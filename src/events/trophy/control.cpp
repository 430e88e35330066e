#include "core/activities/trophy.h"
#include "core/game_data.h"
#include "events/trophy/bullet_screen.h"
#include "framework/game/game_manager.h"
#include "framework/popups/dialog_manager.h"
#include "selling/sell_yard.h"
#include "selling/statue.h"
#include <algorithm>
#include <map>

namespace {
/// The trophy event has no key to be seen: its door is the statue, which this keeps in the yard with its comments.
class Game2022ModelWorkerControl : public Component, public TrophyEvent {
public:
    // All in tenths of a second; the upper bounds are never reached.
    SETTING(int, MinDelayTime);  ///< the pause before a wave
    SETTING(int, MaxDelayTime);
    SETTING(int, MinPlaySpeed);  ///< the time in which a comment crosses
    SETTING(int, MaxPlaySpeed);
    SETTING(std::vector<int>, SingleDelayTimes);  ///< each of the first three comments starts at another of these
    SETTING(int, MinRoundDelay);                  ///< the fourth and fifth follow the first and second by this
    SETTING(int, MaxRoundDelay);
    SETTING(int, praiseDelayTime);  ///< the pause before the wave that greets the winner
    // How many texts there are of each kind.
    SETTING(int, TipsForntNums);
    SETTING(int, TipsBackNums);
    SETTING(int, TipsSelfNums);

    void onCreate() override { ShowSelfContent = false; }

    void onFrame() override {
        if (!ModelWorkerStatuePrefab && GameCarsSellManager::Instance) CreateModelWorkerStatue();
    }

    void onDestroy() override {
        if (ModelWorkerStatuePrefab) ModelWorkerStatuePrefab->node().destroy();
        if (GameCarsSellManager::Instance) GameCarsSellManager::Instance->CreateModelWorkerStatue();
    }

private:
    static constexpr int SingleRoundNum = 3;
    static float tenths(int count) { return float(count) / 10; }

    void CreateModelWorkerStatue() {
        ModelWorkerStatuePrefab = ModelWorkerStatue::placeOn(GameCarsSellManager::Instance->Trophy_001);
        ModelWorkerStatuePrefab->tappedWhileGrey.add(this, [] { openPopup("GameModelWorker2022Popup"); });
        stopRoutines();  // the comments of the last visit
        RandomBulletScreen();
    }

    Routine RandomBulletScreen() {
        co_await GameManager::loadingOver();
        for (;;) {
            // Luck of its own: what is only read must not change that of the game.
            RandomSeed = Random(uint64_t(GameData::NowTime().seconds));
            co_await seconds(tenths(ShowSelfContent ? praiseDelayTime : RandomSeed.whole(MinDelayTime, MaxDelayTime)));
            if (!ModelWorkerStatuePrefab) co_return;
            co_await seconds(startWave() + 0.1f);
            ShowSelfContent = false;
        }
    }

    /// Returns the seconds until its last comment starts.
    float startWave() {
        unseen.clear();
        std::vector<int> pool = SingleDelayTimes;
        std::vector<float> delays, speeds;
        for (int first = 0; first < SingleRoundNum; ++first) {
            auto drawn = pool.begin() + RandomSeed.whole(0, int(pool.size()));
            speeds.push_back(tenths(RandomSeed.whole(MinPlaySpeed, MaxPlaySpeed)));
            delays.push_back(tenths(*drawn));
            pool.erase(drawn);
        }
        for (int more = RandomSeed.whole(0, SingleRoundNum), leader = 0; leader < more; ++leader) {
            speeds.push_back(speeds[leader]);
            delays.push_back(delays[leader] + tenths(RandomSeed.whole(MinRoundDelay, MaxRoundDelay)));
        }
        for (size_t each = 0; each < delays.size(); ++each) comment(delays[each], speeds[each]);
        return std::ranges::max(delays);
    }

    Routine comment(float delay, float speed) {
        co_await seconds(delay);
        if (ModelWorkerStatuePrefab) BulletScreenControl::Instance->ShowBulletScreen(GetBulletScreenContent(), speed);
    }

    /// None comes twice in one wave.
    std::string oneOf(const std::string& kind, int count) {
        std::vector<int>& left = unseen[kind];
        if (left.empty())
            for (int number = 1; number <= count; ++number) left.push_back(number);
        auto drawn = left.begin() + RandomSeed.whole(0, int(left.size()));
        std::string key = formatText("txt_lobor_modelworker_bulletscreen_tips_{0}_{1}", kind, *drawn);
        left.erase(drawn);
        return texts::of(key);
    }

    std::string GetBulletScreenContent() {
        if (ShowSelfContent) return oneOf("self", TipsSelfNums);
        std::string front = oneOf("front", TipsForntNums), back = oneOf("back", TipsBackNums);
        int longNumber = RandomSeed.whole(1000, 9999), shortNumber = RandomSeed.whole(10, 99);
        return formatText(front, longNumber, shortNumber) + back;
    }

    Ref<ModelWorkerStatue> ModelWorkerStatuePrefab;
    Random RandomSeed;
    std::map<std::string, std::vector<int>> unseen;  ///< numbers of texts, by kind
};
COMPONENT(Game2022ModelWorkerControl);
}
