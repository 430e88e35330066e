#!/usr/bin/env python3
"""Checks the sources in content/ and, when they are sound, writes the game's sheets and language files."""
import argparse
import sys
from pathlib import Path

from content import CONTENT_FOLDER, Content, misshapen
from sheets import sheet_files
from source import Unreadable


def make(folder):
    """The faults of the sources, and if there are none, the files: name -> content."""
    try:
        content = Content(folder)
    except Unreadable as unreadable:
        return [unreadable.fault], {}
    try:
        faults = content.story.faults + content.texts.faults
        return faults, {} if faults else sheet_files(content) | content.texts.language_files()
    except (LookupError, TypeError, ValueError, ArithmeticError) as error:
        return [misshapen(content.model, error).fault], {}


def write(files, folder):
    """Each file is replaced in one step: a running game or test may be reading it."""
    for name, text in files.items():
        path = folder / name
        path.parent.mkdir(parents=True, exist_ok=True)
        fresh = path.with_suffix(".new")
        fresh.write_bytes(text.encode())
        fresh.replace(path)


def main():
    parser = argparse.ArgumentParser(description=__doc__)
    parser.add_argument("output", nargs="?", type=Path, help="folder for the files; without it the sources are only checked")
    parser.add_argument("--sources", type=Path, default=CONTENT_FOLDER, help="another folder in place of content/")
    arguments = parser.parse_args()
    faults, files = make(arguments.sources)
    if faults:
        sys.exit("\n".join(map(str, faults)))
    if arguments.output:
        write(files, arguments.output)
    else:
        print("No faults.")


if __name__ == "__main__":
    main()
