#!/usr/bin/env python3
"""Plays a chat with chance answers, for reading it aloud."""
import argparse
import random

from chats import BRANCHES, LOST, TRANSLATED, Story
from content import CONTENT_FOLDER


def play(story, chat, language):
    tale_tag = None
    for act in chat.acts:
        line = story.lines.get(chat.first(act))
        while line:
            words = line.words
            if line.tale:
                tales = chat.tales[line.tale]
                tale_tag, words = random.choice([(tag, text) for tag, text in tales if tag == tale_tag] or tales)
            if line.kind not in BRANCHES:
                print(f"{line.who:>10}  {words.in_language(language) or f'({line.kind})'}")
            if line.kind in LOST:
                return
            line = story.lines.get(random.choice(line.targets() or [""]))
        print(f"{'':10}  ...")


def main():
    story = Story(CONTENT_FOLDER / "story")
    parser = argparse.ArgumentParser(description=__doc__)
    parser.add_argument("chat", choices=story.chats, metavar="CHAT", help="its id, such as S_Beatles")
    parser.add_argument("language", nargs="?", choices=("en", "zh", *TRANSLATED), default="en")
    arguments = parser.parse_args()
    play(story, story.chats[arguments.chat], arguments.language)


if __name__ == "__main__":
    main()
