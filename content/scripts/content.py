"""All sources of content/, read."""
from pathlib import Path

from chats import Story
from economy import Economy
from source import TomlFile, expecting_shapes
from texts import Texts

CONTENT_FOLDER = Path(__file__).resolve().parents[1]


def read_economy(folder=CONTENT_FOLDER):
    model = TomlFile(folder / "economy/model.toml")
    with expecting_shapes(model):
        return Economy(model)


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
