#!/usr/bin/python3
"""Cuts the 20 MB font for Chinese, Japanese and Korean down to res/fonts/EastAsian-Bold.otf.

    cut_east_asian.py NotoSansCJK-Bold.ttc

The file comes with Debian's fonts-noto-cjk; the script needs python3-fonttools and unicode-data. Kept is what the
game's texts and the players' names are written with; a test tells when a new text needs a new cut. One face serves all
four languages: it carries the regional forms, and the game chooses among them by language. A language has them for the
characters of its own standard and names; foreign ones keep the Chinese form, which saves half a megabyte.
"""
import bz2
import sys
from collections import defaultdict
from pathlib import Path
from fontTools import subset
from fontTools.ttLib import TTFont

PROJECT = Path(__file__).resolve().parents[2]
TARGET = PROJECT / "res/fonts/EastAsian-Bold.otf"
UNICODE = Path("/usr/share/unicode")
SIMPLIFIED_CHINESE_FACE = 2
FIRST_HAN = 0x3400

# By the language that writes them: the encoding of a national standard, its last lead byte that is kept whole,
# Unicode's list of what else stands in names, and the countries' letters in its list of everyday characters.
# Behind 0xC6 Big5 has rare characters, which would cost 1.2 MB.
STANDARDS = {"ZHS ": ("gb2312", 0xFE, "kTGH", "G"), "ZHT ": ("big5", 0xC6, "kHKGlyph", "TH"),
             "JAN ": ("cp932", 0xFE, "kJinmeiyoKanji", "J"), "KOR ": ("cp949", 0xFE, None, "K")}
COMMON = "kIICore"
WHILE_TYPING = range(0x3000, 0x3200)  # punctuation, kana, Zhuyin and jamo, also the rare ones
IN_NO_LIST = ("𠮷槗𣘺𡈽𦚰𥔎彥凞−"  # names and the minus of Japan
              "噉嗮糭"  # everyday words of Hong Kong
              "閆闞鈄郟緱媯翏籛"  # surnames of Taiwan, and its given names
              "峮緗緁秝筳祤榞暟楀馡瓅溎姳婈嫀嫆嫊嬣淓渃瀠燡琋琱璔璕篔荌茞莃葇蕥薆鍹霐頠頵妡頔榳珆媁媃嫃枟橤珃瑈瑍瑮"
              "盺繐羏萮蒑蔧錀鍏鍒兟娗婂婄媐嫥暏朢杍枬柟淂渂溙爗琜瑒皝皪翽苪葒銂銍銪鋡鋮鍀鎛鏮頲溋榤祹裬譞輗騭龑龎嶧"
              "婇姀嫇嫝媋媌妱妶嬁敻曒曨晬昍竤諲詅霋霝靘顒馜馣馦駉鸑鷟鷖鵷瑊瑎璅璗璚璫璯瓛珓珔珜珴珶玬玴玾琌琖琣惢塨"
              "鋞鈅鈤鈱鉊鉫鉯銡鏻瀗濴澋潓渢浵湋歖檥熿燨睟祴絧篴翾蓒閶闓磾琹瀞"
              "囧槑乄朤羴馫靐龘")  # Chinese nicknames


def standard_characters(encoding, last=0xFE):
    for lead in range(0x81, last + 1):
        for trail in range(0x40, 0xFF):
            yield from bytes([lead, trail]).decode(encoding, "ignore")


def listed_characters():
    """By the list's name, the everyday ones also by the letters of their countries."""
    lists = defaultdict(set, {name: set() for _, _, name, _ in STANDARDS.values()})
    for file in UNICODE.glob("Unihan_*.txt.bz2"):
        for line in bz2.open(file, "rt", encoding="utf-8"):
            code, name, value = line.rstrip().split("\t") if line.startswith("U+") else ("", "", "")
            if name == COMMON or name in lists:
                for each in (name, *(value[1:] if name == COMMON else ())):
                    lists[each].add(chr(int(code[2:], 16)))
    return lists


def used_characters():
    for folder in ("content", "res"):
        for file in (PROJECT / folder).rglob("*"):
            if file.suffix in (".txt", ".toml", ".csv", ".xml", ".json", ".py"):
                yield from file.read_text(encoding="utf-8")


def drop_foreign_forms(font, lists):
    characters = font.getBestCmap()
    table = font["GSUB"].table
    for script in table.ScriptList.ScriptRecord:
        for language in script.Script.LangSysRecord:
            encoding, _, names, letters = STANDARDS.get(language.LangSysTag, ("ascii", 0, None, ""))
            own = lists[names].union(standard_characters(encoding), IN_NO_LIST, *(lists[letter] for letter in letters))
            keeping = {glyph for code, glyph in characters.items() if code < FIRST_HAN or chr(code) in own}
            keeping.discard(characters[ord("・")])  # or Japan gets the narrow · of Europe, which is one with it in China
            for feature in (table.FeatureList.FeatureRecord[i] for i in language.LangSys.FeatureIndex):
                for lookup in feature.Feature.LookupListIndex if feature.FeatureTag == "locl" else ():
                    for part in table.LookupList.Lookup[lookup].SubTable:
                        forms = getattr(part, "ExtSubTable", part).mapping
                        for glyph in forms.keys() - keeping:
                            del forms[glyph]


def cut(source):
    lists = listed_characters()
    wanted = set(used_characters()).union(*lists.values(), map(chr, WHILE_TYPING), IN_NO_LIST)
    for encoding, last, _, _ in STANDARDS.values():
        wanted.update(standard_characters(encoding, last))
    font = TTFont(source, fontNumber=SIMPLIFIED_CHINESE_FACE, recalcTimestamp=False)
    drop_foreign_forms(font, lists)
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
