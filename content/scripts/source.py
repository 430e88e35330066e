"""What all readers of sources share: places in files, faults, TOML."""
import re
import tomllib
import traceback
from collections import Counter
from contextlib import contextmanager
from difflib import get_close_matches
from pathlib import Path
from typing import NamedTuple


class Place(NamedTuple):
    path: Path
    line: int

    def __str__(self):
        return f"{self.path}:{self.line}"


class Fault(NamedTuple):
    """Something wrong in a source. It prints like a compiler's message, so editors jump to it."""
    place: Place
    text: str

    def __str__(self):
        return f"{self.place}: error: {self.text}"


class Unreadable(Exception):
    """A fault after which nothing else can be checked."""

    def __init__(self, place, text):
        self.fault = Fault(place, text)


class TooLarge(Exception):
    """A number that is worked out from the sources, and that the game would read as 0."""


def read_text(path):
    try:
        data = path.read_bytes()
    except OSError as error:
        raise Unreadable(Place(path, 1), f"the file cannot be read: {error.strerror}") from None
    try:
        return data.decode("utf-8-sig")
    except UnicodeDecodeError as error:
        raise Unreadable(Place(path, data.count(b"\n", 0, error.start) + 1), "the file is not UTF-8") from None


def numbered_lines(path):
    return [(Place(path, number), line) for number, line in enumerate(read_text(path).splitlines(), 1)]


def filled_lines(path):
    """The lines that are neither empty nor comments, each with its place."""
    return [(place, line) for place, line in numbered_lines(path) if line.strip() and not line.lstrip().startswith("#")]


COMMENT = re.compile(r'("[^"]*")|#.*')
TABLE_HEAD = re.compile(r"(\[+)([\w.]+)\]+\s*")


class Table(dict):
    """A table of a TOML file that can tell where its values stand. The third below [[ladder]] is called ladder.3.

    When a reader fails, the value that was read last is the likely cause."""
    read_last = None                     # arguments of `TomlFile.place`, after the file

    def __init__(self, values, file, name):
        super().__init__({key: self._placed(value, file, name, key) for key, value in values.items()})
        self.file, self.name = file, name

    def __getitem__(self, key):
        value = super().__getitem__(key)
        if not isinstance(value, dict):
            Table.read_last = self.file, self.name, key, [value]
        return value

    def items(self):
        return ((key, self[key]) for key in self)

    def values(self):
        return (self[key] for key in self)

    def __missing__(self, key):
        """What looks much like the key is probably its misspelling. Otherwise the table's values tell where it stands."""
        slips = get_close_matches(key, self, 1, 0.75)
        cells = [cell for value in super().values() for cell in (value if isinstance(value, list) else [value])]
        raise Unreadable(self.file.place(self.name, *slips) if slips else self.file.place(self.name, cells=cells),
                         f"{f'[{self.name}]' if self.name else 'the file'} lacks '{key}'"
                         + "".join(f"; what comes nearest is '{word}'" for word in slips))

    @staticmethod
    def _placed(value, file, table, key):
        if isinstance(value, dict):
            return Table(value, file, f"{table}.{key}" if table else key)
        if not isinstance(value, list):
            return value
        return Row([Table._placed(cell, file, table, f"{key}.{number}" if isinstance(cell, dict) else key)
                    for number, cell in enumerate(value, 1)], file, table, key)


class Row(list):
    """A list of a TOML file. It stands on the first line from its key on that holds all its cells."""

    def __init__(self, cells, *where):
        super().__init__(cells)
        self.where = *where, [cell for cell in cells if not isinstance(cell, (list, dict))]

    def __iter__(self):
        Table.read_last = self.where
        return super().__iter__()

    def __getitem__(self, index):
        Table.read_last = self.where
        return super().__getitem__(index)

    def place(self):
        file, *where = self.where
        return file.place(*where)

    def ids(self):
        """Its cells. An id without its quotes would be a number, which fits none."""
        for cell in self:
            if not isinstance(cell, str) or not cell:
                raise Unreadable(self.place(), f"expected an id in quotes, not {cell!r}")
        return self


def cells_in(value, column=0, where=()):
    """Every single value in a table, its place in its row, from 1, and what `TomlFile.place` needs to find it."""
    if isinstance(value, Table):
        for key, inner in dict.items(value):
            yield from cells_in(inner, 0, (value.name, key, [inner]))
    elif isinstance(value, Row):
        for number, cell in enumerate(list.__iter__(value), 1):
            yield from cells_in(cell, number, value.where[1:])
    else:
        yield value, column, where


class TomlFile(Table):
    """The tables of a TOML file, and the way back from a value to its line."""

    def __init__(self, path):
        self.path = path
        try:
            super().__init__(tomllib.loads(read_text(path)), self, "")
        except tomllib.TOMLDecodeError as error:
            line = re.search(r"at line (\d+)", str(error))
            flaw = str(error).replace("Unclosed array", "Unclosed array, or a comma is missing before this")
            raise Unreadable(Place(path, int(line[1]) if line else len(numbered_lines(path))), flaw) from None

    def place(self, table, word=None, cells=()):
        """The line that gives the key `word` in `table`, or else the first that holds it there, or else below; from there
        on the first that holds all `cells`. A table without a head of its own is a key in the one around it."""
        lines = [(place, COMMENT.sub(r"\1", line)) for place, line in filled_lines(self.path)]
        heads, entries = {}, Counter()
        for number, (_, line) in enumerate(lines):
            if head := TABLE_HEAD.fullmatch(line):
                brackets, name = head.groups()
                entries[name] += 1
                heads[number] = name if brackets == "[" else f"{name}.{entries[name]}"
        words = [] if word is None else [word]
        while table and not (own := [number for number, head in heads.items() if f"{head}.".startswith(f"{table}.")]):
            table, _, key = table.rpartition(".")
            words.insert(0, key)
        found = own[0] if table else 0
        end = next((number for number in heads if table and number > found and number not in own), len(lines))

        def first(until, *patterns):
            return next((number for number in range(found, until)
                         if all(re.search(pattern, lines[number][1]) for pattern in patterns)), None)

        def whole(value):
            if isinstance(value, str):
                return rf'(?<![\w]){re.escape(value)}(?![\w])' if value else '""'
            digits = "_?".join(map(re.escape, str(value).lower())) + "0*" * isinstance(value, float)     # as in 12_000 and 0.50
            return rf'(?<![\w"]){digits}(?![\w"])'              # a number stands in no quotes

        for word in words:
            places = first(end, rf'^"?{re.escape(str(word))}"?\s*='), first(end, whole(word)), first(len(lines), whole(word)), found
            found = next(place for place in places if place is not None)
        found = first(end, *map(whole, cells)) or found
        return lines[found][0] if lines else Place(self.path, 1)

    def fault(self, table, word, text):
        return Fault(self.place(table, word), text)


@contextmanager
def expecting_shapes(toml):
    """Turns a row of the wrong shape, or a word that names nothing, which Python meets before any rule does, into a fault."""
    Table.read_last = None
    try:
        yield
    except TooLarge as error:
        file, table, key, *cells = Table.read_last
        raise Unreadable(file.place(table, key, *cells), f"{table}.{key} {error}") from error
    except KeyError as error:
        raise Unreadable(toml.place("", error.args[0]), f"{error} names nothing") from error
    except (IndexError, TypeError, ValueError, AttributeError, ArithmeticError) as error:
        reader = traceback.extract_tb(error.__traceback__)[-1]
        file, *where = Table.read_last or (toml, "")
        raise Unreadable(file.place(*where), f"a row has the wrong length or a value the wrong kind ({error}), "
                                             f"met at {reader.filename}:{reader.lineno}: {reader.line}") from error
