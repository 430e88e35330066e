#!/usr/bin/env python3
"""Checks what the sources include against the house in architecture.md.

    check_includes.py SOURCES [PAGE]

SOURCES is the folder that holds the house. PAGE shows the house in a block marked "house": one floor a line, the roof
first, folders before the "#". A file may include its own folder and the floors below; folders on one floor do not know
each other. Files beside the folders, such as main.cpp, see everything. No header may lead back to itself.

It also reports a top-level type that is defined twice, which the linker would merge without a word, and one of a source
file that no header announces and no unnamed namespace hides.
"""
import re
import sys
from collections import deque
from pathlib import Path

INCLUDE = re.compile(r'\s*#\s*include\s*"([^"]+)"')

DEFINITION = re.compile(r"(?:class|struct|enum class|enum) (\w+)(?: final)?(?: :[^:;][^;]*)?(?: \{|$)")
ANNOUNCEMENT = re.compile(r"\b(?:class|struct) (\w+);")


def read_house(page):
    """Folder -> floor, counted from the ground."""
    block = re.search(r"^```house\n(.*?)^```", page.read_text(encoding="utf-8"), re.S | re.M)
    if not block:
        sys.exit(f"{page}: no block marked house")
    floors = [line.split("#")[0].split() for line in reversed(block[1].splitlines())]
    return {folder: number for number, folders in enumerate(floors) for folder in folders}


def read_includes(root):
    """(file, line, included file) for each include of a file of the project; paths below root."""
    for file in sorted(root.rglob("*")):
        if file.suffix not in (".h", ".cpp"):
            continue
        for line, text in enumerate(file.read_text(encoding="utf-8").splitlines(), 1):
            if match := INCLUDE.match(text):
                places = [(folder / match[1]).resolve() for folder in (file.parent, root)]
                if found := next((place for place in places if place.is_file() and place.is_relative_to(root)), None):
                    yield file.relative_to(root), line, found.relative_to(root)


def wrong_ways(includes, house):
    for file, line, target in includes:
        if len(file.parts) == 1:
            continue
        here, there = file.parts[0], target.parts[0]
        if here not in house:
            yield f"{file}:{line}: {here}/ is missing in the house"
        elif here != there and house.get(there, len(house)) >= house[here]:
            where = "beside" if house.get(there) == house[here] else "above"
            yield f"{file}:{line}: includes {target}, which lies {where} {here}/"


def circles(includes):
    """The shortest way back to itself for each header that has one, unless it lies on a way shown before."""
    steps = {}
    for file, line, target in includes:
        steps.setdefault(file, {}).setdefault(target, line)
    shown = set()
    for start in steps:
        came_from, queue = {}, deque([start])
        while queue and start not in came_from:
            file = queue.popleft()
            for target in steps.get(file, ()):
                if target not in came_from:
                    came_from[target] = file
                    queue.append(target)
        if start in came_from and start not in shown:
            way = [start]
            while len(way) == 1 or way[-1] != start:
                way.append(came_from[way[-1]])
            way.reverse()
            shown.update(way)
            yield "circle: " + ", ".join(f"{a}:{steps[a][b]} includes {b}" for a, b in zip(way, way[1:]))


def top_level_types(root):
    """(file, line, name) of each type outside all namespaces. The formatter begins them at the start of a line."""
    for file in sorted([*root.rglob("*.h"), *root.rglob("*.cpp")]):
        text = re.sub(r'R"(\w*)\(.*?\)\1"|//[^\n]*|\'(?:\\.|[^\'\\])\'|"(?:\\.|[^"\\\n])*"',
                      lambda found: "\n" * found[0].count("\n"), file.read_text(encoding="utf-8"), flags=re.S)
        depth = 0
        for line, words in enumerate(text.splitlines(), 1):
            if depth == 0 and (match := DEFINITION.match(words)):
                yield file.relative_to(root), line, match[1]
            depth += words.count("{") - words.count("}")


def clashes(root):
    announced = {name for file in root.rglob("*.h") for name in ANNOUNCEMENT.findall(file.read_text(encoding="utf-8"))}
    firsts = {}
    for file, line, name in top_level_types(root):
        if (first := firsts.setdefault(name, f"{file}:{line}")) != f"{file}:{line}":
            yield f"{file}:{line}: {name} is defined at {first} already"
        elif file.suffix == ".cpp" and name not in announced:
            yield f"{file}:{line}: {name} has no header, so it belongs in an unnamed namespace"


def main(sources, page=Path(__file__).parent.parent / "docs/architecture.md"):
    includes = list(read_includes(Path(sources).resolve()))
    if not includes:
        sys.exit(f"{sources}: no sources that include each other")
    problems = [*wrong_ways(includes, read_house(Path(page))), *circles(includes), *clashes(Path(sources).resolve())]
    print("\n".join(problems) or f"{len(includes)} includes, all downwards, no circle")
    return bool(problems)


if __name__ == "__main__":
    if len(sys.argv) not in (2, 3):
        sys.exit(__doc__)
    sys.exit(main(*sys.argv[1:]))
