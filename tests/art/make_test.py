"""art/make calls the right scripts in the right order, and names what it can't make. Stubs stand for these scripts, for
Blender and for the game: each notes that it was called."""
import os
import shutil
import subprocess
import tempfile
import unittest
from pathlib import Path

PROJECT = Path(__file__).resolve().parents[2]
NOTE = '#!/bin/bash\nline="${0##*/} ${*##*/}"\necho "${line##*--python }" >>"$CALLS"\n'
STUBS = {
    "tools/install.sh": "#!/bin/sh\n", "tools/build.sh": "#!/bin/sh\n", "build/gasket": NOTE, "stubs/blender": NOTE,
    "art/cars/cars_table.py": "CARS = 1001000, 1002000"}
PYTHON_NOTE = "import os, sys\nprint(*map(os.path.basename, sys.argv), file=open(os.environ['CALLS'], 'a'))"
STUBS |= {f"art/{path}.py": PYTHON_NOTE for path in (
    "cars/check_cars", "sounds/make_sounds", "sounds/check_sounds", "sounds/check_notes", "pictures/make_pictures")}


class Make(unittest.TestCase):
    def setUp(self):
        folder = tempfile.TemporaryDirectory()
        self.addCleanup(folder.cleanup)
        self.place = Path(folder.name) / "our game"
        for path, text in STUBS.items():
            file = self.place / path
            file.parent.mkdir(parents=True, exist_ok=True)
            file.write_text(text)
            file.chmod(0o755)
        shutil.copy(PROJECT / "art/make", self.place / "art")
        (self.place / "elsewhere/art").mkdir(parents=True)

    def make(self, *words):
        """What it called, and how it ended."""
        calls = self.place / "calls"
        calls.write_text("")
        settings = {"PATH": f"{self.place}/stubs:{os.environ['PATH']}", "CDPATH": f"{self.place}/elsewhere",
                    "CALLS": str(calls), "DEBUG": "", "SANITIZE": ""}
        done = subprocess.run(["art/make", *words], cwd=self.place, env={**os.environ, **settings}, text=True,
                              capture_output=True)
        return calls.read_text().splitlines(), done

    def test_what_changes_from_one_to_the_other_is_made_together(self):
        hours = ["market.py", "market.py -- noon", "market.py -- evening"]
        street = ["photo_sets.py -- street", "photo_sets.py -- street evening"]
        halls = ["repair_room.py", "repair_room.py -- refit"]
        for names, scripts in ((["market"], hours), (["market_noon"], hours), (["refit_room"], halls),
                               (["photo_street", "market"], hours + street), (["track"], ["track.py"])):
            with self.subTest(names):
                self.assertEqual(scripts, self.make("places", *names)[0])

    def test_a_name_that_it_does_not_know_is_told_and_nothing_is_made(self):
        for words in (("places", "market", "markt"), ("cars", "1001000", "1001"), ("title", "icon"), ("place",)):
            with self.subTest(words):
                calls, done = self.make(*words)
                self.assertEqual([], calls)
                self.assertNotEqual(0, done.returncode)
                self.assertIn(f"'{words[-1]}'", done.stderr)

    def test_only_what_was_made_is_measured(self):
        calls = self.make("cars", "1002000")[0]
        self.assertEqual(["build_cars.py -- cars 1002000", "check_cars.py cars 1002000"], calls)

    def test_the_game_photographs_its_kings_only_for_all_pictures(self):
        self.assertEqual(["make_pictures.py 1044000"], self.make("pictures", "1044000")[0])
        self.assertEqual(["gasket --king-pictures kings", "make_pictures.py"], self.make("pictures")[0])

    def test_everything_is_made_after_what_it_needs(self):
        calls, done = self.make()
        self.assertEqual(0, done.returncode, done.stderr)
        order = [calls.index(call) for call in (
            "build_parts.py -- parts", "build_cars.py -- cars 1001000 1002000", "market.py",
            "make_pictures.py liveries", "gasket --king-pictures kings", "make_pictures.py", "title_scene.py")]
        self.assertEqual(sorted(order), order, calls)


if __name__ == "__main__":
    unittest.main()
