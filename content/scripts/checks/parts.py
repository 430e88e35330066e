"""Tuning parts and boxes."""
from collections import Counter

from content import CONTENT_FOLDER
from economy import BONNET, BUMPER, CASH, DECAL, ENGINE, EXHAUST, LOOKS, PAINT, PERFORMANCE, SUSPENSION, WHEEL, WING

from .cars import is_colour

TAPPED_BY_THE_LESSON = {PAINT: 5, DECAL: 4, WING: 2, WHEEL: 2}
BOUGHT_BY_THE_LESSON = {PAINT: 3, DECAL: 2, WING: 0, WHEEL: 0}     # places among the listed parts; the wheel is the last

WISHES = (PAINT, DECAL, BUMPER, WING, BONNET, WHEEL, ENGINE, EXHAUST)       # of R_Modify_car, and the suspension
WISHED_FROM_LEVEL = {WHEEL: 3}                       # the game leaves out a wish that the order doesn't pay

IMPROVED_FIGURES = ("加速", "操控", "极速")             # all that a race counts


def listed(content, group):
    return [part for part in content.economy.parts if part.group == group and part.is_tuning_part]


def catalogue(content):
    parts, model = content.economy.parts, content.model
    place = ("parts", "groups")
    for part, count in Counter(part.id for part in parts).items():
        if count > 1:
            yield model.fault(*place, f"two parts have the id {part}")
    for group in {*map(str, WISHES)} ^ {str(part.group) for part in parts if part.is_tuning_part}:
        yield model.fault("parts", "groups", f"the group {group} of parts is unknown or empty")
    known = {part.id for part in parts} | {str(part.group) for part in parts}
    for table in ("prices", "score"):
        for name in model["parts"][table]:
            if name not in known:
                yield model.fault(f"parts.{table}", name, f"there is no part or group {name}")
    if {part.tab for part in parts} - {LOOKS, PERFORMANCE}:
        yield model.fault(*place, f"the tabs are {LOOKS} and {PERFORMANCE}")
    for group, count in TAPPED_BY_THE_LESSON.items():
        if len(listed(content, group)) < count:
            yield model.fault(*place, f"the tuning lesson needs {count} parts in group {group}")
    if any(part.currency != CASH for part in listed(content, WHEEL)[:2]):
        yield model.fault(*place, "the first two wheels must cost cash, else the tuning lesson hangs")
    for key in ("stock_wheels", "stock_engines"):
        if len(model["parts"][key]) != 4:
            yield model.fault("parts", key, f"{key} needs four ids")
    for figure, _ in model["parts"]["score"].values():
        if figure not in IMPROVED_FIGURES:
            yield model.fault("parts", figure, f"a part improves one of {' '.join(IMPROVED_FIGURES)}, not {figure}")


def lesson(content):
    """The lesson tops the player's cash up to the price of its last part only."""
    bought = [part for group, place in BOUGHT_BY_THE_LESSON.items() for part in listed(content, group)[place:place + 1]]
    for part in bought:
        if part.currency != CASH or part.cost > bought[-1].cost:
            yield content.model.fault("parts", "prices", f"the tuning lesson loses the part {part.id} unless it costs no more cash than {bought[-1].id}")


def wishes(content):
    """An order to tune a car must leave a gain to whoever fits the cheapest part that would do."""
    economy, model = content.economy, content.model
    cheapest = {group: min(part.cost for part in listed(content, group) if part.currency == CASH) for group in WISHES}
    for level in economy.levels:
        pay = economy.tuning_pay(level.number)
        if level.suspension_price >= pay:
            yield model.fault("levels", "suspension", f"at level {level.number} the suspension costs {level.suspension_price}, and who wishes for it pays {pay}")
        for group, price in cheapest.items():
            if price >= pay and level.number >= WISHED_FROM_LEVEL.get(group, 1):
                yield model.fault("orders", "loop", f"at level {level.number} R_Modify_car pays {pay}, and the cheapest part of group {group} costs {price}")


def looks(content):
    file = content.part_looks
    for part in content.economy.parts:
        if part.group == PAINT and part.id not in file["paints"]:
            yield file.fault("paints", None, f"the paint {part.id} has no colour")
        if part.group == ENGINE and not content.engine_sound(part):
            yield file.fault("engine_sounds", None, f"the engine {part.id} has no sound")
    for folder in file["engine_sounds"]:
        if not (CONTENT_FOLDER.parent / "res/engine_sound" / folder / "high_off.ogg").is_file():
            yield file.fault("engine_sounds", folder, f"these engines lack res/engine_sound/{folder}/high_off.ogg")
    paints = {part.id for part in content.economy.parts if part.group == PAINT}
    for paint, row in file["paints"].items():
        if paint not in paints or len(row) < 2 or not is_colour(row[1]) or row[2:] not in ([], ["matte"]):
            yield file.fault("paints", paint, 'expected the id of a paint = [name, "RRGGBB"] or [name, "RRGGBB", "matte"]')


def boxes(content):
    model = content.model
    free, paid = model["boxes"]["free"], model["boxes"]["gem"]
    for name, box in model["boxes"].items():
        for group, weight in box["draws"]:
            if not listed(content, group) or weight < 1:
                yield model.fault("boxes", name, f"the group {group} is empty or has no weight")
            if box is free and any(part.melts_into for part in listed(content, group)):
                yield model.fault("boxes", name, f"the free box would print coins: the parts of group {group} melt into some")
    if paid["id"] != 2 or free["id"] == 2:
        yield model.fault("boxes", "gem", "the game takes box 2 for the one that costs coins")
    if max(part.melts_into for part in content.economy.parts) * paid["count"] > paid["cost"] / 2:
        yield model.fault("boxes", "gem", "melting the parts of the box pays back more than half of it")
    for group in {part.group for part in content.economy.parts if part.tab == PERFORMANCE}:
        if not any(part.star == 1 for part in listed(content, group)):
            yield model.fault("parts", "groups", f"the coin box needs a part of star 1 in the performance group {group}")


def kings(content):
    file = content.part_looks
    groups = {part.id: part.group for group in (WING, BUMPER, BONNET, WHEEL) for part in listed(content, group)}
    for king in content.economy.kings:
        if king not in file["kings"]:
            yield file.fault("kings", None, f"the king {king} needs parts of its own")
    for king, parts in file["kings"].items():
        if king not in content.economy.kings:
            yield file.fault("kings", king, f"the economy has no king {king}")
        if len({groups.get(part) for part in parts.ids()} - {None}) != len(parts) or len(parts) > 3:
            yield file.fault("kings", king, "expected up to three of: a wing, a splitter, a bonnet, a rim")


RULES = (catalogue, lesson, wishes, looks, kings, boxes)
