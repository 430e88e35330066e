"""Reads the chats and people of story/. story/README.md describes the format."""
import re
from collections import defaultdict
from dataclasses import dataclass, field

from orders import HEAD_LINES, SUM_MARKS, Arrival, CarWords, OrderCar, Repairs, read_sum, read_wish
from source import Fault, Place, Unreadable, filled_lines
from texts import AS_ENGLISH

SHEETS = {"loop.txt": "循环对话", "story.txt": "故事对话", "quiz.txt": "问答对话"}
JOBS = {"repair": "[整备]", "refit": "[改装]", "buy": "[买车]", "find": "[找车]", "sell": "[卖车]",
        "quiz": "[问答]", "bargain": "[行情]", "race": "[比赛]"}
KINDS = {"say": "对话", "photo": "车辆图片", "turn": "车辆3D展示", "picture": "指定图片", "list": "检测列表",
         "toss": "展示选项", "refit?": "改装结果判定", "score?": "检查积分", "pay": "顾客红包",
         "accept": "接受", "refuse": "拒绝", "right": "正确答案", "wrong": "错误答案"}
MARKS = {"{car}": "[车名替换]", "{cash}": "[Cash替换]", "{exp}": "[经验替换]", "{star}": "[星级替换]"}
PHOTO_KINDS = ("photo", "turn")
TRANSLATED = ("tw", "ko", "fr", "de", "es", "pt")     # each has a file in languages/
WON, LOST = {"accept", "right"}, {"refuse", "wrong"}
ENDS = WON | LOST
SPOKEN = ENDS | {"say"}
BRANCHES = {"toss", "refit?", "score?"}               # unseen: the game picks one of the ways below
PLAYER, WAY = "me", "-"
RANDOM_ROLES = {"x": "character_x", "x1": "character_x1", "pepper": "character_006"}
WALK_INS, PEPPERS = "1", "2"                          # the pools from which the game casts the random roles

# The acts of a chat -> first number of the line ids that the writer leaves open
ACTS = {"start": 10, "stage": 15, "after": 20, "aside": 30}


@dataclass
class Person:
    place: Place
    short_name: str
    id: str
    sex: str
    pool: str
    car: str
    about: str


@dataclass
class Words:
    """A text in English and Chinese, and its translations."""
    place: Place
    en: str
    zh: str
    translations: dict = field(default_factory=dict)                # language -> its place and text

    @staticmethod
    def read(place, text):
        english, _, chinese = text.partition(" | ")
        return Words(place, english.strip(), chinese.strip())

    def in_language(self, language):
        text = self.zh if language == "zh" else self.translations.get(language, (None, ""))[1]
        return self.en if text in ("", AS_ENGLISH) else text


class Line:
    """A line of a chat, an answer of the player, or one of the ways below a branch."""

    def __init__(self, place, who, marks="", text="", answer=False, video=False):
        self.place, self.who, self.answer, self.video = place, who, answer, video
        self.tale = text[1:] if text.startswith("~") else ""        # the text comes from the tales of the chat
        self.words = Words.read(place, "" if self.tale else text)
        self.id, self.kind = None, "say"
        self.sum = None                                             # what it pays, or writes for {cash}
        self.wish = None                                            # the part that the customer asks for
        self.shown_car = None                                       # of a photo; the order's own when it is None
        self.may_skip = False                                       # a video may do the job
        self.children = []                                          # what stands below it, further in
        self.next = ""                                              # id of the line that follows by itself
        self._read_marks(marks)

    def _read_marks(self, text):
        """A number, a kind and one detail, each of which may be missing."""
        number = re.match(r"\d+_\d+\b", text)
        self.id = number and number[0]
        words = text[number.end() if number else 0:].split()
        if words and words[0] in KINDS:
            self.kind = words.pop(0)
        detail = " ".join(words)
        if self.kind == "pay":
            self.sum = read_sum(self.place, "pay", detail)
        elif self.kind in PHOTO_KINDS and detail:
            self.shown_car = CarWords(self.place, *map(str.strip, detail.split(",", 1)))
        elif words and words[0] in SUM_MARKS:
            self.sum = read_sum(self.place, words[0], " ".join(words[1:]))
        elif words and words[0] == "wish":
            self.wish = read_wish(self.place, " ".join(words[1:]))
        elif words and words[0] == "pay":
            raise Unreadable(self.place, "only a line of its own pays: 'milo [pay 500]'")
        elif detail == "skip":
            self.may_skip = True
        elif detail:
            raise Unreadable(self.place, f"'{detail}' is no mark: there are {', '.join(KINDS)}, cash, bill, wish and skip")

    def ways(self):
        """The answers or ways among which the player or the game chooses after this line."""
        return [] if self.answer else self.children

    def targets(self):
        """Ids of the lines that can come next."""
        if self.ways():
            return [way.id if way.answer else way.next for way in self.ways()]
        return [self.next] if self.next else []


def all_lines(block):
    """With those that stand further in."""
    for line in block:
        yield line
        yield from all_lines(line.children)


@dataclass
class Chat:
    place: Place
    sheet: str
    id: str
    job: str
    cast: list
    summary: Words = None
    car: OrderCar = None
    repairs: Repairs = None
    comes: Arrival = None
    acts: dict = field(default_factory=lambda: {"start": []})
    lines: dict = field(default_factory=dict)
    tales: dict = field(default_factory=lambda: defaultdict(list))  # key -> [(tag of the tale, words)]

    def all_words(self):
        """Whatever a player reads of it."""
        spoken = [line.words for line in self.lines.values() if line.kind != "picture"]
        told = [words for tales in self.tales.values() for _, words in tales]
        return [words for words in (self.summary, *spoken, *told) if words and words.en]

    def has_car(self):
        """Whether its order holds a car from the start, and not only the name of one to find."""
        if self.job in ("quiz", "bargain"):
            return bool(self.car)
        shows_one = any(line.kind in PHOTO_KINDS for line in self.opening())
        return self.job != "find" or bool(self.car and (shows_one or self.car.colour or self.car.stars))

    def opening(self):
        """All lines before the job."""
        return [*all_lines(self.acts["start"])]

    def first(self, act):
        return self.acts[act][0].id if self.acts.get(act) else ""


class Linker:
    """Gives every line of a chat its id and its next line."""

    def __init__(self, chat, faults):
        self.chat, self.faults = chat, faults

    def link(self):
        for act, block in self.chat.acts.items():
            self._name(block, ACTS[act], 0)
        for block in self.chat.acts.values():
            self._follow(block, "")

    def _name(self, block, act_number, count):
        for line in block:
            if line.who != WAY:
                count += not line.id
                whole_id = f"{self.chat.id}_{line.id or f'{act_number}_{count}'}"
                if whole_id in self.chat.lines:
                    self.faults.append(Fault(line.place, f"{whole_id} is there twice"))
                line.id = whole_id
                self.chat.lines[whole_id] = line
            count = self._name(line.children, act_number, count)
        return count

    def _follow(self, block, otherwise):
        for index, line in enumerate(block):
            if line.answer or line.who == WAY:                      # its neighbours are other ways, not what comes next
                after = otherwise
                following = line.children[0].id if line.children else after
            else:
                after = following = block[index + 1].id if block[index + 1:] else otherwise
            line.next = "" if line.kind in ENDS else following
            self._follow(line.children, after)


class Story:
    def __init__(self, folder):
        self.folder, self.faults, self.chats = folder, [], {}
        self.people = [self._read_person(place, row) for place, row in filled_lines(folder / "people.txt")]
        self.roles = {person.short_name: person.id for person in self.people if person.short_name != "-"} | RANDOM_ROLES
        for file, sheet in SHEETS.items():
            self._read_chats(folder / file, sheet)
        for chat in self.chats.values():
            Linker(chat, self.faults).link()
        self.lines = {line.id: line for chat in self.chats.values() for line in chat.lines.values()}
        self.rules = self._read_rules()
        for language in TRANSLATED:
            self._read_translation(language)

    def rule(self, name):
        """What rules.txt says about a line or a chat."""
        return self.rules[name][1] if name in self.rules else set()

    def pool(self, number):
        return [person for person in self.people if person.pool == number]

    def paths(self, chat, act):
        """Every way through an act, as lists of lines."""
        unfinished = [[self.lines[chat.first(act)]]] if chat.first(act) in self.lines else []
        while unfinished:
            path = unfinished.pop()
            if onward := path[-1].targets():
                unfinished += [[*path, self.lines[target]] for target in onward if target in self.lines]
            else:
                yield path

    def _read_person(self, place, row):
        cells = [cell.strip() for cell in row.split("|")]
        if len(cells) != 6:
            raise Unreadable(place, "a person has six cells: short name, id, sex, pool, car, who they are")
        return Person(place, *cells)

    def _read_chats(self, path, sheet):
        chat = None
        for place, row in filled_lines(path):
            text = row.strip()
            if text.startswith("==") or not chat:
                chat = self._begin_chat(place, text, sheet)
                tale_tag, open_blocks = None, [(-1, chat.acts["start"])]
            elif not chat.summary:
                chat.summary = Words.read(place, text)
            elif not chat.acts["start"] and (head := re.fullmatch(rf"({'|'.join(HEAD_LINES)}): (.+)", text)):
                if getattr(chat, head[1]):
                    raise Unreadable(place, f"the chat has two lines '{head[1]}'")
                setattr(chat, head[1], HEAD_LINES[head[1]](place, head[2]))
            elif text in ACTS:
                open_blocks = [(-1, chat.acts.setdefault(text, []))]
            elif text.startswith("~"):
                tale_tag = text[1:]
            elif tale_tag:
                key, _, words = text.partition(": ")
                chat.tales[key].append((tale_tag, Words.read(place, words)))
            else:
                depth, line = len(row) - len(row.lstrip()), self._read_line(place, text)
                while open_blocks[-1][0] >= depth:
                    open_blocks.pop()
                open_blocks[-1][1].append(line)
                open_blocks.append((depth, line.children))

    def _begin_chat(self, place, text, sheet):
        head = re.fullmatch(r"== (\S+) (\w+): (.+)", text)
        if not head or head[2] not in JOBS:
            raise Unreadable(place, f"a chat begins with '== id job: people'; the jobs are {', '.join(JOBS)}")
        if head[1] in self.chats:
            self.faults.append(Fault(place, f"{head[1]} already stands at {self.chats[head[1]].place}"))
        self.chats[head[1]] = Chat(place, sheet, head[1], head[2], head[3].split())
        return self.chats[head[1]]

    def _read_line(self, place, text):
        if text == WAY:
            return Line(place, WAY)
        if answer := re.fullmatch(r"([>*])(?: \[(.+?)\])? (.+)", text):
            return Line(place, PLAYER, answer[2] or "", answer[3], answer=True, video=answer[1] == "*")
        speech = re.fullmatch(r"(\w+)(?: \[(.+?)\])?(?:: (.*))?", text)
        if not speech or speech[1] not in self.roles:
            raise Unreadable(place, "expected 'who [marks]: text' with somebody of people.txt, or, in a chat's head, "
                                    f"one of {', '.join(HEAD_LINES)}")
        return Line(place, speech[1], speech[2] or "", speech[3] or "")

    def _read_translation(self, language):
        """Its rows name their lines by the English words, so a line that was rewritten loses its translations."""
        words_of_chat = []
        for place, row in filled_lines(self.folder / "languages" / f"{language}.txt"):
            if row.startswith("=="):
                chat = self.chats.get(row.removeprefix("==").strip())
                words_of_chat = chat.all_words() if chat else []
                continue
            english, _, text = (part.strip() for part in row.partition(" | "))
            meant = [words for words in words_of_chat if words.en == english]
            if not meant or not text:
                self.faults.append(Fault(place, "expected 'a line of this chat in English | its translation'"))
            for words in meant:
                words.translations[language] = (place, text)

    def _read_rules(self):
        """Id of a line or chat -> place in rules.txt and the words that it says about it."""
        rules = {}
        for place, row in filled_lines(self.folder / "rules.txt"):
            words, _, lists = row.partition(":")
            for chat, *endings in (chat_list.split() for chat_list in lists.split(";") if chat_list.strip()):
                for name in [f"{chat}_{ending}" for ending in endings] or [chat]:
                    rules.setdefault(name, (place, set()))[1].update(words.split())
        return rules
