"""One name for one thing: the game and its customers say what the glossary of texts/README.md says."""
import re

from source import Fault, filled_lines

BETWEEN_NAMES = re.compile(r", | \(")
STRUCK = re.compile(r" ~~(.+?)~~")
WITHOUT_BLANKS = ("zh", "tw", "ja", "ko")            # a name may stand in the middle of other letters
PARTS, CURRENCIES = "txt_refit_tyoe_", ("txt_currency_name_gold", "txt_currency_name_gem", "txt_power_name_driveoil",
                                        "ui_currency_popularity")


def read_glossary(folder):
    """Its rows, each with its place: language -> the thing's name and the words that no chat may use for it."""
    table = [(place, line.strip("| ").split(" | ")) for place, line in filled_lines(folder / "README.md") if line.startswith("| ")]
    languages = table[0][1]
    return [(place, {language: (BETWEEN_NAMES.split(STRUCK.sub("", cell))[0], STRUCK.findall(cell))
                     for language, cell in zip(languages, cells)})
            for place, cells in table[1:] if len(cells) == len(languages)]


def names(content):
    """Of parts and currencies, as their rooms show them."""
    rows = {row["en"][0].casefold(): (place, row) for place, row in read_glossary(content.texts.folder)}
    for key, entry in content.texts.by_key.items():
        if not key.startswith(PARTS) and key not in CURRENCIES:
            continue
        place, row = rows.get(entry.text("en").casefold(), (None, {}))
        if not row:
            yield Fault(entry.place, f"'{entry.text('en')}' is missing in the glossary of texts/README.md")
        for language, (name, _) in row.items():
            if name.casefold() != entry.text(language).casefold():
                yield Fault(place, f"{language}: the glossary says '{name}', but {key} says '{entry.text(language)}'")


def pattern(language, rows):
    """Finds names and struck words; the longest comes first, since 引擎盖 (bonnet) holds 引擎 (a struck engine)."""
    words = {word for _, row in rows for word in (row[language][0], *row[language][1])}
    start = "" if language in WITHOUT_BLANKS else r"(?<!\w)"
    return re.compile(start + f"({'|'.join(map(re.escape, sorted(words, key=len, reverse=True)))})", re.I)


def chats(content):
    rows = read_glossary(content.texts.folder)
    right_names = {(language, word.casefold()): name
                   for _, row in rows for language, (name, struck) in row.items() for word in struck}
    patterns = {language: pattern(language, rows) for language in rows[0][1]}
    for words in (words for chat in content.story.chats.values() for words in chat.all_words()):
        for language, (place, text) in {"en": (words.place, words.en), "zh": (words.place, words.zh), **words.translations}.items():
            for word in patterns[language].findall(text):
                if name := right_names.get((language, word.casefold())):
                    yield Fault(place, f"'{word}' is called '{name}' in the glossary of texts/README.md")


RULES = (names, chats)
