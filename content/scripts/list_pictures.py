#!/usr/bin/env python3
"""Prints the resource path of every picture that the sheets and texts name, and what it shows."""
from content import Content
from economy import BONNET, BUMPER, CLASSES, DECAL, ENGINE, EXHAUST, PAINT, SUSPENSION, WHEEL, WING
from sheets.cars import car_name
from sheets.parts import engine_icon
from sheets.races import rival_id
from texts import LANGUAGES, PICTURE_ROOM

ICON_STEMS = {BONNET: "Hood", WING: "Tail", PAINT: "refit_color", DECAL: "refit_decal", WHEEL: "Wheel",
              EXHAUST: "Exhaust", BUMPER: "FrontSplitter"}


def people(content):
    for key in content.texts.by_key:
        if key.startswith("txt_role_name_"):
            yield f"role/{key.removeprefix('txt_role_name_')}", content.texts.english(key)


def chat_pictures(content):
    for chat in content.story.chats.values():
        for line in chat.lines.values():
            if line.kind == "picture":
                yield f"_dialog/{line.words.en}", f"sent in {chat.id}"
                yield f"_dialog/{line.words.en}_blur", "the same, blurred"


def cars(content):
    for car in content.economy.cars.values():
        yield f"cars/ico_{car.id}", car_name(content, car)
        yield f"Icons/reward_ico_car_{car.id}", f"{car_name(content, car)} as a prize"
        if car.chapter:
            yield f"_leveIBg/bg_{car.id}_paper", f"market card of the {car_name(content, car)}"
    for rank, car_class in enumerate(CLASSES):
        yield f"cars/{rival_id(rank)}", f"rival of class {car_class}"
    for king in content.economy.kings:
        yield f"plomek/{king}", content.texts.english(f"txt_name_Plomek_id_{king}")


def part_paths(part):
    """The tuning room finds paints and decals by id, the boxes find them by their place in the list."""
    if part.group == SUSPENSION:
        yield "_refit_item/icon_Shockabsorber_001"
    elif part.group == ENGINE:
        yield f"_refit_item/{engine_icon(part)}"
    else:
        yield f"_refit_item/ico_{ICON_STEMS[part.group]}_{part.id}"
    if part.group in (PAINT, DECAL) and part.star:
        yield f"_refit_item/ico_{ICON_STEMS[part.group]}_{part.order:03}"


def parts(content):
    for part in content.economy.parts:
        paint = content.part_looks["paints"].get(part.id)
        about = " ".join(paint) if paint else f"{part.title}, star {part.star}"
        yield from ((path, about) for path in part_paths(part))
        if part.group == DECAL:
            yield from ((f"_Refit/decals/{part.id}_{side}", f"{about}, on the car") for side in ("side", "top"))


def shop_and_achievements(content):
    for pack in content.economy.packs:
        yield pack.id, content.texts.english(f"txt_store_commodity_name_{pack.id}")
    for group, word in enumerate(content.model["achievements"], 1):
        yield f"achievement/ico_achieve_{group}", f"{word}: {content.texts.english(f'txt_achievement_des_{group}01')}"


def named_by_texts(content):
    for entry in content.texts.entries:
        if entry.room == PICTURE_ROOM:
            yield from ((entry.text(language).format(car_class), entry.keys[0]) for language in LANGUAGES for car_class in CLASSES)


def named_pictures(content):
    kinds = (people, chat_pictures, cars, parts, shop_and_achievements, named_by_texts)
    return dict(picture for kind in kinds for picture in kind(content))


def main():
    for path, about in named_pictures(Content()).items():
        print(f"{path}\t{about}")


if __name__ == "__main__":
    main()
