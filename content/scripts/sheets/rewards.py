"""Login rewards, goals, tasks, achievements, events and the steps of the tutorial."""
from economy import COINS, Reward, nice, whole

REWARDS_IN_A_ROW = 3
RACE = "2022赛车测试"


def sheets(content):
    economy, model = content.economy, content.model
    activities = [activity_row(name, *model["activities"]["window"], *row) for name, row in economy.activities.items()]
    return {
        "七日登录": list(login_and_goal_rows(economy)),
        "每日登陆": [daily_row(economy, day, texts) for day, texts in enumerate(model["daily"]["days"], 1)],
        "Daily_tasks": [task_row(content, number, *task) for number, task in enumerate(model["tasks"]["rows"], 1)],
        "Achievements": [achievement_row(content.texts, *achievement) for achievement in economy.achievements()],
        "收车任务": [wanted_car_row(model["coin_cars"], economy.cars[car]) for car in model["coin_cars"]["cars"]],
        "特殊活动": activities,
        "特殊活动_no_race": [row for row in activities if row["活动名称"] != RACE],  # for other groups of the A/B test
        "新手引导埋点": [{"eventkey": key, "名字": key.partition("_")[2], "顺序": number, "类型": funnel}
                   for funnel, keys in content.tutorial_steps.items() for number, key in enumerate(keys, 1)],
    }


def numbered_rewards(economy, texts, level=1):
    rewards = [economy.reward(text, level) for text in texts]
    return enumerate(rewards + [Reward()] * (REWARDS_IN_A_ROW - len(rewards)), 1)


def reward_cells(economy, texts, level=1):
    cells = {}
    for number, reward in numbered_rewards(economy, texts, level):
        cells |= {f"奖励类型_{number}": reward.word, f"奖励数值_{number}": reward.amount, f"配件id_{number}": reward.part,
                  f"车辆id_{number}": reward.car, f"王牌id_{number}": reward.variant}
    return cells


def login_and_goal_rows(economy):
    """Five sections, one below the other; the first title names the section."""
    login, goals = economy.model["login"], economy.model["goals"]
    for title, week in (("天数", login["week1"]), ("每周登录", login["cycle"])):
        for day, texts in enumerate(week, 1):
            yield {title: day, **reward_cells(economy, texts)}
    for level, *texts in goals["level"]:
        yield {"冲级奖励等级": level, **reward_cells(economy, texts, level)}
    for count, *texts in goals["sold"]:
        yield {"卖车挑战": "all", "卖出数量": count, **reward_cells(economy, texts)}
    for count, *texts in goals["order"]:
        yield {"订单累计数量": count, **reward_cells(economy, texts)}


def daily_row(economy, day, texts):
    row = {"天数": day}
    for number, reward in numbered_rewards(economy, texts):
        row |= {f"奖励类型{number}": reward.word, f"奖励数值{number}": reward.amount}
    return row


def task_row(content, number, word, count, popularity, reward_text):
    reward = content.economy.reward(reward_text)
    return {"任务id": number, "任务描述": f"{word} {count}", "任务条件": word, "任务完成数量": count,
            "奖励知名度经验": popularity, "奖励钱数量": reward.amount, "奖励类型": reward.word}


def achievement_row(texts, number, group, step, word, count, coins):
    return {"id": number, "组id": group, "成就名": texts.english(f"txt_achievement_name_{number}"),
            "icon": f"ico_achieve_{group}", "成就描述": texts.english(f"txt_achievement_des_{number}"),
            "成就完成条件": word, "成就完成条件参数": count, "成就顺序": step, "成就奖励类型": COINS, "成就奖励数值": coins}


def wanted_car_row(shares, car):
    return {"车辆id": car.id, "奖励钱数量": nice(shares["gold"] * car.market_price),
            "奖励知名度经验": whole(shares["exp"] * car.experience)}


def activity_row(name, start, end, level, button, popup, parent):
    return {"活动名称": name, "开启时间": start, "结束时间": end, "等级限制": level,
            "生成入口": button, "生成弹窗": popup, "父级索引": parent}
