"""Every picture that the sheets and texts name is shipped."""
import sys
import unittest
from pathlib import Path

PROJECT = Path(__file__).resolve().parents[2]
sys.path.insert(0, str(PROJECT / "content" / "scripts"))

from content import Content
from list_pictures import named_pictures

PNG_START, PNG_END = b"\x89PNG\r\n\x1a\n", b"IEND\xaeB`\x82"


def is_whole_png(file):
    data = file.read_bytes() if file.is_file() else b""
    return data.startswith(PNG_START) and data.endswith(PNG_END)


def file_of(path):
    return PROJECT / "res" / ("" if "/" in path else "_Named") / f"{path}.png"


class Pictures(unittest.TestCase):
    def test_every_named_picture_is_shipped(self):
        named = named_pictures(Content())
        self.assertTrue(named)
        missing = [f"res/{path}.png ({about})" for path, about in named.items() if not is_whole_png(file_of(path))]
        self.assertFalse(missing, "draw them with art/make pictures")


if __name__ == "__main__":
    unittest.main()
