"""The pages' links lead somewhere, and their examples are the real files that they name."""
import re
import unittest
from pathlib import Path

PROJECT = Path(__file__).resolve().parents[1]
FOLDERS = ("art", "content", "docs", "res")
PAGES = [*PROJECT.glob("*.md"), *(page for folder in FOLDERS for page in PROJECT.glob(f"{folder}/**/*.md"))]
EXAMPLE = re.compile(r"^```\w* (\S+/\S+)\n(.*?)^```", re.S | re.M)  # ```xml res/_Popup/HornPopup.xml


class Docs(unittest.TestCase):
    def test_an_example_is_the_file_that_it_names(self):
        examples = [example for page in PAGES for example in EXAMPLE.findall(page.read_text(encoding="utf-8"))]
        self.assertTrue(examples)
        for name, text in examples:
            with self.subTest(name):
                self.assertEqual(text, (PROJECT / name).read_text(encoding="utf-8"))

    def test_links_lead_somewhere(self):
        for page in PAGES:
            for link in re.findall(r"\]\(([\w./-]+)(?:#[\w-]*)?\)", page.read_text(encoding="utf-8")):
                with self.subTest(page=str(page.relative_to(PROJECT))):
                    self.assertTrue((page.parent / link).exists(), link)


if __name__ == "__main__":
    unittest.main()
