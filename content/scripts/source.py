"""What all readers of sources share: places in files, faults, TOML."""
import re
import tomllib
import traceback
from contextlib import contextmanager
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


def read_text(path):
    data = path.read_bytes()
    try:
        return data.decode("utf-8-sig")
    except UnicodeDecodeError as error:
        raise Unreadable(Place(path, data.count(b"\n", 0, error.start) + 1), "the file is not UTF-8") from None


def numbered_lines(path):
    return [(Place(path, number), line) for number, line in enumerate(read_text(path).splitlines(), 1)]


def filled_lines(path):
    """The lines that are neither empty nor comments, each with its place."""
    return [(place, line) for place, line in numbered_lines(path) if line.strip() and not line.lstrip().startswith("#")]


class Row(list):
    """A list of a TOML file that can tell where it stands: by its key, or inside another list by its first cell."""

    def __init__(self, cells, file, table, word):
        super().__init__(cells)
        self.place = lambda: file.place(table, word)


class TomlFile(dict):
    """The tables of a TOML file, and the way back from a value to its line."""

    def __init__(self, path):
        self.path = path
        try:
            super().__init__({name: self._with_rows(table, name, name)
                              for name, table in tomllib.loads(read_text(path)).items()})
        except tomllib.TOMLDecodeError as error:
            line = re.search(r"at line (\d+)", str(error))
            raise Unreadable(Place(path, int(line[1]) if line else len(numbered_lines(path))), str(error)) from None

    def _with_rows(self, value, table, key):
        if isinstance(value, dict):
            return {name: self._with_rows(inner, table, name) for name, inner in value.items()}
        if not isinstance(value, list):
            return value
        cells = [self._with_rows(cell, table, cell[0] if isinstance(cell, list) and cell else key) for cell in value]
        return Row(cells, self, table, key)

    def place(self, table, word=""):
        """The first line from the head of `table` on that holds `word`; else that head."""
        lines = [(place, line.partition("#")[0]) for place, line in filled_lines(self.path)]
        head = re.compile(rf"\[+{re.escape(table)}[].]")
        start = next((i for i, (_, line) in enumerate(lines) if head.match(line)), 0)
        whole_word = re.compile(rf"(?<!\w){re.escape(str(word))}(?!\w)")
        return next((place for place, line in lines[start:] if word and whole_word.search(line)), lines[start][0])

    def fault(self, table, word, text):
        return Fault(self.place(table, word), text)


def row_in_hand(error):
    """The row that the innermost reader was working on when it failed, if any."""
    rows = [value for frame, _ in traceback.walk_tb(error.__traceback__) for value in frame.f_locals.values()
            if isinstance(value, Row)]
    return rows[-1] if rows else None


@contextmanager
def expecting_shapes(toml):
    """Turns a missing key or a row of the wrong shape, which Python meets before any rule does, into a fault."""
    try:
        yield
    except KeyError as error:
        raise Unreadable(toml.place("", error.args[0]), f"{error} is missing, or names nothing") from error
    except (IndexError, TypeError, ValueError, AttributeError, ArithmeticError) as error:
        reader = traceback.extract_tb(error.__traceback__)[-1]
        row = row_in_hand(error)
        raise Unreadable(Place(toml.path, 1) if row is None else row.place(),
                         f"a row has the wrong length or a value the wrong kind ({error}), "
                         f"met at {reader.filename}:{reader.lineno}: {reader.line}") from error
