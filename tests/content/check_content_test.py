"""The content check finds each kind of gap in a small project, and leaves alone what is there."""
import sys
import tempfile
import unittest
from pathlib import Path

sys.path.insert(0, str(Path(__file__).resolve().parents[2] / "tools"))

from check_content import (
    Sources, Unreadable, Wish, catalogue_flaws, keys_that_do_more, lacking, mistyped_in_scripts, wishes_of_rows)

PROJECT = {
    "src/core/scene_id.h": "enum class SceneId {\n    Init = 0,\n    Race = 1,\n};",
    "src/shop/shop.cpp": """#include "cars/nothing"
COMPONENT(Box);
openPopup("_Popup/Shop"); openPopup("_Popup/Lost"); openPopup("LostAtTop"); createIfExists("_Popup/Maybe");
playSound("_Sounds/lost");  // playSound("_Sounds/in_a_comment");
show("cars/ico_" + type, "cars/big_{0}", "ui_there", "ui_lost_in_code", "txt_tip_{0}");
if (pName == "BuyBtn" || pName == "LostBtn" || pName == "LostKey") buy();""",
    "res/_Popup/Shop.xml": '<Box name="BuyBtn" text="$text:ui_lost_default"><Lost/><Box sprite="lost"/><Box sprite="cars/$is" code="$code:Box LostCode"/></Box>',
    "res/_Scene/Init.xml": "<Popup.Shop/>",
    "res/_Sounds/click.ogg": "",
    "res/cars/ico_1.png": "",
    "generated/language_en.txt": "ui_there = Here\ntxt_tip_1 = Look first",
    "generated/_GLD/cars.csv": "id,icon,name\n1,cars/ico_1,ui_there\n2,cars/ico_2,txt_lost_in_sheet",
}
SHOP = {
    "generated/_GLD/Kestovan - StoreGLD.csv":
        "商品id,消费类型,消费数值\ngood,USD,4.99\ndear,USD,0.99\nonce,USD,1\nlost,USD,1\nfree,广告,1",
    "res/_Named/StoreCatalogue.json": """{"products": [{"id": "good", "type": 0, "cents": 499}, {"id": "free"},
        {"id": "dear", "type": 0, "cents": 199}, {"id": "once", "type": 1, "cents": 100}]}""",
}
KEYS = {
    "src/framework/game/game_manager_keys.cpp": '{"DailyBtn", "_Popup/Days"}; if (pName == "RaceBtn") race();',
    "res/_Hud/Main.xml": '<Key name="DailyBtn"/>',
    "res/_Popup/Shop.xml": """<Box><Key name="DailyBtn" handleNameSignal="false"/><Key name="BuyBtn" argument="RaceBtn"/>
        <Key name="DailyBtn"/><Key name="TodayBtn" buttonName="DailyBtn"/>
        <Shop.Entry key="RaceBtn"/></Box>""",
}


def found_by(check, files, *more):
    with tempfile.TemporaryDirectory() as folder:
        for name, text in files.items():
            file = Path(folder, name)
            file.parent.mkdir(parents=True, exist_ok=True)
            file.write_text(text, encoding="utf-8")
        return list(check(Path(folder), Path(folder, "generated"), *more))


class ContentCheck(unittest.TestCase):
    def test_holds_the_catalogue_against_the_sheet(self):
        self.assertEqual([flaw.split()[1] for flaw in found_by(catalogue_flaws, SHOP)], ["dear", "free", "lost", "once"])

    def test_refuses_keys_that_would_also_do_what_one_of_the_main_screen_does(self):
        flaws = found_by(lambda project, _: keys_that_do_more(project), KEYS)
        self.assertEqual([flaw.split(" also ")[0] for flaw in flaws],
                         ["res/_Popup/Shop.xml:2: a key named DailyBtn", "res/_Popup/Shop.xml:3: a key named RaceBtn"])

    def test_names_what_only_scripts_know(self):
        script = """# Waits for Nobody.
set CoinsKey_1 5
wait gone ShopPopup and not shown BuyBtn:2 and text "gone Nobody"
expect gone Shap
set ConisKey_1 5
tap twice Shop/ByuBtn until value CoinsKey_7 = 2"""
        files = {"src/coins.cpp": 'key = "CoinsKey_" + id;', "res/_Popup/ShopPopup.xml": '<Box name="BuyBtn" code="Shop"/>',
                 "tests/scripts/shop.play": script}
        self.assertEqual([flaw.split(":")[1] + flaw.split(" has")[-1] for flaw in found_by(mistyped_in_scripts, files)],
                         ["4 Shap", "5 ConisKey", "6 ByuBtn"])

    def test_names_what_is_missing_and_nothing_else(self):
        missing = found_by(lacking, PROJECT, [Wish("picture", "cars/ico_1", "a car"), Wish("picture", "cars/ico_3", "a new car")])
        self.assertCountEqual(
            [f"{wish.kind} {wish.name}" for wish in missing],
            ["template _Popup/Lost", "template LostAtTop", "template _Kit/Lost", "template _Scene/Race",
             "component LostCode", "key LostBtn", "key LostKey", "sound _Sounds/lost",
             "picture cars/big_{0}", "picture cars/ico_2", "picture cars/ico_3", "picture lost",
             "text ui_lost_in_code", "text ui_lost_default", "text txt_lost_in_sheet"])
        self.assertIn("src/shop/shop.cpp:4", [wish.place for wish in missing])

    def test_asks_for_what_the_rows_of_the_sheets_need(self):
        sources = Sources()
        missing = {wish.name for wish in found_by(lacking, PROJECT, wishes_of_rows(sources))}
        self.assertLessEqual({"cars/ico_1001000", "models/cars/car_1001000_race", "models/parts/car_1001000",
                              "GameDriveCarSelectPopup"}, missing)
        self.assertNotIn("models/parts/car_1034000", missing)      # nobody tunes the sled
        del sources.texts.by_key["txt_name_CarConfiguration_id_1001000"]
        with self.assertRaises(Unreadable) as raised:
            list(wishes_of_rows(sources))
        self.assertRegex(str(raised.exception.fault), r"texts/cars.txt:\d+: error: the text .*1001000 is missing")

    def test_names_the_line_of_broken_xml(self):
        with self.assertRaises(Unreadable) as raised:
            found_by(lacking, PROJECT | {"res/_Popup/Shop.xml": "<Box>\n</Lost>"}, [])
        self.assertIn("res/_Popup/Shop.xml:2: error: broken XML", str(raised.exception.fault))


if __name__ == "__main__":
    unittest.main()
