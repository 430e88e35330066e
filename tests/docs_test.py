"""The pages' links lead somewhere, their examples are the real files, and what they name exists."""
import re
import unittest
from pathlib import Path

PROJECT = Path(__file__).resolve().parents[1]
FOLDERS = ("art", "content", "docs", "res")
SOURCES = ("art", "content", "res", "src", "tests", "tools")
TEXTS = {".cpp", ".h", ".py", ".toml", ".txt", ".xml"}
PAGES = [*PROJECT.glob("*.md"), *(page for folder in FOLDERS for page in PROJECT.glob(f"{folder}/**/*.md"))]
EXAMPLE = re.compile(r"^```\w* (\S+/\S+)\n(.*?)^```", re.S | re.M)  # ```xml res/_Popup/HornPopup.xml
NAME = re.compile(r"`([A-Z][a-z]+[A-Z]\w+|[\w/]+\.(?:cpp|h|json|play|py|toml|xml))`")  # `GameManager`, `core/money.h`
PLACEHOLDER = re.compile(r"(?<![a-z])[A-Z]+(?![a-z])")  # `Refit_ID`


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

    def test_what_they_name_exists(self):
        sources = [path for folder in SOURCES for path in (PROJECT / folder).rglob("*.*")]
        known = "\n".join(map(str, sources))
        known += "".join(path.read_text(encoding="utf-8") for path in sources if path.suffix in TEXTS)
        for page in PAGES:
            for name in NAME.findall(page.read_text(encoding="utf-8")):
                with self.subTest(page=str(page.relative_to(PROJECT))):
                    self.assertTrue(PLACEHOLDER.search(name) or name in known, name)


if __name__ == "__main__":
    unittest.main()
