"""The widths of the letters of a TrueType font, to tell whether a text fits its room."""
import re
import struct
from functools import cache


class Font:
    def __init__(self, path):
        self._data = path.read_bytes()
        tables = {self._data[at:at + 4]: self._number(at + 8, "I") for at in range(12, 12 + 16 * self._number(4), 16)}
        units_per_em = self._number(tables[b"head"] + 18)
        last_width = self._number(tables[b"hhea"] + 34) - 1          # all later glyphs are as wide as this one
        self.widths = {chr(code): self._number(tables[b"hmtx"] + 4 * min(glyph, last_width)) / units_per_em
                       for code, glyph in self._glyphs(tables[b"cmap"])}

    def width(self, text, eastern):
        """In em. Chinese, Japanese and Korean come from other fonts, whose letters all have one width."""
        def letter_width(letter):
            if "\uac00" <= letter <= "\ud7a3":
                return 0.92
            return 1.0 if letter > ("\u2000" if eastern else "\u2e00") else self.widths.get(letter, 0.6)
        return sum(map(letter_width, text))

    @cache
    def fits(self, text, width, most_lines, eastern):
        """`width` in em. Eastern texts break anywhere, the others at blanks."""
        if most_lines == 1:
            return self.width(text, eastern) <= width
        lines = 0
        for row in text.split("\\n"):
            lines, used = lines + 1, 0.0
            for word in re.findall(r"[!-~]+ ?|." if eastern else r"[^ ]+ ?", row):
                if used and used + self.width(word.rstrip(" "), eastern) > width:
                    lines, used = lines + 1, 0.0
                used += self.width(word, eastern)
                if used - 1 > width:
                    return False
        return lines <= most_lines

    def _number(self, at, kind="H"):
        return struct.unpack_from(f">{kind}", self._data, at)[0]

    def _glyphs(self, cmap):
        """Code and glyph of every letter in the character map of format 4."""
        maps = (cmap + self._number(cmap + 8 + 8 * index, "I") for index in range(self._number(cmap + 2)))
        start = next(at for at in maps if self._number(at) == 4)
        column = self._number(start + 6)                             # bytes of each of the four columns
        for row in range(start + 16, start + 16 + column, 2):
            last, first = self._number(row - 2), self._number(row + column)
            delta, offset = self._number(row + 2 * column), self._number(row + 3 * column)
            for code in range(first, min(last, 0xFFFE) + 1):
                glyph = self._number(row + 3 * column + offset + 2 * (code - first)) if offset else code
                if glyph:
                    yield code, (glyph + delta) & 0xFFFF
