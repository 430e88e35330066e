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
    """A list of a TOML file that can tell where it stands: on the first line from its key on that holds all its cells.

    When a reader fails, the row that was read last is the likely cause."""
    read_last = None

    def __init__(self, cells, file, table, key):
        super().__init__(cells)
        self.place = lambda: file.place(table, key, [cell for cell in cells if not isinstance(cell, (list, dict))])

    def __iter__(self):
        Row.read_last = self
        return super().__iter__()

    def __getitem__(self, index):
        Row.read_last = self
        return super().__getitem__(index)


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
        return Row([self._with_rows(cell, table, key) for cell in value], self, table, key)

    def place(self, table, word="", cells=()):
        """From the head of `table` on the first line that holds `word`, and from there the first that holds all `cells`."""
        def whole(*words):
            return [re.compile(rf"(?<!\w){re.escape(str(word))}(?!\w)") for word in words if word != ""]

        lines = [(place, line.partition("#")[0]) for place, line in filled_lines(self.path)]
        found = 0
        for patterns in ([re.compile(rf"^\[+{re.escape(table)}[].]")], whole(word), whole(*cells)):
            found = next((i for i in range(found, len(lines)) if all(each.search(lines[i][1]) for each in patterns)), found)
        return lines[found][0]

    def fault(self, table, word, text):
        return Fault(self.place(table, word), text)


@contextmanager
def expecting_shapes(toml):
    """Turns a missing key or a row of the wrong shape, which Python meets before any rule does, into a fault."""
    Row.read_last = None
    try:
        yield
    except KeyError as error:
        raise Unreadable(toml.place("", error.args[0]), f"{error} is missing, or names nothing") from error
    except (IndexError, TypeError, ValueError, AttributeError, ArithmeticError) as error:
        reader = traceback.extract_tb(error.__traceback__)[-1]
        row = Row.read_last
        raise Unreadable(Place(toml.path, 1) if row is None else row.place(),
                         f"a row has the wrong length or a value the wrong kind ({error}), "
                         f"met at {reader.filename}:{reader.lineno}: {reader.line}") from error
