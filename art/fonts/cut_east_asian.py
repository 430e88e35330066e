#!/usr/bin/env python3
"""Cuts the 20 MB font for Chinese, Japanese and Korean down to res/fonts/EastAsian-Bold.otf.

    cut_east_asian.py NotoSansCJK-Bold.ttc

The file comes with Debian's fonts-noto-cjk. Kept are all characters of content/ and res/, and the everyday signs of
each language, so that a new text seldom needs a new cut; a test tells when it does. One face serves all four languages:
it carries the regional forms, and the game chooses among them by language.
"""
import ctypes
import sys
from pathlib import Path

PROJECT = Path(__file__).resolve().parents[2]
TARGET = PROJECT / "res/fonts/EastAsian-Bold.otf"
SIMPLIFIED_CHINESE_FACE = 2
NO_HINTING = 1
LAYOUT_FEATURES = 6  # which set of a subset request

# Encoding, first and last lead byte: the rows in which each national standard keeps its signs and common characters.
# Of GB 2312 the rarer second level too: players' names come from it.
EVERYDAY = [("gb2312", 0xA1, 0xA3), ("gb2312", 0xB0, 0xF7), ("big5", 0xA4, 0xC5), ("euc_jp", 0xA1, 0xA5),
            ("euc_jp", 0xB0, 0xCF), ("euc_kr", 0xA4, 0xA4), ("euc_kr", 0xB0, 0xC8)]


def everyday_characters():
    for encoding, first, last in EVERYDAY:
        for lead in range(first, last + 1):
            for trail in range(0x40, 0xFF):
                yield from bytes([lead, trail]).decode(encoding, "ignore")


def used_characters():
    for folder in ("content", "res"):
        for file in (PROJECT / folder).rglob("*"):
            if file.suffix in (".txt", ".toml", ".csv", ".xml", ".json", ".py"):
                yield from file.read_text(encoding="utf-8")


class HarfBuzz:
    """Calls hb_NAME; every argument and answer is a pointer or a number no wider than one."""
    library = ctypes.CDLL("libharfbuzz-subset.so.0")

    def __getattr__(self, name):
        function = getattr(self.library, "hb_" + name)
        function.restype = ctypes.c_void_p
        return lambda *values: function(*(ctypes.c_void_p(v) if isinstance(v, int) else v for v in values))


def cut(source, characters):
    hb = HarfBuzz()
    face = hb.face_create(hb.blob_create_from_file(source.encode()), SIMPLIFIED_CHINESE_FACE)
    request = hb.subset_input_create_or_fail()
    for character in characters:
        hb.set_add(hb.subset_input_unicode_set(request), ord(character))
    features = hb.subset_input_set(request, LAYOUT_FEATURES)
    hb.set_clear(features)
    hb.set_add(features, int.from_bytes(b"locl", "big"))
    hb.subset_input_set_flags(request, NO_HINTING)
    smaller = hb.subset_or_fail(face, request)
    if not smaller:
        sys.exit(f"{source} is no font that can be cut")
    length = ctypes.c_uint()
    data = hb.blob_get_data(hb.face_reference_blob(smaller), ctypes.byref(length))
    return ctypes.string_at(data, length.value)


if __name__ == "__main__":
    if len(sys.argv) != 2:
        sys.exit(__doc__)
    wanted = {character for character in (*everyday_characters(), *used_characters()) if character > "\u00ff"}
    TARGET.write_bytes(cut(sys.argv[1], wanted))
    print(f"{TARGET}: {len(wanted)} characters, {TARGET.stat().st_size // 1024} KB")
