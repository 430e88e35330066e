"""Chats, the people in them and the orders that queue them."""
import re

from chats import (BRANCHES, ENDS, JOBS, KINDS, LOST, MARKS, PEPPERS, PHOTO_KINDS, PLAYER, RANDOM_ROLES, SPOKEN, TRANSLATED,
                   WALK_INS, WAY, WON)
from checks.texts import flaws_of_punctuation
from source import Fault, Place
from texts import AS_ENGLISH

JOBS_ELSEWHERE = {"repair", "refit", "find", "race"}    # the player leaves the chat and ends the job with a button

SAMPLES = {"{car}": "Asahina Yoake GT", "{cash}": "12.50K", "{exp}": "250", "{star}": "5"}
ROOM = {"bubble": (140, 60), "button": (36, 18), "summary": (40, 19)}     # in narrow letters, and in wide ones
WIDE_LETTERS = {"zh", "tw", "ko"}
BRACES = re.compile(r"\{[^{}]*\}|[{}]")
EMOJI = set("🙂😴🤖🔋")                                   # all that the chat has pictures for
MOST_PHOTOS = 4
FEWEST_TALES = 5                  # the latest half rest, so that an order does not tell the same one again soon


def length_of(text, language):
    for mark, sample in SAMPLES.items():
        text = text.replace(mark, sample[:4] if language in WIDE_LETTERS else sample)
    # Korean has blanks and Latin punctuation between its wide letters.
    return round(sum(0.4 if language == "ko" and letter.isascii() else 1 for letter in text))


def faults_of_words(words, holder, filled_marks):
    for mark in MARKS:
        if mark in words.en and mark not in filled_marks:
            yield Fault(words.place, f"nothing fills in {mark} here" + (": say what it is, as '[cash 10% of price]'" if mark == "{cash}" else ""))
    versions = {"en": (words.place, words.en), "zh": (words.place, words.zh)} | words.translations
    for language, (place, text) in versions.items():
        if text == AS_ENGLISH:
            if language == "en":
                yield Fault(place, f"the English itself cannot be '{AS_ENGLISH}'")
            continue
        yield from (Fault(place, f"nothing fills in '{mark}': there are {', '.join(MARKS)}")
                    for mark in BRACES.findall(text) if mark not in MARKS)
        length, limit = length_of(text, language), ROOM[holder][language in WIDE_LETTERS]
        if length > limit:
            yield Fault(place, f"{length} letters, but a {holder} holds {limit}")
        if {letter for letter in text if ord(letter) > 0xFFFF} - EMOJI:
            yield Fault(place, f"the only emoji are {' '.join(sorted(EMOJI))}")
        if text and any(words.en.count(mark) != text.count(mark) for mark in MARKS):
            yield Fault(place, "the two languages fill in different things")
        yield from (Fault(place, flaw) for flaw in flaws_of_punctuation(text, language))


def filled_marks(chat, line):
    marks = {"{exp}"}
    if chat.car or chat.job != "quiz":
        marks.add("{car}")
    if line.sum:
        marks.add("{cash}")
    if (chat.car and chat.car.stars) or (chat.job == "find" and line not in chat.opening()):
        marks.add("{star}")
    return marks


def translations(content):
    if content.is_draft:
        return
    for words in (words for chat in content.story.chats.values() for words in chat.all_words()):
        if not words.zh:
            yield Fault(words.place, "translate these words: the Chinese follows after ' | ', the others stand in languages/")
        elif lacking := [language for language in TRANSLATED if language not in words.translations]:
            yield Fault(words.place, f"these words are missing in languages/: {' '.join(lacking)}")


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
                yield from faults_of_words(line.words, "button" if on_button else "bubble", filled_marks(chat, line))
            if line.tale and (line.tale not in chat.tales or on_button):
                yield Fault(line.place, "no tale has this text, or it would stand on a button")
            if line.kind in SPOKEN | {"picture"} and not line.tale and not line.words.en:
                yield Fault(line.place, "the line says nothing")


def links(content):
    for chat in content.story.chats.values():
        led_to = {chat.first(act) for act in chat.acts}.union(*(line.targets() for line in chat.lines.values()))
        for line in chat.lines.values():
            if line.answer and any(line in act for act in chat.acts.values()):
                yield Fault(line.place, "an answer stands further in than the line that it answers")
            elif line.id not in led_to:
                yield Fault(line.place, "the chat has ended before this line: what is said after the job stands below a line 'after'")
            fitting = [way for way in line.ways() if (way.who == WAY if line.kind in BRANCHES else way.answer)]
            if len(fitting) > 3 or fitting != line.ways():
                yield Fault(line.place, "below a line stand at most three answers, below a branch at most three '-'")
            if "" in line.targets():
                yield Fault(line.place, "a way below this branch leads nowhere")


def faults_of_opening(story, chat, path):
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
    if won and chat.job == "buy" and not payments and not (chat.car and chat.car.yours):
        yield Fault(last.place, "the player gets a car for nothing: add 'me [pay worth]', or 'yours' to the chat's car")
    if "lesson" in story.rule(chat.id) and last.kind in LOST:
        yield Fault(last.place, "the tutorial stops for ever when this chat is refused")
    if sum(line.kind in PHOTO_KINDS for line in path) > MOST_PHOTOS:
        yield Fault(chat.place, f"a chat holds at most {MOST_PHOTOS} photos")


def openings(content):
    """Before the job: every way ends, nobody is paid, and who pays gets something."""
    for chat in content.story.chats.values():
        paths = [*content.story.paths(chat, "start"), *content.story.paths(chat, "stage")]
        for path in paths:
            yield from faults_of_opening(content.story, chat, path)
        endings = {path[-1].kind for path in paths}
        if not endings & WON:
            yield Fault(chat.place, "the chat cannot be won")
        if chat.job == "quiz" and not endings & LOST:
            yield Fault(chat.place, "the quiz cannot be lost")


def cash(content, chat, line):
    """What a payment or bill brings the player. A sum that only the game knows counts as one."""
    factor, base = (line.sum.factor, line.sum.of) if line.sum else (0.1, "price")     # the usual tip
    car = content.economy.cars.get(content.car_ids.get(chat.car.name)) if chat.car else None
    if car and base in ("price", "worth", "market"):
        factor *= car.market_price
    elif car and chat.repairs and base == "work":
        factor *= sum(content.economy.repair_price(operation, car.car_class) for operation in chat.repairs.operations)
    return -factor if line.kind == "pay" and line.who == PLAYER else factor


def brings(content, chat, answer):
    """The bill that it names, if the customer ever pays one, and the payments up to the next choice."""
    payments = [line for line in chat.lines.values() if line.kind == "pay"]
    pays_bill = any(line.sum and line.sum.of == "bill" for line in payments)
    total = cash(content, chat, answer) if pays_bill and answer.sum and answer.sum.use == "bill" else 0
    line = chat.lines.get(answer.next)
    while line and not line.ways():
        if line in payments and not (line.sum and line.sum.of == "bill"):
            total += cash(content, chat, line)
        line = chat.lines.get(line.next)
    return total


def videos(content):
    for chat in content.story.chats.values():
        for line in chat.lines.values():
            plain = [brings(content, chat, way) for way in line.ways() if not way.video and way.kind not in LOST]
            for way in line.ways():
                rewarded_by_game = content.story.rule(way.id)
                if way.video and not rewarded_by_game and brings(content, chat, way) <= max(plain, default=0):
                    yield Fault(way.place, "this answer takes a video, but brings no more than the plain one")


def tales(content):
    for chat in content.story.chats.values():
        places = {tale: words.place for variants in chat.tales.values() for tale, words in variants}
        for key, variants in chat.tales.items():
            told = {tale for tale, _ in variants}
            if chat.job != "quiz" and len(told) < FEWEST_TALES:
                yield Fault(variants[-1][1].place, f"{chat.id} needs {FEWEST_TALES} tales with '{key}', not {len(told)}")
            yield from (Fault(places[tale], f"tale {tale} has no '{key}'") for tale in places if tale not in told)


def closings(content):
    for chat in content.story.chats.values():
        for path in content.story.paths(chat, "after"):
            yield from (Fault(line.place, "after the job lines only talk and pay") for line in path if line.kind in ENDS)
            if chat.job in JOBS_ELSEWHERE and path[0].who != PLAYER:
                yield Fault(path[0].place, "the first line after the job is the player's button")


def named_by_the_game(content):
    story = content.story
    for name, (place, rule) in story.rules.items():
        if name in story.chats:
            if rule & set(JOBS) - {story.chats[name].job}:
                yield Fault(story.chats[name].place, f"{name} does not fit its rule '{' '.join(sorted(rule))}' at {place}")
            continue
        line = story.lines.get(name)
        if not line:
            yield Fault(place, f"the game names {name}, but it is missing")
        elif line.kind not in (rule & set(KINDS) or SPOKEN) or ("choice" in rule and not line.answer):
            yield Fault(line.place, f"{name} does not fit its rule '{' '.join(sorted(rule))}' at {place}")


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
            yield Fault(chat.place, f"when does {chat.id} come? A story says it in its head, as 'comes: at level 3'; "
                                    "an everyday order needs a reward under [orders] in economy/model.toml")
    for chat_id in [*rewarded, *loop]:
        if chat_id not in chats:
            yield model.fault("orders", chat_id, f"there is no chat {chat_id}")
    for chat_id in model["orders"]["loop"]:
        if chat_id not in loop and "called" not in content.story.rule(chat_id):
            yield model.fault("orders", "order", f"{chat_id} is missing here, so it never comes")
    if not any(chat_id in chats and chats[chat_id].job != "refit" and chat_id != "R_Car_Lumbra2" for chat_id in loop[4:]):
        yield model.fault("orders", "order", "from the fifth on a plain order is needed, else the search for the next one never ends")


RULES = (wording, translations, links, openings, videos, tales, closings, named_by_the_game, people, orders)
