"""The rules that the game relies on. Each is a function of the content that yields its faults."""
from . import cars, chats, glossary, levels, orders, parts, rewards, shop, texts


def find_faults(content):
    yield from content.story.faults + content.texts.faults
    for topic in (levels, cars, parts, rewards, shop, orders, chats, texts, glossary):
        for rule in topic.RULES:
            yield from rule(content)
