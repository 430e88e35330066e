"""Chats, the people in them and the orders that queue them."""
from chats import BRANCHES, ENDS, KINDS, LOST, MARKS, PEPPERS, PLAYER, RANDOM_ROLES, SPOKEN, TRANSLATED, WALK_INS, WAY, WON
from source import Fault, Place

# The chats for which the game has a builder of their own, by job
NAMED_IN_CODE = {
    "repair": "R_Fix1 R_Fix_wash R_Fix_crash R_Car_Lumbra3 R_Winter_Games S_Dunmarsh_end S_Dunmarsh_god S_Fat S_Civic_Wash "
              "S_86 S_Wuling_VS_AE86 S_Cadillac S_Mini S_Model3 S_Fix_Jesko S_Wash_wuling S_Wash_wuling2 S_R8 S_Audi_A6 "
              "S_Shadow S_Crash_4S S_Fat_Fix_brz86 S_Old_Jatta S_Fix_M4",
    "refit": "R_Modify_car S_Old_Jatta2 S_GTR S_Modify_86 S_911",
    "buy": "S_Balvo_AE86 S_Golf_R R_Car_sell2 R_Car_Lumbra1 S_C63_gift S_Dont_chat",
    "sell": "R_Car_order2 R_Car_Lumbra2",
    "bargain": "R_Car_Discount",
    "find": "R_Car_order R_Car_sell S_Beatles S_Supra_Ilvane S_Race S_Q-A_Corolla S_G63 S_Mustang S_Huge_Fit S_Buy_Jesko "
            "S_Benz_S680 S_Balvo_Civic S_458",
    "quiz": "Q_mouheqi Q_Car_Ad Q_Winter_Game1 Q_Winter_Game2 Q_Winter_Game3 S_date_supra S_M4 S_Huracan S_orsun_01",
    "race": "S_Orsun_reunion S_Final_Challenge",
}
JOBS_ELSEWHERE = {"repair", "refit", "find", "race"}    # the player leaves the chat and ends the job with a button
JOBS_WITHOUT_CAR = {"bargain", "find", "quiz"}          # no car to show while the chat is open ...
WITH_CAR_ANYWAY = {"S_Beatles", "S_Mustang", "S_Huge_Fit", "S_Benz_S680", "S_Balvo_Civic", "S_458", "S_date_supra",
                   "S_M4", "S_Huracan", "Q_Winter_Game1"}
PLAYER_KEEPS_CAR = {"R_Car_sell", "S_Q-A_Corolla", "S_G63", "S_458", "S_Race", "S_Buy_Jesko"}
LINES_THAT_PAY_A_CAR = {"S_Mustang_5_5", "S_Beatles_6_6", "S_Beatles_6_7", "R_Car_order_5_1", "S_Benz_S680_1_23",
                        "S_Supra_Ilvane_4_2", "S_Balvo_Civic_4_4"}
SKIP_ANSWERS = {"R_Fix1_1_6": "R_Fix1_1_7", "R_Fix_crash_2_5": "R_Fix_crash_2_6", "R_Fix_wash_1_2": "R_Fix_wash_1_3"}
LESSONS = {"S_Old_Jatta", "S_Wash_wuling"}
GIFTS = {"S_C63_gift"}

SAMPLES = {"{car}": "Asahina Yoake GT", "{cash}": "12.50K", "{exp}": "250", "{star}": "5"}
ROOM = {"bubble": (140, 60), "button": (36, 18), "summary": (40, 19)}     # in narrow letters, and in wide ones
WIDE_LETTERS = {"zh", "tw", "ko"}
EMOJI = set("🙂😴🤖🔋")                                   # all that the chat has pictures for
PHOTO_KINDS, MOST_PHOTOS = ("photo", "turn"), 4


def length_of(text, language):
    for mark, sample in SAMPLES.items():
        text = text.replace(mark, sample[:4] if language in WIDE_LETTERS else sample)
    # Korean has blanks and Latin punctuation between its wide letters.
    return round(sum(0.4 if language == "ko" and letter.isascii() else 1 for letter in text))


def faults_of_words(words, holder, filled_marks):
    for mark in MARKS:
        if mark in words.en and mark not in filled_marks:
            yield Fault(words.place, f"nothing fills in {mark} here")
    if words.en and (lacking := [language for language in TRANSLATED if language not in words.translations]):
        yield Fault(words.place, f"these words are missing in languages/: {' '.join(lacking)}")
    versions = {"en": (words.place, words.en), "zh": (words.place, words.zh)} | words.translations
    for language, (place, text) in versions.items():
        length, limit = length_of(text, language), ROOM[holder][language in WIDE_LETTERS]
        if length > limit:
            yield Fault(place, f"{length} letters, but a {holder} holds {limit}")
        if {letter for letter in text if ord(letter) > 0xFFFF} - EMOJI:
            yield Fault(place, f"the only emoji are {' '.join(sorted(EMOJI))}")
        if text and any(words.en.count(mark) != text.count(mark) for mark in MARKS):
            yield Fault(place, "the two languages fill in different things")


def has_car(chat):
    return chat.job not in JOBS_WITHOUT_CAR or chat.id in WITH_CAR_ANYWAY


def filled_marks(story, chat, line):
    _, rule = story.rules.get(line.id, (None, set()))
    marks = {f"{{{word}}}" for word in rule}
    if has_car(chat) or chat.job != "quiz":
        marks.add("{car}")
    if line.answer and "choice" not in rule:
        marks.discard("{cash}")
    return marks


def wording(content):
    for chat in content.story.chats.values():
        if chat.summary:
            yield from faults_of_words(chat.summary, "summary", set())
        for tales in chat.tales.values():
            for _, words in tales:
                yield from faults_of_words(words, "bubble", {"{car}"})
        for line in chat.lines.values():
            on_button = line.answer or (chat.job in JOBS_ELSEWHERE and line.id == chat.first("after"))
            if line.kind != "picture":
                yield from faults_of_words(line.words, "button" if on_button else "bubble", filled_marks(content.story, chat, line))
            if line.tale and (line.tale not in chat.tales or on_button):
                yield Fault(line.place, "no tale has this text, or it would stand on a button")
            if line.kind in SPOKEN | {"picture"} and not line.tale and not line.words.en:
                yield Fault(line.place, "the line says nothing")


def links(content):
    for chat in content.story.chats.values():
        closing = {line.id for path in content.story.paths(chat, "after") for line in path}
        for line in chat.lines.values():
            fitting = [way for way in line.ways() if (way.who == WAY if line.kind in BRANCHES else way.answer)]
            if len(fitting) > 3 or fitting != line.ways():
                yield Fault(line.place, "below a line stand at most three answers, below a branch at most three '-'")
            if "" in line.targets():
                yield Fault(line.place, "a way below this branch leads nowhere")
            if line.kind in PHOTO_KINDS and not has_car(chat) and line.id not in closing:
                yield Fault(line.place, "this order has no car to show yet")


def jumps(content):
    for chat in content.story.chats.values():
        for place, target in chat.jumps:
            if target not in content.story.lines:
                yield Fault(place, f"there is no line '{target}' to jump to")


def faults_of_opening(chat, path):
    last, won = path[-1], path[-1].kind in WON
    payments = [line for line in path if line.kind == "pay"]
    if last.kind not in ENDS:
        yield Fault(last.place, "a way through the chat stops here without accept, refuse, right or wrong")
    if won and not any(line.answer for line in path):
        yield Fault(last.place, "the order is won although the player decides nothing")
    for payment in payments:
        if payment.who != PLAYER:
            yield Fault(payment.place, "the customer pays before the work is done")
        elif not won or any(line.answer for line in path[path.index(payment):]):
            yield Fault(payment.place, "the player pays and can still be sent away")
    if won and chat.job == "buy" and not payments and chat.id not in GIFTS:
        yield Fault(last.place, "the player gets a car for nothing")
    if chat.id in LESSONS and last.kind in LOST:
        yield Fault(last.place, "the tutorial stops for ever when this chat is refused")
    if sum(line.kind in PHOTO_KINDS for line in path) > MOST_PHOTOS:
        yield Fault(chat.place, f"a chat holds at most {MOST_PHOTOS} photos")


def openings(content):
    """Before the job: every way ends, nobody is paid, and who pays gets something."""
    for chat in content.story.chats.values():
        paths = [*content.story.paths(chat, "start"), *content.story.paths(chat, "stage")]
        for path in paths:
            yield from faults_of_opening(chat, path)
        endings = {path[-1].kind for path in paths}
        if not endings & WON:
            yield Fault(chat.place, "the chat cannot be won")
        if chat.job == "quiz" and not endings & LOST:
            yield Fault(chat.place, "the quiz cannot be lost")


def closings(content):
    for chat in content.story.chats.values():
        for path in content.story.paths(chat, "after"):
            yield from (Fault(line.place, "after the job lines only talk and pay") for line in path if line.kind in ENDS)
            if chat.job in JOBS_ELSEWHERE and path[0].who != PLAYER:
                yield Fault(path[0].place, "the first line after the job is the player's button")
            if chat.job == "find" and chat.id not in PLAYER_KEEPS_CAR and not {line.id for line in path} & LINES_THAT_PAY_A_CAR:
                yield Fault(path[-1].place, "the customer takes the car and does not pay its price")


def lines_with_rules(content):
    story = content.story
    buttons = {chat.first("after") for chat in story.chats.values()}
    for line_id, (place, rule) in story.rules.items():
        line = story.lines.get(line_id)
        if not line:
            yield Fault(place, f"the game names the line {line_id}, but it is missing")
        elif (line.kind not in (rule & set(KINDS) or SPOKEN) or ("choice" in rule and not line.answer)
              or ("button" in rule and line_id not in buttons) or ("pay" in rule and ("player" in rule) != (line.who == PLAYER))):
            yield Fault(line.place, f"{line_id} does not fit its rule '{' '.join(sorted(rule))}' at {place}")
    for question, answer in SKIP_ANSWERS.items():
        if question in story.lines and answer in story.lines:
            if story.lines[question].targets()[:1] != [answer] or story.lines[answer].targets():
                yield Fault(story.lines[question].place, f"the first answer must be {answer} and end the chat, else a skipped job hangs")


def named_chats(content):
    story = content.story
    for job, ids in NAMED_IN_CODE.items():
        for chat_id in ids.split():
            chat = story.chats.get(chat_id)
            if not chat or chat.job != job:
                yield Fault(chat.place if chat else Place(story.folder / "story.txt", 1), f"the game needs the chat {chat_id} with the job {job}")


def people(content):
    story = content.story
    ids = [person.id for person in story.people]
    if len(story.pool(WALK_INS)) < 6 or len(story.pool(PEPPERS)) < 3 or not {"character_main", "character_008"} <= set(ids):
        yield Fault(Place(story.folder / "people.txt", 1), "the game needs six walk-ins, three Peppers, character_main and character_008")
    for person in story.people:
        if ids.count(person.id) > 1 or (person.car and person.car not in content.economy.cars):
            yield Fault(person.place, f"{person.id} is there twice, or has a car that does not exist")
    for chat in story.chats.values():
        for who in set(chat.cast) - set(story.roles):
            yield Fault(chat.place, f"{who} is not in people.txt")
        for line in chat.lines.values():
            if line.who in RANDOM_ROLES and line.who not in chat.cast:
                yield Fault(line.place, f"the random role {line.who} must stand in the head of the chat")


def orders(content):
    model, chats = content.model, content.story.chats
    rewarded, loop = content.economy.order_rewards(), model["orders"]["order"]
    for chat in chats.values():
        if chat.id not in rewarded:
            yield Fault(chat.place, f"{chat.id} needs a reward under [orders] in economy/model.toml")
    for chat_id in [*rewarded, *loop]:
        if chat_id not in chats:
            yield model.fault("orders", chat_id, f"there is no chat {chat_id}")
    if not any(chat_id in chats and chats[chat_id].job != "refit" and chat_id != "R_Car_Lumbra2" for chat_id in loop[4:]):
        yield model.fault("orders", "order", "from the fifth on a plain order is needed, else the search for the next one never ends")


RULES = (wording, links, jumps, openings, closings, lines_with_rules, named_chats, people, orders)
