"""Reads texts/*.txt and makes the language files. texts/README.md describes the format."""
import re
from dataclasses import dataclass, field
from difflib import get_close_matches

from source import Fault, Place, Unreadable, numbered_lines

# Code in the sources -> ending of the language file's name
LANGUAGES = {"en": "en", "zh": "zh_hans", "tw": "zh_hant", "ja": "ja", "ko": "ko", "ru": "ru",
             "fr": "fr", "it": "it", "de": "de", "es": "es", "pt": "pt"}
AS_ENGLISH = "="
NO_BREAK = "\u00a0"
PICTURE_ROOM = "-"
# What no translation may touch: {0}, tags, the game's own marks, line breaks
MARK = re.compile(r"(\{\d[^}]*\}|<[^>]+>|\[[^\]]*替换\]|XXX|\\n)")

TIME = re.compile(r"\{\d\} ?(?:min|мин|분) \{\d\} ?(?:s|с|초)")


def hold_together(text, language):
    """No line ends between a number and its word ("한 대" is "one" and "of cars"), nor at the blanks that French sets at
    its marks, nor, in Russian, after a lone letter or before a dash."""
    text = re.sub(r" (?=\d+ ?:)", NO_BREAK, text)    # "Rule 31: ..."
    text = TIME.sub(lambda time: time[0].replace(" ", NO_BREAK), text)
    if language in ("ru", "fr", "it", "es", "pt"):
        text = re.sub(r"(?<!\S)(\d+) (?=[^\W\d_])", r"\1" + NO_BREAK, text)    # "Voiture 5 étoiles"
    if language == "ko":
        text = re.sub(r"(?<!\S)([한두세네]) ", r"\1" + NO_BREAK, text)
    if language == "fr":
        # A text that begins with a mark follows another one, and the game cuts plain blanks off its front.
        text = re.sub(r"(^| )(?=[!?:;»%])", NO_BREAK, text).replace("« ", "«" + NO_BREAK)
    if language == "ru":
        text = re.sub(r"(?<!\w)([^\W\d_]) ", r"\1" + NO_BREAK, text).replace(" —", NO_BREAK + "—")
    return text


@dataclass
class Entry:
    """One text in all languages, with the keys that show it."""
    place: Place
    keys: list
    room: str = ""
    written: dict = field(default_factory=dict)      # language -> text as in the source
    places: dict = field(default_factory=dict)       # language or "room" -> its line

    def text(self, language):
        """The text as the game gets it."""
        text = self.written.get(language, "")
        if text == AS_ENGLISH:
            text = self.written.get("en", "")
        text = hold_together(text, language)
        if self.room.startswith("C"):
            text = "".join(piece if MARK.fullmatch(piece) else piece.upper() for piece in MARK.split(text))
        return text


def unfold(key):
    """a_{x,y}_b and a_{1..3} stand for several keys."""
    braces = re.search(r"\{([^}]+)\}", key)
    if not braces:
        return [key]
    span = re.fullmatch(r"(\d+)\.\.(\d+)", braces[1])
    names = range(int(span[1]), int(span[2]) + 1) if span else braces[1].split(",")
    return [whole for name in names for whole in unfold(f"{key[:braces.start()]}{name}{key[braces.end():]}")]


class Texts:
    def __init__(self, folder):
        self.folder, self.entries, self.by_key, self.faults = folder, [], {}, []
        for path in sorted(folder.glob("*.txt")):
            self._read(path)

    def english(self, key):
        if key not in self.by_key:
            alike = get_close_matches(key, self.by_key, 1, 0)
            raise Unreadable(self.by_key[alike[0]].place, f"the text {key} is missing; one like it stands here")
        return self.by_key[key].text("en")

    def language_files(self, mark_breaks):
        """File name -> content."""
        return {f"language_{ending}.txt": "".join(f"{key} = {mark_breaks(entry.text(language), language)}\n"
                                                  for key, entry in self.by_key.items())
                for language, ending in LANGUAGES.items()}

    def _read(self, path):
        entry = None
        for place, line in numbered_lines(path):
            if not line.strip():
                entry = None
            elif line.startswith(("#", "== ")):
                continue
            elif entry:
                self._read_field(entry, place, line)
            else:
                entry = self._begin_entry(place, line)

    def _begin_entry(self, place, line):
        entry = Entry(place, [key for word in line.split() for key in unfold(word)])
        self.entries.append(entry)
        if not all(re.fullmatch(r"[\w+.-]+", key) for key in entry.keys):
            self.faults.append(Fault(place, "a block begins with its keys: letters, digits and underscores"))
        for key in entry.keys:
            if key in self.by_key:
                self.faults.append(Fault(place, f"{key} already stands at {self.by_key[key].place}"))
            self.by_key[key] = entry
        return entry

    def _read_field(self, entry, place, line):
        match = re.fullmatch(r"((?:[a-z]+ )*[a-z]+): ?(.*)", line)
        if not match:
            self.faults.append(Fault(place, "expected 'language: text'; an empty line must stand before a new key"))
            return
        for name in match[1].split():
            if name in entry.places or name not in (*LANGUAGES, "room", "where"):
                self.faults.append(Fault(place, f"'{name}' is no language, or is given twice"))
            elif name == "room":
                entry.room = match[2].strip()
            elif name != "where":
                entry.written[name] = match[2].strip()
            entry.places[name] = place
