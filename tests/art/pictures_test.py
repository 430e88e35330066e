"""Every picture that is shipped is a whole PNG. Whether one is missing, tools/check_content.py tells."""
import unittest
from pathlib import Path

PROJECT = Path(__file__).resolve().parents[2]
PNG_START, PNG_END = b"\x89PNG\r\n\x1a\n", b"IEND\xaeB`\x82"


def is_whole_png(file):
    data = file.read_bytes()
    return data.startswith(PNG_START) and data.endswith(PNG_END)


class Pictures(unittest.TestCase):
    def test_every_picture_is_whole(self):
        files = [*(PROJECT / "res").rglob("*.png")]
        self.assertTrue(files)
        self.assertEqual([], [str(file.relative_to(PROJECT)) for file in files if not is_whole_png(file)])


if __name__ == "__main__":
    unittest.main()
