#!/usr/bin/python3
"""Checks the sources in content/ and, when they are sound, writes the game's sheets and language files."""
import argparse
import fcntl
import os
import sys
from pathlib import Path

from checks import find_faults
from content import CONTENT_FOLDER, Content
from line_breaks import LineBreaks
from sheets import sheet_files
from source import Unreadable, expecting_shapes


def make(folder, is_draft=False, only_check=False):
    """The faults of the sources, and if there are none, the files: name -> content."""
    faults = []
    try:
        content = Content(folder, is_draft)
        with expecting_shapes(content.model):
            for fault in find_faults(content):
                faults.append(fault)
            if faults:
                return faults, {}
            if not only_check:
                content.mark_breaks = LineBreaks(content.texts).mark
            return [], sheet_files(content) | content.texts.language_files(content.mark_breaks)
    except Unreadable as unreadable:
        return faults or [unreadable.fault], {}       # an earlier fault is the likelier cause


def write(files, folder):
    """Replaces each file that has changed, in one step: a running game or test may be reading it. Sheets and language
    files that nothing makes any more are deleted, else the game would miss them only in a fresh checkout."""
    folder.mkdir(parents=True, exist_ok=True)
    lock = os.open(folder, os.O_RDONLY)
    fcntl.flock(lock, fcntl.LOCK_EX)                 # a writer may try a draft while a build runs
    for name, text in files.items():
        path, data = folder / name, text.encode()
        if path.is_file() and path.read_bytes() == data:
            continue
        path.parent.mkdir(exist_ok=True)
        fresh = path.with_suffix(".new")
        fresh.write_bytes(data)
        fresh.replace(path)
    for path in [*folder.glob("_GLD/Kestovan - *"), *folder.glob("language_*")]:
        if str(path.relative_to(folder)) not in files:
            path.unlink()
    os.close(lock)


def main():
    parser = argparse.ArgumentParser(description=__doc__)
    parser.add_argument("output", nargs="?", type=Path, help="folder for the files; without it the sources are only checked")
    parser.add_argument("--sources", type=Path, default=CONTENT_FOLDER, help="another folder in place of content/")
    parser.add_argument("--draft", action="store_true", help="let chats be English where they are not translated yet")
    arguments = parser.parse_args()
    faults, files = make(arguments.sources, arguments.draft, only_check=not arguments.output)
    if faults:
        sys.exit("\n".join(map(str, dict.fromkeys(faults))))
    if arguments.output:
        write(files, arguments.output)
    else:
        print("No faults.")


if __name__ == "__main__":
    main()
