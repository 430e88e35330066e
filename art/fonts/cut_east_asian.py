#!/usr/bin/python3
"""Cuts the 20 MB font for Chinese, Japanese and Korean down to res/fonts/EastAsian-Bold.otf.

    cut_east_asian.py NotoSansCJK-Bold.ttc

The file comes with Debian's fonts-noto-cjk; the script needs python3-fonttools and unicode-data. Kept is what the
game's texts and the players' names are written with; a test tells when a new text needs a new cut. One face serves all
four languages: it carries the regional forms, and the game chooses among them by language. They would be half of the
file, so rare characters have only the Chinese one.
"""
import bz2
import sys
from pathlib import Path
from fontTools import subset
from fontTools.ttLib import TTFont

PROJECT = Path(__file__).resolve().parents[2]
TARGET = PROJECT / "res/fonts/EastAsian-Bold.otf"
UNICODE = Path("/usr/share/unicode")
SIMPLIFIED_CHINESE_FACE = 2
FIRST_HAN = "\u3400"

# By the language that writes them: the encoding of a national standard, the last lead byte of its signs and everyday
# characters, and the last one that is kept. Rare ones follow, which stand in names. Those of Big5 would cost 1.2 MB.
STANDARDS = {"ZHS ": ("gb2312", 0xFE, 0xFE), "ZHT ": ("big5", 0xC6, 0xC6), "JAN ": ("cp932", 0x98, 0xFE),
             "KOR ": ("cp949", 0xC8, 0xFE)}
# Unicode's lists of what is common in any of these countries, and of what names have in China, Japan and Hong Kong.
LISTS = {"kIICore", "kTGH", "kJinmeiyoKanji", "kHKGlyph"}
WHILE_TYPING = range(0x3000, 0x3200)  # punctuation, kana, Zhuyin and jamo, also the rare ones
IN_NO_LIST = "𠮷−噉嗮糭"  # a common surname and the minus of Japan, everyday words of Hong Kong


def standard_characters(encoding, last):
    for lead in range(0x81, last + 1):
        for trail in range(0x40, 0xFF):
            yield from bytes([lead, trail]).decode(encoding, "ignore")


def listed_characters():
    for file in UNICODE.glob("Unihan_*.txt.bz2"):
        for line in bz2.open(file, "rt", encoding="utf-8"):
            if line.startswith("U+") and line.split("\t")[1] in LISTS:
                yield chr(int(line.split("\t")[0][2:], 16))


def used_characters():
    for folder in ("content", "res"):
        for file in (PROJECT / folder).rglob("*"):
            if file.suffix in (".txt", ".toml", ".csv", ".xml", ".json", ".py"):
                yield from file.read_text(encoding="utf-8")


def drop_rare_forms(font, wanted, used):
    names, table = font.getBestCmap(), font["GSUB"].table

    def glyphs(some):
        return {names.get(ord(character)) for character in some if character >= FIRST_HAN}

    for script in table.ScriptList.ScriptRecord:
        for language in script.Script.LangSysRecord:
            encoding, last, _ = STANDARDS.get(language.LangSysTag, ("ascii", 0, 0))
            rare = glyphs(wanted) - glyphs(used) - glyphs(standard_characters(encoding, last))
            for feature in (table.FeatureList.FeatureRecord[i] for i in language.LangSys.FeatureIndex):
                for lookup in feature.Feature.LookupListIndex if feature.FeatureTag == "locl" else ():
                    for part in table.LookupList.Lookup[lookup].SubTable:
                        forms = getattr(part, "ExtSubTable", part).mapping
                        for glyph in forms.keys() & rare:
                            del forms[glyph]


def cut(source):
    used = set(used_characters())
    wanted = used.union(listed_characters(), map(chr, WHILE_TYPING), IN_NO_LIST)
    for encoding, _, last in STANDARDS.values():
        wanted.update(standard_characters(encoding, last))
    font = TTFont(source, fontNumber=SIMPLIFIED_CHINESE_FACE, recalcTimestamp=False)
    drop_rare_forms(font, wanted, used)
    cutter = subset.Subsetter(subset.Options(layout_features=["locl"], hinting=False, notdef_outline=True,
                                             drop_tables=["BASE", "VORG", "vhea", "vmtx"]))
    cutter.populate(unicodes=[ord(character) for character in wanted if character > "\u00ff"])
    cutter.subset(font)
    font.save(TARGET)
    print(f"{TARGET}: {len(font.getBestCmap())} characters, {TARGET.stat().st_size // 1024} KB")


if __name__ == "__main__":
    if len(sys.argv) != 2:
        sys.exit(__doc__)
    cut(sys.argv[1])
