/*
 * Hands out rewards and shows them, by popups that follow one another or by icons that fly to
 * their places together. Where something is granted, that happens before the first wait, so the
 * money and cars don't depend on the show. A routine on a node of its own then photographs the new
 * cars, presents the lines and destroys the node.
 */
#include "rewards/reward_sequence.h"
#include "car/pictures/car_icon.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "framework/game/game_manager.h"
#include "rewards/reward_look.h"
#include "rewards/reward_popups.h"

COMPONENT(RewardSequence);

namespace {
constexpr float moneyFlight = 1.5f, starFlight = 1.2f, countDelay = 1;  // seconds

RewardSequence::Lines multiplied(RewardSequence::Lines lines, int rate) {
    for (RewardData& line : lines) line.AssetAmount *= rate;
    return lines;
}

/// Returns the seconds that its flight takes.
float launch(const RewardData& line, vec2 start) {
    if (RewardLook::isMoney(line)) {
        flyToBar(line.AssetType, start);
        return moneyFlight;
    }
    std::string icon = RewardLook::Icon(line);
    auto& game = GameManager::Instance;
    // A line without a picture, or without a game to fly in, adds no waiting time.
    if (icon.empty() || !game) return 0;
    bool car = RewardLook::isCar(line);
    Ref<Node> home = car ? game->RedPoint_CarBarn->parent() : game->Btn_CarRefit;
    const float scale = car ? 0.35f : RewardLook::Part(line) ? 0.9f : 0.6f;
    ComFlyStarTool::FlyIcon(start, ui::placeOf(home), 0.25f, 0.65f)->SetIcon(icon, vec3(scale));
    return starFlight;
}
}

Ref<RewardSequence> RewardSequence::make() { return world().root().addChild("RewardSequence")->add<RewardSequence>(); }

Ref<RewardSequence> RewardSequence::grant(Lines lines, const GrantOptions& options, std::optional<MixRewardGld> goal) {
    auto sequence = make();
    // Rewards::grant gets the plain lines and finds the rate in the options; the multiplied copy
    // is for the popups, so 100 at rate 2 is shown as 200.
    sequence->showPopups(Rewards::grant(lines, options), multiplied(lines, options.rate), std::move(goal));
    return sequence;
}

Ref<RewardSequence> RewardSequence::Show(Lines lines, std::optional<MixRewardGld> goal) {
    auto sequence = make();
    sequence->showPopups({}, std::move(lines), std::move(goal));
    return sequence;
}

Ref<RewardSequence> RewardSequence::grantFlying(Lines lines, std::vector<vec2> starts, const GrantOptions& options) {
    Rewards::Cars cars;
    for (const RewardData& line : lines) {
        if (!RewardLook::isMoney(line)) {
            std::ranges::copy(Rewards::grant(line, options), std::back_inserter(cars));
            continue;
        }
        // Money bypasses Rewards::grant here, so the rate has to be applied to the amount by hand.
        earn(line.AssetType, line.AssetAmount * options.rate, options.label, countDelay);
    }
    // Lines without a start fly from (0, 0) and surplus starts are dropped, so fly can use one
    // index for both lists.
    starts.resize(lines.size(), vec2(0));
    auto sequence = make();
    sequence->fly(std::move(cars), std::move(lines), std::move(starts));
    return sequence;
}

Routine RewardSequence::photograph(Rewards::Cars cars) {
    for (CarPtr car : cars) co_await GameCarScreenImage::renew(car);
}

// The arguments are taken by value, since the routine outlives the call that starts it and
// references could dangle.
Routine RewardSequence::showPopups(Rewards::Cars cars, Lines lines, std::optional<MixRewardGld> goal) {
    co_await photograph(cars);
    // The next popup is made once the one before is gone, so they don't pile up.
    for (const RewardData& line : lines) co_await gone(GameMixGetRewardPopup::Create(line, goal));
    node().destroy();
}

Routine RewardSequence::fly(Rewards::Cars cars, Lines lines, std::vector<vec2> starts) {
    co_await photograph(cars);
    float longest = 0;
    // The icons start together, so the longest flight sets the wait: cash at 1.5 and a part at 1.2
    // seconds take 1.5.
    for (size_t i = 0; i < lines.size(); ++i) longest = std::max(longest, launch(lines[i], starts[i]));
    co_await seconds(longest);
    node().destroy();
}
