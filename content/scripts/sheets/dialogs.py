"""Chats, the people in them and what they pay."""
from chats import JOBS, KINDS, MARKS, SHEETS
from texts import hold_together

# Ending of a dialog sheet -> language of its texts. Japanese, Russian and Italian have no sheets; they get the English.
ENDINGS = {"": "zh", "_en": "en", "_zht": "tw", "_ko": "ko", "_fr": "fr", "_de": "de", "_es": "es", "_pt": "pt"}
EMPTY_ROW = dict.fromkeys(("对话id 组 顺序 对话类型 角色 对话内容 内容Key 选项1 选项1跳转id 参考文本1 "
                           "选项2 选项2跳转id 参考文本2 选项3 选项3跳转id 参考文本3").split(), "")


def sheets(content):
    story = content.story
    made = {
        "对话人物表": [{"id": person.id, "名字": content.texts.english(f"txt_role_name_{person.id}"), "性别": person.sex,
                   "可随机组": person.pool, "简介": person.about, "所属车辆": person.car} for person in story.people],
        "对话总表": [{"对话ID": chat, "钱": cash, "等级经验": popularity, "零件宝箱": 0}
                 for chat, (cash, popularity) in content.economy.order_rewards().items()],
        "循环对话配置": [{"对话ID": chat, "生成顺序": number} for number, chat in enumerate(content.model["orders"]["order"], 1)],
    }
    for sheet in SHEETS.values():
        chats = [chat for chat in story.chats.values() if chat.sheet == sheet]
        for ending, language in ENDINGS.items():
            made[sheet + ending] = [EMPTY_ROW | row for chat in chats for row in chat_rows(story, chat, language)]
            for row in made[sheet + ending]:
                row["对话内容"] = content.mark_breaks(row["对话内容"], language)
    return made


def cell(words, language):
    text = hold_together(words.in_language(language), language)
    for mark, game_mark in MARKS.items():
        text = text.replace(mark, game_mark)
    return text


def chat_rows(story, chat, language):
    yield {"对话id": chat.id, "组": JOBS[chat.job], "顺序": ",".join(story.roles[who] for who in chat.cast),
           "对话类型": "归属组名", "对话内容": cell(chat.summary, language),
           "选项1跳转id": chat.first("start"), "选项2跳转id": chat.first("after")}
    for line in chat.lines.values():
        yield line_row(story, chat, line, language)
    for key, tales in chat.tales.items():
        for tag, words in tales:
            yield {"对话id": f"{chat.id}_{key}", "组": tag, "对话类型": "随机文本", "对话内容": cell(words, language)}


def line_row(story, chat, line, language):
    row = {"对话id": line.id, "对话类型": KINDS[line.kind], "角色": story.roles[line.who], "对话内容": cell(line.words, language)}
    if line.tale:
        _, first_words = chat.tales[line.tale][0]
        row |= {"内容Key": f"{chat.id}_{line.tale}", "对话内容": cell(first_words, language)}
    # The 参考文本 cells stay empty: a button then shows the text of the line that it leads to.
    jumps = {way.id: "RV跳转" if way.video else "按钮跳转" for way in line.ways() if way.answer}
    for number, target in enumerate(line.targets(), 1):
        row |= {f"选项{number}": jumps.get(target, "自动跳转"), f"选项{number}跳转id": target}
    return row
