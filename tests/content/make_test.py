"""Breaks a copy of content/ in one place at a time and expects the fault, with its file and line."""
import csv
import io
import re
import shutil
import subprocess
import sys
import tempfile
import unittest
from pathlib import Path

CONTENT = Path(__file__).resolve().parents[2] / "content"
sys.path.insert(0, str(CONTENT / "scripts"))

from checks.rewards import GIVEN
from content import Content
from economy import CASH, COINS, PAINT
from line_breaks import BREAK, LineBreaks
from make import make, write
from texts import Texts

# File, a pattern whose group is replaced, what takes its place, words of the message. The fault must name the changed line.
# Whatever a designer or writer may change stands in no pattern.
BREAKAGES = [
    ("economy/model.toml", r"^first = (\S+)", "= 1", "Invalid value"),
    ("economy/model.toml", r'^order = \[\[\d+, "([^"]+)', "配件 1 99999", "names no part"),
    ("economy/model.toml", r'^order = \[\[\d+, "([^"]+)', "配件 1 70101", "names no part that can be fitted"),
    ("economy/model.toml", r'^order = \[\[\d+, "([^"]+)', "车辆 1 1036000", "names no king car"),
    ("economy/model.toml", r'^order = \[\[\d+, "([^"]+)', "金帀 15", "cannot be given here"),
    ("economy/model.toml", r'^order = \[\[\d+, "([^"]+)', "车辆解锁 1 1004000", "cannot be given here"),
    ("economy/model.toml", r'^prizes = \["([^"]+)', "钱 3000", "cannot be given here"),
    ("economy/model.toml", r'^prizes = \["([^"]+)', "解锁车辆 1 1001000", "is of no use"),
    ("economy/model.toml", r'^prizes = \["([^"]+)', "五星保底卡 1 1017000", "who haven't unlocked that car"),
    ("economy/model.toml", r"^\[parts\].*?^(first) = ", "frist", "[parts] lacks 'first'; what comes nearest is 'frist'"),
    ("economy/model.toml", r"^growth = (\S+)", '"1.75"', "needs a number without quotes, not '1.75'"),
    ("economy/model.toml", r"^growth = (\S+)", '"much"', "a value the wrong kind"),
    ("economy/model.toml", r'^lists = .*?("\w+")', "10001", "expected an id in quotes, not 10001"),
    ("economy/model.toml", r'^lists = .*?("\w+")', '""', "expected an id in quotes, not ''"),
    ("economy/model.toml", r'^lists = .*?("\w+")', '"10099"', "no repair list 10099"),
    ("economy/model.toml", r'^\[kinds\].*?\[("\w+")', "1043000", "expected an id in quotes, not 1043000"),
    ("economy/model.toml", r'^\[kinds\].*?\[("\w+")', '"1043001"', "there is no car 1043001"),
    ("economy/model.toml", r'^score = \{ \w+ = \[("\w+")', '"加诉"', "not 加诉"),
    ("economy/model.toml", r'^score = \{ \w+ = \[("\w+")', "7", "not 7"),
    ("economy/model.toml", r'^"(操控)" = ', "控操", "unknown or missing"),
    ("economy/model.toml", r"^prices = ([^\n]+)", "{ 60001 = 1 }", "the tuning lesson loses the part"),
    ("economy/model.toml", r"^prices = ([^\n]+)", "{ 60099 = 4600 }", "there is no part or group 60099"),
    ("economy/model.toml", r"^loop = .*?R_Modify_car = (\d+)", "1", "at level 1 R_Modify_car pays 1,"),
    ("economy/model.toml", r"^suspension = (\S+)", "9", "the suspension costs"),
    ("economy/model.toml", r"^share = \{ \w+ = ([\d.]+)", "9", "would pay the player"),
    ("economy/model.toml", r"^offline = ([^\n]+?\])", "[0.01, 0.00001]", "less than level"),
    ("economy/model.toml", r'"广告", \d+, "\w+", \d+, \d+, "(\w+)"', "不限购", "prints money"),
    ("economy/model.toml", r'"车辆特惠包", "USD", ([\d.]+)', "9999.99", "but its price buys"),
    ("economy/model.toml", r'"giftpack_003_01"(?:, [^,\]]+){7}([^\]]*)', ', "倍数", 99999', "claims 99999% value"),
    ("economy/model.toml", r'("moneypack_001", )', "", "wrong length"),
    ("economy/model.toml", r'"moneypack_001"(, )', ', "金币", ', "words in place of a number"),
    ("economy/model.toml", r'^"累积收车数量" = \[\[\d+(, \d+)', ", 4, 1", "wrong length"),
    ("economy/model.toml", r'^order = \["(\w+)', "Q_nobody", "no chat Q_nobody"),
    ("economy/model.toml", r'^order = (\["[^\n]+)', '["R_Car_order"]', "R_Fix_wash is missing here, so it never comes"),
    ("economy/model.toml", r'^\[coin_cars\].*?^cars = \["\w+"(, )', ', "1032000", ', "would have to wait"),
    ("economy/model.toml", r"^reward = (\S+)", "-0.2", "levels.reward cannot be -0.2"),
    ("economy/model.toml", r"^laps   = (\d+)", "0", "race.laps cannot be 0"),
    ("economy/model.toml", r"^laps   = (\d+)", "true", "race.laps cannot be true"),
    ("economy/model.toml", r"^laps   = (\d+)", "[2, 3]", "one value, not a list"),
    ("economy/model.toml", r"^top_span = (\d+)", "5400000000", "levels.top_span cannot be 5400000000"),
    ("economy/model.toml", r'^"展厅" = \[.+?\], \[\d+, [\d.]+, (\d+)', "3.5", "needs a whole number, without a point, not 3.5"),
    ("economy/model.toml", r'^"展厅" = \[.+?\], \[(\d+)', "4.0", "needs a whole number, without a point, not 4.0"),
    ("economy/model.toml", r'^\w+ = \["gem", (\d+)', "26.5", "needs a whole number, without a point, not 26.5"),
    ("economy/model.toml", r'^km .*?\[(\d+)', "160000.5", "needs a whole number, without a point, not 160000.5"),
    ("economy/model.toml", r'"金币", (\d+), "礼包"', "60.5", "no part of a coin"),
    ("economy/model.toml", r'"giftpack_003_03", "\w+", "USD", [\d.]+, "礼包", (\d+)', '"1"', "needs a number without quotes, not '1'"),
    ("economy/model.toml", r"^sold  = .*?^  .*?^  \[(\d+)", "252.5", "needs a whole number"),
    ("economy/model.toml", r'^"展厅" = \[.+?\], \[\d+, [\d.]+, (\d+)', "0", "a place costs cash and coins"),
    ("economy/model.toml", r'^"出售" = [^\n]*, ([\d.]+), \d+\]\]', "99999", "slots.出售 leads to"),
    ("economy/model.toml", r'^1036000_100 = \["blend", \d+, ([\d.]+)', "99999", "but the game reads numbers up to 2,147,483,647"),
    ("economy/model.toml", r"^reward = (\S+)", "999999", "levels.reward leads to"),
    ("economy/model.toml", r"^lv1 +=  *\[([\d.]+)", "999999999", "value.lv1 cannot be 999999999"),
    ("economy/model.toml", r"^slope += (\S+)", "2.35", "price.slope makes car"),
    ("economy/model.toml", r"^bend += (\S+)", "2.145", "price.bend makes car"),
    ("economy/model.toml", r'^groups = \{ \w+ = \["[^"]+", "[^"]+", \d+, (\d+)', "2000000000", "has room for 99 parts"),
    ("economy/model.toml", r'"100 金币 (\d+)', "99999999999", "leads to 99,999,999,999"),
    ("economy/model.toml", r'"(100) 金币 \d+', "99999999999", "leads to 99,999,999,999"),
    ("economy/model.toml", r"^cars = [^\n]+?:gem:(\d+)", "99999999999", "a price in whole coins"),
    ("economy/model.toml", r'^\[tasks\].*?^rows = \[\["\w+", (\d+)', "0", "tasks.rows cannot be 0"),
    ("economy/model.toml", r"^unlock = \[[^\n]*?(\d+)\]", "99", "race.unlock cannot be 99: the levels are 1 to"),
    ("economy/model.toml", r'^"加油站活动" = \[(\d+)', "99", "加油站活动 cannot be 99: the levels are 1 to"),
    ("economy/model.toml", r'^"展厅" = \[.+?\], \[(\d+)', "99", "slots.展厅 cannot be 99: the levels are 1 to"),
    ("economy/model.toml", r'^\w+ = \["level", (\d+)', "99", "promised at level 99, but"),
    ("economy/model.toml", r"^\[\[ladder\]\].*?^\[\[ladder\]\].*?^cars = ([^\n]+)", "[]", "chapter 2 needs a car without a lock"),
    ("economy/model.toml", r'^\[\[ladder\]\].*?^\[\[ladder\]\].*?^class = "(\w+)', "E", "the classes of cars are D, C"),
    ("economy/model.toml", r'^cars = [^\n]+?:gem:(\d+)', "20.5", "a price in whole coins"),
    ("economy/model.toml", r'^window = \[("[^"]+")', "2020-01-01", "cannot be 2020-01-01"),
    ("economy/model.toml", r"^\[\[ladder\]\].*?^cars = .*?()\]", ', "1099000"', "1099000 is not in cars/roster.toml"),
    ("economy/model.toml", r"^\[\[ladder\]\].*?^cars = .*?()\]", ', "1032000"', "1032000 needs the name of its chapter"),
    ("economy/model.toml", r"^fixed = \{.*?1026000 = (\d+)", "10000", "make the slope smaller"),
    ("economy/model.toml", r'^1042000 = \["SSS", \d+, (\d+)', "15", "needs the chapter 13 or 14"),
    ("economy/model.toml", r'^1042000 = \["SSS", \d+, (\d+)', "13", "for itself"),
    ("economy/model.toml", r'^1036000_100 = \["blend", (\d+)', "4", "takes 5 cars"),
    ("economy/model.toml", r"^orders = \[\[(\d+)", "90", "must make 100"),
    ("economy/model.toml", r"^broken = \[\d+(,)", "", "a comma is missing before this"),
    ("economy/model.toml", r"^broken = .*?()\]", ", 10", "one entry for each level"),
    ("economy/model.toml", r'^rivals = \["(\w+)', "1099000", "a rival is a car and its paint"),
    ("cars/roster.toml", r'"([0-9A-F]{6})"', "78AADZ", "hexadecimal"),
    ("cars/roster.toml", r"^colours = \{()", ' "no colour" = "78AADA",', "txt_colour_no_colour is missing"),
    ("cars/parts.toml", r'^30001 = \["([^"]+)', "no colour", "txt_colour_no_colour is missing"),
    ("cars/parts.toml", r"^\[engine_sounds\].*?^(\w+) = ", "flat", "lack res/engine_sound/flat/high_off.ogg"),
    ("story/story.txt", r"\[1_9( picture)\]", "", "does not fit its rule"),
    ("story/story.txt", r"^car: CAR(), COLOUR", "s", "did you mean CAR?"),
    ("story/story.txt", r"^car: CAR, (COLOUR)", "no colour", "but not in no colour"),
    ("story/story.txt", r"^car: (CAR, COLOUR)\n", "CONCEPT", "only a race can be about"),
    ("story/story.txt", r"^repairs: (foam, wash)\nfinch", "list 10099", "no repair list 10099"),
    ("story/story.txt", r"60 s after (S_test_find)", "S_Nobody", "no such chat"),
    ("story/story.txt", r"^comes: at level (\d)\ncar: CAR, ", "1", "never reaches it"),
    ("story/story.txt", r"(, 60 s after S_test_find)", "", "nothing brings S_test_repair"),
    ("story/story.txt", r"\[accept (bill 5,000)\]", "pay 100", "only a line of its own pays"),
    ("story/story.txt", r"^finch \[pay (bill)\]", "sale", "only a sell order"),
    ("story/story.txt", r"accept bill (10,000)", "5,000", "takes a video, but brings no more"),
    ("story/story.txt", r"wish part (PAINT)", "FOR_COINS", "must cost cash"),
    ("story/story.txt", r"wish part (PAINT)", "30099", "no tuning part 30099"),
    ("story/story.txt", r"accept wish (engine)\] Only", "bumper sticker", "nobody can wish for 'bumper sticker'"),
    ("story/story.txt", r"^car: (CAR)\nfinch: And", "any", "does not offer every such car"),
    ("story/story.txt", r"^car: CAR()\nfinch: And", ", part 70101", "no tuning part 70101"),
    ("story/story.txt", r"^finch \[pay (100)% of", "50", "takes the car and does not pay it"),
    ("story/story.txt", r"( \[cash 10% of price\]) Sure\. \{cash\} for delivery", "", "nothing fills in {cash}"),
    ("story/story.txt", r"> \[refuse\] (I have none)", "I have none, and this is far too long for a key", "a button holds 36"),
    ("story/story.txt", r"我想要一辆(\{car\})", "{cra}", "nothing fills in '{cra}'"),
    ("story/story.txt", r"^(  )> \[accept bill", "", "an answer stands further in"),
    ("story/story.txt", r"^(after\n)me: Squeaky clean\.", "", "the chat has ended before this line"),
    ("story/loop.txt", r"^~\w+\n(\w+): ", "wha", "needs 5 tales with 'wha', not 1"),
    ("story/loop.txt", r"^== [^\n]+\n([^\n|]+) \|", "=", "the English itself cannot be '='"),
    ("story/languages/de.txt", r"^\w[^\n|]+ \| ([^\n]+)", "Ein {auto}.", "nothing fills in '{auto}'"),
    ("story/languages/de.txt", r"^(\w[^\n|]+) \| ", "Nobody says this.", "a line of this chat in English"),
    ("story/languages/de.txt", r"^\w[^\n|]+ \| ([^\n]+)", "Die Haube.", "'Haube' is called 'Motorhaube'"),
    ("story/languages/fr.txt", r"^\w[^\n|]+ \| ([^\n]+)", "Vite!", "put a blank before !"),
    ("story/people.txt", r"(character_\w+)", "character_nobody", "txt_role_name_character_nobody is missing"),
    ("texts/events.txt", r"^fr: ([^\n]+)", "«Vite»", "quote with « »"),
    ("texts/README.md", r"^\| bonnet (?:[^|\n]+\|){9} (\w+)", "capota", "says 'capota', but txt_refit_tyoe_cover says"),
    ("texts/dormant.txt", r"^de: ([^\n]+)", "Riecht {7} neu", "placeholders"),
    ("texts/dormant.txt", r"^de: ([^\n]+)", "Riecht {car} neu", "only numbers stand in braces"),
    ("texts/dormant.txt", r"^room: [^\n]+\n(?:\w[^\n]+\n)*?de: ([^\n]+)", "Riecht noch neu " * 99, "too long"),
    ("texts/yard.txt", r"^en: ([^\n]+)", "=", "the English itself cannot be '='"),
    ("texts/yard.txt", r"^((?:ui|txt)_\w+)$", "ui_horn_title", "already stands"),
]


class MakeTest(unittest.TestCase):
    def setUp(self):
        self.scratch = Path(self.enterContext(tempfile.TemporaryDirectory()))
        self.sources = Path(shutil.copytree(CONTENT, self.scratch / "content"))

    def run_make(self):
        command = [sys.executable, "-B", CONTENT / "scripts/make.py", self.scratch / "out", "--sources", self.sources]
        return subprocess.run(command, capture_output=True, encoding="utf-8")

    def test_each_breakage_is_found_at_its_line(self):
        fill_in = self.add_chats_to_break()
        self.assertEqual(make(self.sources, is_draft=True, only_check=True)[0], [])
        for file, pattern, new, message in BREAKAGES:
            with self.subTest(new=new, message=message):
                path = self.sources / file
                text = path.read_text("utf-8")
                start, end = re.search(fill_in(pattern), text, re.M | re.S).span(1)
                path.write_text(text[:start] + fill_in(new) + text[end:], "utf-8")
                faults, files = make(self.sources, is_draft=True)
                path.write_text(text, "utf-8")
                place = path, text.count("\n", 0, start) + 1
                self.assertIn(place, [fault.place for fault in faults if fill_in(message) in fault.text], faults)
                self.assertFalse(files)

    def add_chats_to_break(self):
        """What stands in capitals there depends on today's cars and parts."""
        content = Content(self.sources)
        paints = [part for part in content.economy.parts if part.group == PAINT and part.is_tuning_part]
        words = {"CAR": content.texts.english("txt_name_car_1001000"), "CONCEPT": content.texts.english("txt_name_car_1036000"),
                 "COLOUR": next(iter(content.roster["1001000"]["colours"])),
                 "PAINT": next(part.id for part in paints if part.currency == CASH),
                 "FOR_COINS": next(part.id for part in paints if part.currency == COINS)}

        def fill_in(text):
            return re.sub(r"\b[A-Z_]{3,}\b", lambda word: words.get(word[0], word[0]), text)

        with (self.sources / "story/story.txt").open("a", encoding="utf-8") as story:
            story.write("\n" + fill_in((Path(__file__).parent / "story.txt").read_text("utf-8")))
        return fill_in

    def test_a_fault_fails_the_program_and_nothing_is_written(self):
        (self.sources / "texts/new.txt").write_text("ui_new\nen: New\n", "utf-8")
        result = self.run_make()
        self.assertEqual(result.returncode, 1)
        self.assertIn("new.txt:1: error: ui_new lacks: zh tw", result.stderr)
        self.assertFalse((self.scratch / "out").exists())

    def test_what_is_no_longer_made_goes_and_what_is_the_same_keeps_its_date(self):
        sheets = "_GLD/Kestovan - {}.csv".format
        write({sheets("same"): "1", sheets("renamed"): "1", sheets("changed"): "1", "language_xx.txt": "1"}, self.scratch / "out")
        (self.scratch / "out/commit.txt").write_text("of another build step")
        same = self.scratch / "out" / sheets("same")
        date = same.stat().st_mtime_ns
        write({sheets("same"): "1", sheets("new"): "1", sheets("changed"): "2"}, self.scratch / "out")
        there = {str(path.relative_to(self.scratch / "out")): path.read_text() for path in self.scratch.glob("out/**/*.*")}
        self.assertEqual(there, {sheets("same"): "1", sheets("new"): "1", sheets("changed"): "2", "commit.txt": "of another build step"})
        self.assertEqual(same.stat().st_mtime_ns, date)

    def test_speeds_and_seconds_keep_their_fractions(self):
        model = self.sources / "economy/model.toml"
        text = re.sub(r"^(extra_speed = \[)[^,]+", r"\1-40.5", model.read_text("utf-8"), flags=re.M)
        model.write_text(re.sub(r'^("氮气" = ).+', r"\1[2, 3]", text, flags=re.M), "utf-8")
        faults, files = make(self.sources)
        self.assertEqual(faults, [])
        self.assertIn(",-40.5,", files["_GLD/Kestovan - 比赛关卡表.csv"])
        cars = csv.DictReader(io.StringIO(files["_GLD/Kestovan - 车辆基础配置.csv"]))
        self.assertIn("2.5", {car["氮气"] for car in cars})

    def test_a_text_in_a_new_file_reaches_the_language_files(self):
        (self.sources / "texts/new.txt").write_text(
            "ui_new_{1..2}\nroom: C30 400\nen: Go <b>{0}</b>\nfr: Vas-y <b>{0}</b> !\nzh tw ja ko ru it de es pt: =\n", "utf-8")
        self.assertEqual(self.run_make().stderr, "")
        self.assertIn("ui_new_2 = VAS-Y <b>{0}</b>\u00a0!\n", (self.scratch / "out/language_fr.txt").read_text("utf-8"))
        self.assertIn("ui_new_1 = GO <b>{0}</b>\n", (self.scratch / "out/language_ja.txt").read_text("utf-8"))

    def test_a_chat_may_say_the_same_as_in_english(self):
        english = (self.sources / "story/loop.txt").read_text("utf-8")
        french = (self.sources / "story/languages/fr.txt").read_text("utf-8")
        words = next(words for words in re.findall(r"^(\w[^\n|]+) \| ", french, re.M) if f"{words} | " in english)
        for file, text in (("loop.txt", english), ("languages/fr.txt", french)):
            (self.sources / "story" / file).write_text(re.sub(rf"({re.escape(words)} \|) .*", r"\1 =", text), "utf-8")
        faults, files = make(self.sources)
        self.assertEqual(faults, [])
        for ending in ("", "_fr"):
            self.assertIn(words, files[f"_GLD/Kestovan - 循环对话{ending}.csv"])

    def test_no_line_ends_inside_a_word(self):
        breaks = LineBreaks(Texts(CONTENT / "texts"))
        for language, word, text in (("zh", "车行", "车行转让！不含车，含皮皮。"), ("zh", "出租车", "给买家叫辆出租车，省30分钟。"),
                                     ("zh", f"说了{BREAK}“拜托”", "它发动不了。我用四种语言说了“拜托”。"),
                                     ("tw", "閃閃發光", "凹了一塊還閃閃發光。買它。"),
                                     ("tw", "30分鐘", "幫買家叫輛計程車，省30分鐘。"),
                                     ("ja", "かぶった", "帽子をかぶったまま乗れる。3つ重ねても。"),
                                     ("ja", "もどらない", "手付金はもどらないよ。無料のコーヒーもね。"),
                                     ("ja", f"。{BREAK}たぶん", "どの家にも1台あった。たぶん今もある。")):
            with self.subTest(text):
                marked = breaks.mark(text, language)
                self.assertIn(word, marked)
                self.assertGreater(marked.count(BREAK), 1)

    def test_the_example_for_writers_is_a_real_chat(self):
        page = (CONTENT / "story/README.md").read_text("utf-8")
        self.assertIn(page.split("```\n")[1], (CONTENT / "story/story.txt").read_text("utf-8"))

    def test_the_page_for_designers_has_every_reward_and_its_tables(self):
        section = (CONTENT / "economy/README.md").read_text("utf-8").partition("## Rewards\n")[2].partition("\n## ")[0]
        told = {word: tables.split(", ") for word, tables in re.findall(r"^\| (\w+) \| .+ \| ([a-z., ]+) \|$", section, re.M)}
        words = {word for words in GIVEN.values() for word in words}
        self.assertEqual(told, {word: [table for table in GIVEN if word in GIVEN[table]] for word in words})

    def test_every_jump_of_the_dialog_sheets_has_a_line(self):
        _, files = make(self.sources)
        for ending in ("", "_en", "_zht", "_ko", "_fr", "_de", "_es", "_pt"):
            rows = [row for name in ("循环对话", "故事对话", "问答对话")
                    for row in csv.DictReader(io.StringIO(files[f"_GLD/Kestovan - {name}{ending}.csv"]))]
            targets = {row[title] for row in rows for title in ("选项1跳转id", "选项2跳转id", "选项3跳转id", "内容Key")}
            self.assertGreater(len(targets), 500)
            self.assertEqual(targets - {row["对话id"] for row in rows}, {""})

    def test_no_line_ends_before_a_french_mark_after_a_lone_russian_letter_or_between_a_number_and_its_word(self):
        (self.sources / "texts/new.txt").write_text("""\
ui_new_1
en: "{0}": rule 31: a 5 star car in {1} min {2} s!
fr: « {0} » : règle 31 : une voiture 5 étoiles en {1} min {2} s !
zh tw ja ko ru it de es pt: =

ui_new_2
en: : With what? Five stars — to the showroom.
fr: : Avec quoi ?
ru: : С чего бы это? Пять звёзд — в шоурум.
ko: : 차 한 대!
zh tw ja it de es pt: =
""", "utf-8")
        faults, files = make(self.sources)
        self.assertEqual(faults, [])
        french, russian = files["language_fr.txt"], files["language_ru.txt"]
        for text in (french, files["_GLD/Kestovan - 故事对话_fr.csv"]):
            self.assertNotRegex(text, "« |(?<!=) [!?:;»]")
        self.assertIn("= «\u00a0{0}\u00a0»\u00a0: règle\u00a031\u00a0: une voiture 5\u00a0étoiles en {1}\u00a0min\u00a0{2}\u00a0s\u00a0!", french)
        self.assertIn("= \u00a0: Avec quoi\u00a0?", french)
        self.assertIn("= : С\u00a0чего бы это? Пять звёзд\u00a0— в\u00a0шоурум.", russian)
        self.assertIn("= : 차 한\u00a0대!", files["language_ko.txt"])


if __name__ == "__main__":
    unittest.main()
