"""Rewards that wait to be taken: logins, goals, achievements and daily tasks."""
from .game import DAY, HOUR, Lesson


def claim_rewards(game):
    if game.level > 1:
        claim_login(game)
        claim_goals(game)
        claim_achievements(game)
    if game.player.taps_videos and game.lesson == Lesson.DONE and not game.daily["开箱次数"]:
        game.daily["开箱次数"] += 1
        game.boxes += 1
    claim_free_packs(game)
    claim_tasks(game)


def claim_login(game):
    if game.login_reward_day == game.day:
        return
    game.login_reward_day = game.day
    week, day = divmod(game.login_rewards, 7)
    game.grant(game.model["login"]["cycle" if week else "week1"][day], "login")
    game.login_rewards += 1
    game.discover("login", game.login_rewards)
    game.pass_time(game.seconds["claim"])


def claim_goals(game):
    for name, count in (("level", game.level), ("sold", game.sold), ("order", game.orders)):
        for goal, *rewards in game.model["goals"][name]:
            if goal <= count and game.discover(f"{name} goal", goal):
                game.grant(rewards, "goals", goal if name == "level" else 1)
                game.pass_time(game.seconds["claim"])


def claim_free_packs(game):
    if not game.player.taps_videos or game.lesson != Lesson.DONE:
        return
    for pack in game.economy.packs:
        if pack.paid_with == "广告" and game.now >= game.pack_returns_at[pack.id]:
            game.pack_returns_at[pack.id] = game.now + HOUR if pack.quota == "每小时一次" else game.day * DAY
            game.grant([line.split(maxsplit=1)[1] for line in game.model["shop"]["gifts"][str(pack.gift)]], "shop")
            game.pass_time(2 * game.seconds["claim"])


def earned(flow):
    return sum(amount for amount in flow.values() if amount > 0)


def claim_achievements(game):
    counts = {"领取签到奖励次数": game.logins, "累积获得现金": earned(game.cash_flow), "累积获得高级货币": earned(game.coin_flow),
              "累积收车数量": sum(game.bought.values()), "累积抽配件宝箱数量": game.boxes, "赢得比赛次数": game.wins,
              "累积处理订单消息数量": game.orders, "获得王牌车数量": len(game.kings)}
    for word, steps in game.model["achievements"].items():
        for count, coins in steps:
            if counts[word] >= count and game.discover(word, count):
                game.add_coins(coins * game.video_factor, "achievements")


def claim_tasks(game):
    tasks = game.model["tasks"]["rows"]
    for word, count, popularity, reward in tasks:
        if game.daily[word] >= count and not game.daily["claimed", word]:
            game.daily["claimed", word] = 1
            game.grant([reward] * (3 if game.player.taps_videos else 1), "tasks")
            game.add_popularity(popularity)
            game.pass_time(game.seconds["claim"])
    if all(game.daily["claimed", word] for word, *_ in tasks) and not game.daily["bonus"]:
        game.daily["bonus"] = 1
        game.add_cash(5000 * game.level * game.video_factor, "tasks")
        game.add_coins(5 * game.video_factor, "daily bonus")
