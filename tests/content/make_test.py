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
from line_breaks import BREAK, LineBreaks
from make import make, write
from texts import Texts

# File, what stands there, what takes its place, words of the message. The fault must name the changed line.
BREAKAGES = [
    ("economy/model.toml", "first = 10000", "first = = 10000", "Invalid value"),
    ("economy/model.toml", '"配件 1 70006"], [21', '"配件 1 70099"], [21', "names no part"),
    ("economy/model.toml", '[3, "金币 15"]', '[3, "金帀 15"]', "cannot be given here"),
    ("economy/model.toml", '[3, "金币 15"]', '[3, "车辆解锁 1 1004000"]', "cannot be given here"),
    ("economy/model.toml", 'prizes = ["快速维修卡 3"', 'prizes = ["钱 3000"', "cannot be given here"),
    ("economy/model.toml", "解锁车辆 1 1017000", "解锁车辆 1 1012000", "is of no use"),
    ("economy/model.toml", '[40, "车辆 1 1021000"]', '[40, "车辆 1 1036000"]', "names no king car"),
    ("economy/model.toml", "first = 1500 ", "frist = 1500 ", "[parts] lacks 'first'; what comes nearest is 'frist'"),
    ("economy/model.toml", '7 = ["加速", 2.0]', '7 = ["加诉", 2.0]', "not 加诉"),
    ("economy/model.toml", "growth = 1.75", 'growth = "1.75"', "a value the wrong kind"),
    ("economy/model.toml", '["10001", "10002"', '[10001, "10002"', "expected an id in quotes, not 10001"),
    ("economy/model.toml", '["1043000"]', '[1043000]', "expected an id in quotes, not 1043000"),
    ("economy/model.toml", '["1043000"]', '["1043001"]', "there is no car 1043001"),
    ("economy/model.toml", '7 = ["加速", 2.0]', '7 = [7, 2.0]', "not 7"),
    ("economy/model.toml", '"操控" = [60', '"控操" = [60', "unknown or missing"),
    ("economy/model.toml", "60001 = 4600", "60001 = 1500", "the tuning lesson loses the part"),
    ("economy/model.toml", "R_Modify_car = 2000", "R_Modify_car = 1500", "at level 1 R_Modify_car pays 1500"),
    ("economy/model.toml", "suspension = 0.4 ", "suspension = 1 ", "the suspension costs"),
    ("economy/model.toml", "share = { 10 = 0.040", "share = { 10 = 0.9", "would pay the player"),
    ("economy/model.toml", "offline = [0.0008, 0.000457]", "offline = [0.0008, 0.0002]", "level 13 pays 490, less than level 12"),
    ("economy/model.toml", '["10001", "10002", "10003"]', '["10001", "10099"]', "no repair list 10099"),
    ("economy/model.toml", '301, "每小时一次"', '301, "不限购"', "prints money"),
    ("economy/model.toml", '"车辆特惠包", "USD", 4.99', '"车辆特惠包", "USD", 9.99', "but its price buys 980 coins"),
    ("economy/model.toml", '501, "永久限购", "倍数", 200', '501, "永久限购", "倍数", 900', "claims 900% value"),
    ("economy/model.toml", '"Q_mouheqi"]', '"Q_nobody"]', "no chat Q_nobody"),
    ("economy/model.toml", '"R_Car_sell2", "Q_mouheqi"]', '"Q_mouheqi"]', "R_Car_sell2 is missing here, so it never comes"),
    ("economy/model.toml", '503, "永久限购"]', '503]', "wrong length"),
    ("economy/model.toml", "[18, 4], [25, 8]", "[18, 4, 1], [25, 8]", "wrong length"),
    ("economy/model.toml", '"1026000", "1025000", "1029000"', '"1025000", "1026000", "1029000"', "would have to wait"),
    ("cars/roster.toml", '"78AAD8"', '"78AADZ"', "hexadecimal"),
    ("cars/parts.toml", "flat4 = ", "flat = ", "lack res/engine_sound/flat/high_off.ogg"),
    ("story/story.txt", "[1_9 picture]: paint_30005", "[1_9]: paint_30005", "does not fit its rule"),
    ("story/story.txt", "car: Edelmark Kiesel, red", "car: Edelmark Kessel, red", "did you mean Edelmark Kiesel?"),
    ("story/story.txt", "car: Edelmark Kiesel, red", "car: Edelmark Kiesel, pink", "not in pink"),
    ("story/story.txt", "car: Edelmark Kiesel, red\nrepairs", "car: Pellaro Notturna\nrepairs", "only a race can be about"),
    ("story/story.txt", "repairs: list 10008", "repairs: list 10099", "no repair list 10099"),
    ("story/story.txt", "60 s after S_Fat", "60 s after S_Nobody", "no such chat"),
    ("story/story.txt", "comes: at level 2", "comes: at level 1", "never reaches it"),
    ("story/story.txt", "about level 2, 60 s after S_Fat", "about level 2", "nothing brings S_orsun_01"),
    ("story/story.txt", "[accept] It's four.", "[accept pay 100] It's four.", "only a line of its own pays"),
    ("story/story.txt", "halo [4_2 pay 10,000]", "halo [4_2 pay sale]", "only a sell order"),
    ("story/story.txt", "[5_2 bill 10,000]", "[5_2 bill 5,000]", "takes a video, but brings no more"),
    ("story/story.txt", "accept wish part 30005]", "accept wish part 30006]", "30006 must cost cash"),
    ("story/story.txt", "accept wish part 30005]", "accept wish part 30099]", "no tuning part 30099"),
    ("story/story.txt", "accept wish engine]", "accept wish bumper sticker]", "nobody can wish for 'bumper sticker'"),
    ("story/story.txt", "car: Asahina Raijin, purple, any stars\ngranny: Three", "car: any\ngranny: Three", "does not offer every such car"),
    ("story/story.txt", "greta [4_2 pay 80%", "greta [4_2 pay 50%", "takes the car and does not pay it"),
    ("story/story.txt", "[3_2 cash 10% of price] Sure.", "[3_2] Sure.", "nothing fills in {cash}"),
    ("story/story.txt", "> I see a colour.", "> I see a colour, and it is far too long for a key.", "a button holds 36"),
    ("story/story.txt", "买了辆{car}。小巧", "买了辆{cra}。小巧", "nothing fills in '{cra}'"),
    ("story/languages/de.txt", "hab ich einen {car}", "hab ich einen {auto}", "nothing fills in '{auto}'"),
    ("story/story.txt", "  > [accept] I keep secrets", "> [accept] I keep secrets", "an answer stands further in"),
    ("story/story.txt", "after\nme: No sand", "me: No sand", "the chat has ended before this line"),
    ("story/loop.txt", "why: Grandma Pepper", "wha: Grandma Pepper", "needs 5 tales with 'wha', not 1"),
    ("story/loop.txt", "why: Grandma Pepper", "wha: Grandma Pepper", "tale 5 has no 'why'"),
    ("story/languages/de.txt", "Loud. | Laut.", "Louder. | Laut.", "a line of this chat in English"),
    ("story/languages/de.txt", "Kann die Motorhaube", "Kann die Haube", "'Haube' is called 'Motorhaube'"),
    ("story/languages/fr.txt", "Fermeture des portes\u00a0!", "Fermeture des portes!", "put a blank before !"),
    ("texts/events.txt", "« {0} » comptent", "«{0}» comptent", "quote with « »"),
    ("texts/README.md", "| capó ~~", "| capota ~~", "says 'capota', but txt_refit_tyoe_cover says 'Capó'"),
    ("story/people.txt", "character_101", "character_199", "txt_role_name_character_199 is missing"),
    ("texts/dormant.txt", "de: Riecht noch neu", "de: Riecht {0} neu", "placeholders"),
    ("texts/dormant.txt", "de: Riecht noch neu", "de: Riecht {car} neu", "only numbers stand in braces"),
    ("texts/dormant.txt", "de: Riecht noch neu", "de: " + "Riecht noch neu " * 9, "too long"),
    ("texts/yard.txt", "en: Tasks", "en: =", "the English itself cannot be '='"),
    ("story/loop.txt", "Soap, sponge, action! |", "= |", "the English itself cannot be '='"),
    ("texts/dormant.txt", "txt_des_CarAttrition_attrition_90\n", "txt_des_CarAttrition_attrition_80\n", "already stands"),
]


class MakeTest(unittest.TestCase):
    def setUp(self):
        self.scratch = Path(self.enterContext(tempfile.TemporaryDirectory()))
        self.sources = Path(shutil.copytree(CONTENT, self.scratch / "content"))

    def run_make(self):
        command = [sys.executable, "-B", CONTENT / "scripts/make.py", self.scratch / "out", "--sources", self.sources]
        return subprocess.run(command, capture_output=True, encoding="utf-8")

    def test_each_breakage_is_found_at_its_line(self):
        for file, old, new, message in BREAKAGES:
            with self.subTest(new):
                path = self.sources / file
                text = path.read_text("utf-8")
                line = text.count("\n", 0, text.index(old)) + 1
                path.write_text(text.replace(old, new, 1), "utf-8")
                faults, files = make(self.sources)
                path.write_text(text, "utf-8")
                self.assertIn((path, line), [fault.place for fault in faults if message in fault.text], faults)
                self.assertFalse(files)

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

    def test_a_text_in_a_new_file_reaches_the_language_files(self):
        (self.sources / "texts/new.txt").write_text(
            "ui_new_{1..2}\nroom: C30 400\nen: Go <b>{0}</b>\nfr: Vas-y <b>{0}</b> !\nzh tw ja ko ru it de es pt: =\n", "utf-8")
        self.assertEqual(self.run_make().stderr, "")
        self.assertIn("ui_new_2 = VAS-Y <b>{0}</b>\u00a0!\n", (self.scratch / "out/language_fr.txt").read_text("utf-8"))
        self.assertIn("ui_new_1 = GO <b>{0}</b>\n", (self.scratch / "out/language_ja.txt").read_text("utf-8"))

    def test_a_chat_may_say_the_same_as_in_english(self):
        words = "Squeaky clean. Come and see!"
        for file in ("loop.txt", "languages/fr.txt"):
            path = self.sources / "story" / file
            path.write_text(re.sub(rf"({re.escape(words)} \|) .*", r"\1 =", path.read_text("utf-8"), 1), "utf-8")
        faults, files = make(self.sources)
        self.assertEqual(faults, [])
        for ending in ("", "_fr"):
            self.assertIn(words, files[f"_GLD/Kestovan - 循环对话{ending}.csv"])

    def test_no_line_ends_inside_a_word(self):
        breaks = LineBreaks(Texts(CONTENT / "texts"))
        for language, word, text in (("zh", "车行", "车行转让！不含车，含皮皮。"), ("zh", "出租车", "给买家叫辆出租车，省30分钟。"),
                                     ("tw", "閃閃發光", "凹了一塊還閃閃發光。買它。"),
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

    def test_no_line_ends_before_a_french_mark_or_between_a_number_and_its_word(self):
        _, files = make(self.sources)
        chats, screens = files["_GLD/Kestovan - 故事对话_fr.csv"], files["language_fr.txt"]
        for text in (chats, screens):
            self.assertRegex(text, "«\u00a0.*\u00a0»")
            self.assertNotRegex(text, "« |(?<!=) [!?:;»]")
        for words in ("Règle\u00a031\u00a0:", "Voiture 5\u00a0étoiles", "{0}\u00a0min\u00a0{1}\u00a0s",
                      "tips_back_3 = \u00a0: Plus fort\u00a0!"):
            self.assertIn(words, screens)

    def test_no_russian_line_ends_in_a_lone_letter_or_begins_with_a_dash(self):
        _, files = make(self.sources)
        for words in ("С\u00a0чего бы это?", "Пять звёзд\u00a0— в\u00a0шоурум."):
            self.assertIn(words, files["language_ru.txt"])


if __name__ == "__main__":
    unittest.main()
