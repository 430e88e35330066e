"""All sources of content/, read."""
from pathlib import Path

from chats import Story
from economy import Economy
from source import TomlFile, Unreadable
from texts import Texts

CONTENT_FOLDER = Path(__file__).resolve().parents[1]


def read_economy(folder=CONTENT_FOLDER):
    model = TomlFile(folder / "economy/model.toml")
    try:
        return Economy(model)
    except (LookupError, TypeError, ValueError, ArithmeticError) as error:
        raise misshapen(model, error) from error


def misshapen(toml, error):
    """The fault for a missing key or a row of the wrong shape, which Python meets before any check does."""
    if isinstance(error, KeyError):
        return Unreadable(toml.place("", error.args[0]), f"{error} is needed and missing, or names nothing")
    return Unreadable(toml.place(""), f"a row has the wrong length or a value the wrong kind: {error}")


class Content:
    def __init__(self, folder=CONTENT_FOLDER):
        self.economy = read_economy(folder)
        self.model = self.economy.model
        self.roster = TomlFile(folder / "cars/roster.toml")
        self.part_looks = TomlFile(folder / "cars/parts.toml")
        self.tutorial_steps = TomlFile(folder / "analytics/tutorial_steps.toml")
        self.story = Story(folder / "story")
        self.texts = Texts(folder / "texts")

    def engine_sound(self, part):
        return next((folder for folder, engines in self.part_looks["engine_sounds"].items() if part.id in engines), "")
