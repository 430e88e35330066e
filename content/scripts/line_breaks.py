"""Marks where a line of Chinese or Japanese may end: between words, which these languages write without blanks.

The game never draws the mark. A text without marks may break almost anywhere."""
import re

from texts import MARK

BREAK = "\u200b"
# Words that no label on a screen teaches us, and that ICU cuts in two
TERMS = {"zh": "云端 合作伙伴 标点符号 红红火火 大晴天 另一辆 下一次 跳起舞 买走 打七折 卖不上价 存不了档 忘这儿".split(),
         "tw": "後車廂 合作夥伴 出大太陽 另一輛 下一次 跳起舞 買走 打七折 這台車 看得到 一毛不少 賣不到好價錢".split(),
         "ja": ("満タン", "冷却水")}
LONGEST_NAME = 8
# ICU ends a Chinese word between a number and what it counts
COUNTED = re.compile("[0-9}一二三四五六七八九十两兩]+(?:分[钟鐘]|小[时時]|公[升尺]|金[币幣]|早上|[级級天个個挡檔万萬])")
# A Japanese phrase ends with its particle: never amid a compound, after a polite お, or before an ending. Between two
# hiragana only the plainest particles count, since ICU takes the first sign of かぶる or もどる for one.
AMID_PHRASE = re.compile(r"[\u4e00-\u9fff\u30a1-\u30ffおごっつ]|[^、。！？…][たてで]|[ぁ-ん](?<![をはがにで])[ぁ-ん]")
EAST_ASIAN = re.compile(r"[\u3040-\u9fff]")


class LineBreaks:
    def __init__(self, texts):
        import icu                                    # only here: whoever just checks the sources does without it
        self._finders = {"zh": icu.BreakIterator.createWordInstance(icu.Locale("zh")),
                         "tw": icu.BreakIterator.createWordInstance(icu.Locale("zh_Hant")),
                         "ja": icu.BreakIterator.createLineInstance(icu.Locale("ja@lw=phrase"))}
        self._terms = {language: self._terms_of(texts, language) for language in self._finders}

    def mark(self, text, language):
        if language not in self._finders or not EAST_ASIAN.search(text):
            return text
        return r"\n".join(self._mark_line(line, language) for line in text.split(r"\n"))

    @staticmethod
    def _terms_of(texts, language):
        """Parts, tools, places, people: whatever is named on a label of its own stays whole everywhere."""
        names = {word for entry in texts.entries for word in entry.text(language).split()}
        names = {name for name in names if 1 < len(name) <= LONGEST_NAME and re.fullmatch(r"[^\W\d_a-zA-Z]+", name)}
        return re.compile("|".join(sorted({*names, *TERMS[language]}, key=len, reverse=True)))

    def _mark_line(self, line, language):
        inside = set()                                # places at which no line may end
        for found in [*MARK.finditer(line), *self._terms[language].finditer(line), *COUNTED.finditer(line)]:
            inside.update(range(found.start() + 1, found.end()))
        plain = MARK.sub(lambda mark: "X" * len(mark[0]), line)
        finder = self._finders[language]
        finder.setText(plain)
        ends = [end for end in utf16_to_characters(plain, finder) if end not in inside and 0 < end < len(line)]
        if language == "ja":
            ends = [end for end in ends if not AMID_PHRASE.match(plain, end - 1)]
        else:                     # ICU cuts words that it doesn't know into single signs: one stays with what precedes it,
            ends = [end for end, next_end in zip(ends, [*ends[1:], len(line)])
                    if next_end - end > 1 or not plain[end - 1].isalnum() or plain[end] in "“「"]
            ends = [end for start, end in zip([0, *ends], ends) if end - start > 1]  # or begins a sentence
        pieces = [line[start:end] for start, end in zip([0, *ends], [*ends, len(line)])]
        return BREAK.join(pieces)


def utf16_to_characters(text, ends):
    """ICU counts a character beyond the first 65,536, such as an emoji, as two."""
    wide = [index for index, character in enumerate(text) if ord(character) > 0xFFFF]
    for end in ends:
        characters = end
        for index in wide:
            if index < characters:
                characters -= 1
        yield characters
