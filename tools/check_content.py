#!/usr/bin/env python3
"""Lists the templates, keys, texts, pictures, models and sounds that code, templates and sheets ask for in vain.

    check_content.py [PROJECT [GENERATED]]

A line of code may ask in vain only under a comment "// optional: WHY". A name that is put together at run time
("cars/ico_{0}", "role/" + id) only needs one file or text that fits it.
The store's catalogue is held against the sheet of packs, and keys may not be named after those of the main screen.
Names and stored keys in scripts must be made of words that occur anywhere.
"""
import csv
import io
import json
import re
import sys
from dataclasses import dataclass
from pathlib import Path
from xml.parsers import expat

sys.path.insert(0, str(Path(__file__).resolve().parents[1] / "content/scripts"))

from content import Content as Sources
from economy import PEDALS
from list_pictures import named_pictures
from source import Place, Unreadable, read_text

KINDS = {".xml": "template", ".png": "picture", ".ogg": "sound", ".glb": "model"}
FILE_SETTINGS = {"sprite": "picture", "model": "model", "template": "template"}
TEXT_KEY = re.compile(r"(txt|ui)_[\w{}]+")
PATH = re.compile(r"([A-Za-z_]\w*)/[\w/{}+:-]*")
KEY_NAME = re.compile(r"Btn\w+|\w+Btn")
LITERAL = re.compile(r'//.*|\'(?:\\.|[^\'\\])\'|"((?:\\.|[^"\\])*)"')
CREATES = re.compile(r"\b(create<[\w:]+>|createTemplate|openPopup|CreateNewDialog|CreatePopup<\w+>)\($")
MAY_BE_MISSING = re.compile(r"(createIfExists|templateExists|sprites::find|_with)\($")
GIVES_NAME = re.compile(r'([nN]ame = |\{"name", )$')
COMPARES_KEY = re.compile(r"\b(pName|pBtnName|key) [=!]= $")

SCRIPT_NAME = re.compile(r"\b(?:tap(?: twice)?|press|move|hold|shown|gone|reachable|text|reported|set|value) ([A-Za-z]\w+[\w/:]*)")


@dataclass(frozen=True, order=True)
class Wish:
    kind: str  # "text", "key", or that of a file
    name: str
    place: str


class Content:
    """All that is there."""

    def __init__(self, project, generated):
        resources = project / "res"
        files = [file.relative_to(resources) for file in resources.rglob("*") if file.is_file()]
        files = [Path(*file.parts[1:]) if file.parts[0] == "_Named" else file for file in files]
        self.files = {name for file in files for name in (str(file), str(file.with_suffix("")))}
        self.folders = {}  # the kind of file that each holds
        for file in files:
            if len(file.parts) > 1 and file.suffix in KINDS:
                self.folders.setdefault(file.parts[0], KINDS[file.suffix])
        lines = read_text(generated / "language_en.txt").splitlines()
        self.texts = {line.split("=")[0].strip() for line in lines if "=" in line}
        self.keys = set()  # every name that a template gives to something
        self.classes = {"node", "content", "use"}

    def wish_in(self, value, place):
        """What a piece of text asks for, to judge by its form."""
        if TEXT_KEY.fullmatch(value):
            return Wish("text", value, place)
        path = PATH.fullmatch(value)
        if not path or path[1] == "_GLD" or not (path[1] in self.folders or path[1].startswith("_")):
            return None
        return Wish(self.folders.get(path[1], "file"), value, place)

    def has(self, wish):
        names = {"text": self.texts, "key": self.keys, "component": self.classes}.get(wish.kind, self.files)
        if wish.name in names:
            return True
        shared = wish.name.replace("_Refit/{0}/", "_Refit/")  # as GameCarHandler::createPart finds a part for any car
        form = re.sub(r"\{[^}]*\}", ".*", shared.replace("+", r"\+")) + (".*" if wish.name[-1] in "/_" else "")
        return ".*" in form and any(re.fullmatch(form, name) for name in names)


def wishes_of_code(project, content):
    for file in sorted((project / "src").rglob("*.[ch]*")):
        source = read_text(file)
        content.classes.update(re.findall(r"^COMPONENT\((\w+)\)", source, re.MULTILINE))
        if file.is_relative_to(project / "src" / "engine"):
            continue
        lines = source.splitlines()
        for number, (above, line) in enumerate(zip(["", *lines], lines), 1):
            if "// optional: " in above:
                continue
            place = f"{file.relative_to(project)}:{number}"
            for found in LITERAL.finditer("" if line.startswith("#include") else line):
                value, before = found[1], line[: found.start()]
                if not value or MAY_BE_MISSING.search(before):
                    continue
                if line[found.end() :].startswith(" +") and value[-1] not in "/_":
                    value += "{}"
                if wish := content.wish_in(value, place):
                    yield wish
                elif CREATES.search(before):
                    yield Wish("template", value, place)
                elif GIVES_NAME.search(before):
                    content.keys.add(value)
                elif KEY_NAME.fullmatch(value) or (COMPARES_KEY.search(before) and value[0].isupper()):
                    yield Wish("key", value, place)


def wishes_of_scenes(project):
    """A scene is opened by the name of its number."""
    file = Path("src/core/scene_id.h")
    for name in re.findall(r"^\s+(\w+) = \d+,", read_text(project / file), re.MULTILINE):
        yield Wish("template", f"_Scene/{name}", str(file))


def elements_of(file, project):
    """The place, tag and attributes of each."""
    elements = []
    parser = expat.ParserCreate()
    parser.StartElementHandler = lambda tag, attributes: elements.append(
        (f"{file.relative_to(project)}:{parser.CurrentLineNumber}", tag, attributes))
    try:
        parser.Parse(read_text(file), True)
    except expat.ExpatError as error:
        raise Unreadable(Place(file, error.lineno), f"broken XML: {expat.ErrorString(error.code)}") from None
    return elements


def wishes_of_template(file, project, content):
    wishes = []
    for place, tag, attributes in elements_of(file, project):
        if tag not in content.classes:
            wishes.append(Wish("template", "_" + tag.replace(".", "/") if "." in tag else f"_Kit/{tag}", place))
        for name, given in attributes.items():
            value = re.sub(r"\$\w+", "{}", re.sub(r"\$\w+:", "", given))
            content.keys.add(value)
            if name == "code":
                wishes += [Wish("component", word, place) for word in value.split() if word != "{}"]
            elif wish := content.wish_in(value, place):
                wishes.append(wish)
            elif name in FILE_SETTINGS and value.strip("{}"):
                wishes.append(Wish(FILE_SETTINGS[name], value, place))
    return wishes


def wishes_of_sheets(generated, content):
    for file in sorted(generated.glob("_GLD/*.csv")):
        for number, row in enumerate(csv.reader(io.StringIO(read_text(file), newline="")), 1):
            yield from filter(None, (content.wish_in(cell, f"{file.name}:{number}") for cell in row))


def wishes_of_rows(sources):
    """What the game finds by the id in a row."""
    for path, about in named_pictures(sources).items():
        yield Wish("picture", path, about)
    for car in sources.economy.cars.values():
        models = [f"cars/car_{car.id}{form}" for form in ("", "_far", "_race")]
        models += [f"parts/car_{car.id}"] if car.kind != PEDALS else []
        yield from (Wish("model", f"models/{model}", f"the car {car.id}") for model in models)
    for event, (_, _, popup, _) in sources.economy.activities.items():
        if popup:
            yield Wish("template", popup, f"the event {event}")


def lacking(project, generated, more_wishes):
    """The first wish for each thing that is not there."""
    content = Content(project, generated)
    wishes = [*wishes_of_code(project, content), *wishes_of_scenes(project), *wishes_of_sheets(generated, content)]
    wishes += more_wishes
    for file in sorted((project / "res").rglob("*.xml")):
        if not file.relative_to(project / "res").parts[0].startswith("Styles"):
            wishes += wishes_of_template(file, project, content)
    firsts = {wish.name: wish for wish in reversed(wishes)}
    return sorted(wish for wish in firsts.values() if not content.has(wish))


def catalogue_flaws(project, generated):
    """The store must sell exactly the packs that cost money, at the sheet's prices, and in a way that takes clicks."""
    file = Path("res/_Named/StoreCatalogue.json")
    try:
        products = {product["id"]: product for product in json.loads(read_text(project / file))["products"]}
    except (ValueError, KeyError, TypeError) as error:
        yield f"{file}: cannot be read: {error}"
        return
    rows = csv.DictReader(io.StringIO(read_text(generated / "_GLD/Kestovan - StoreGLD.csv"), newline=""))
    prices = {row["商品id"]: round(100 * float(row["消费数值"])) for row in rows if row["消费类型"] == "USD"}
    for pack in sorted(products.keys() | prices.keys()):
        if pack not in prices:
            yield f"{file}: {pack} is no pack that costs money"
        elif pack not in products:
            yield f"{file}: {pack} is missing"
        elif products[pack].get("cents") != prices[pack]:
            yield f"{file}: {pack} must cost {prices[pack]} cents, as in the sheet"
        elif products[pack].get("type") != 0:
            yield f"{file}: {pack} must be of type 0, else its key ignores clicks"


def keys_that_do_more(project):
    """The main screen answers to a key's name wherever the key is. One that is meant to says so with `buttonName`."""
    source = read_text(project / "src/framework/game/game_manager_keys.cpp")
    taken = set(re.findall(r'"(\w*Btn\w*)"', source))
    for file in sorted((project / "res").rglob("*.xml")):
        if file.is_relative_to(project / "res/_Hud"):
            continue
        for place, _, attributes in elements_of(file, project):
            if attributes.get("handleNameSignal") == "false" or "buttonName" in attributes:
                continue
            attributes.pop("argument", None)  # only the key's own popup hears it
            for name in taken.intersection(attributes.values()):
                yield (f'{place}: a key named {name} also does what that of the main screen does; rename it, or write '
                       f'handleNameSignal="false", or buttonName="{name}" if that is meant')


def mistyped_in_scripts(project, generated):
    """A script passes when it waits for the end of what nothing is called, or sets a key that nothing reads."""
    sources = [*(project / "src").rglob("*.[ch]*"), *(project / "res").rglob("*.xml"), *generated.glob("_GLD/*.csv")]
    known = set(re.findall(r"[A-Za-z]+", "\n".join(f"{file.stem} {read_text(file)}" for file in sources)))
    for file in sorted((project / "tests/scripts").rglob("*.play")):
        for number, line in enumerate(read_text(file).splitlines(), 1):
            for name in SCRIPT_NAME.findall(re.sub(r'"[^"]*"', '""', line).split("#")[0]):
                if lost := set(re.findall(r"[A-Za-z]+", name)) - known:
                    yield (f"{file.relative_to(project)}:{number}: {name} is mistyped, or gone: "
                           f"no code, template or sheet has {', '.join(sorted(lost))}")


def main(project=Path(__file__).resolve().parents[1], generated=None):
    project = Path(project).resolve()
    generated = Path(generated or project / "build" / "generated")
    if not generated.is_dir():
        sys.exit(f"{generated} is missing: tools/build.sh makes it")
    try:
        missing = lacking(project, generated, wishes_of_rows(Sources(project / "content")))
        flaws = [*catalogue_flaws(project, generated), *keys_that_do_more(project),
                 *mistyped_in_scripts(project, generated)]
    except Unreadable as unreadable:
        sys.exit(str(unreadable.fault))
    faults = [f"{wish.place}: there is no {wish.kind} {wish.name}" for wish in missing] + flaws
    print(*faults, f"content check: {len(faults)} to mend", sep="\n")
    return 1 if faults else 0


if __name__ == "__main__":
    sys.exit(main(*sys.argv[1:]))
