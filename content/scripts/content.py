"""All sources of content/, read."""
from pathlib import Path

from chats import Story
from economy import Economy, StoryCue
from source import TomlFile, expecting_shapes
from texts import Texts

CONTENT_FOLDER = Path(__file__).resolve().parents[1]


class Content:
    def __init__(self, folder=CONTENT_FOLDER, is_draft=False):
        self.is_draft = is_draft                     # chats may lack translations
        self.mark_breaks = lambda text, language: text   # `LineBreaks.mark` when the game's files are made
        self.model = TomlFile(folder / "economy/model.toml")
        self.roster = TomlFile(folder / "cars/roster.toml")
        self.part_looks = TomlFile(folder / "cars/parts.toml")
        self.tutorial_steps = TomlFile(folder / "analytics/tutorial_steps.toml")
        self.story = Story(folder / "story")
        self.texts = Texts(folder / "texts")
        names = {car: self.texts.by_key.get(f"txt_name_car_{car}") for car in self.roster}
        self.car_ids = {name.text("en"): car for car, name in names.items() if name}
        with expecting_shapes(self.model):
            self.economy = Economy(self.model, self._story_cues(), self._repairs_by_video(), self._payers_of_parts())

    def _story_cues(self):
        arrivals = {chat.id: chat.comes for chat in self.story.chats.values() if chat.comes}
        return [StoryCue(cue, self.car_ids.get(subject, subject), chat, comes.level, comes.seconds)
                for chat, comes in arrivals.items() for cue in comes.cues for subject in comes.subjects or [""]]

    def _repairs_by_video(self):
        return {chat.id: chat.repairs for chat in self.story.chats.values() if any(line.may_skip for line in chat.lines.values())}

    def _payers_of_parts(self):
        return [chat.id for chat in self.story.chats.values() if any(line.sum and line.sum.of == "parts" for line in chat.lines.values())]

    def engine_sound(self, part):
        return next((folder for folder, engines in self.part_looks["engine_sounds"].items() if part.id in engines.ids()), "")
