"""Texts: complete, translated, well punctuated, and small enough for their room."""
import re
from collections import Counter
from functools import cache

from content import CONTENT_FOLDER
from economy import CLASSES
from font import Font
from sheets.dormant import BUYERS
from source import Fault, Place
from texts import AS_ENGLISH, LANGUAGES, MARK, PICTURE_ROOM

EASTERN = ("zh", "tw", "ja")
OTHER_FONTS = (*EASTERN, "ko")
OTHER_SCRIPTS = (*OTHER_FONTS, "ru")
ENGLISH_WORD = re.compile(r"\b(the|you|your|with|are|this|of|and|from|for)\b", re.I)
EASTERN_MARKS = "[，。！？：；（）、「」]"
# Language -> what must not occur, and what to do about it
PUNCTUATION = dict.fromkeys(LANGUAGES, (EASTERN_MARKS, "use narrow marks")) | dict.fromkeys(
    EASTERN, (r"[\u2e80-\uffef][,!?:;]", "use the wide marks ，！？：；")) | {
    "fr": (rf"[^\s!?][!?;:](?!\d)|«\S|\S»|[\"“„]|{EASTERN_MARKS}", "put a blank before ! ? ; : and quote with « »"),
    "es": (rf"^[^¡]*!|^[^¿]*\?|[\"“„]|{EASTERN_MARKS}", "open with ¡ or ¿ and quote with « »"),
    "it": (rf"[\"“„]|{EASTERN_MARKS}", "use narrow marks and quote with « »"),
    "de": (rf"[\"«»]|{EASTERN_MARKS}", "use narrow marks and quote with „ “"),
    "ru": (rf"[\"“„]|{EASTERN_MARKS}", "use narrow marks and quote with « »")}
ROOM = re.compile(r"([CDT])([1-9]\d*) ([1-9]\d*)(?:x([1-9]\d*))?(?: with (.+))?")
FONT_FILES = {"T": "NotoSans-CondensedBold.ttf", "D": "NotoSans-CondensedBlackItalic.ttf",
              "C": "NotoSans-CondensedBlackItalic.ttf"}
SMALLEST_SHARE, SMALLEST_SIZE = 0.85, 22             # how far a label may shrink
RIVAL_NAMES = 110

# Keys into whose texts the game puts so many values
FILLED_IN = dict.fromkeys("""
    image_carlevel_icon popup_buycar_x_chapter popup_buycar_cash_order popup_buycar_unlock_tips popup_carking_book_lv
    race_btn_lock_lv_x scene_buycar_edc_broken scene_buycar_role_tip scene_port_txt_barn scene_race_rank_x
    scene_refit_top_des tip_main_barn_unlock_click tip_port_unlock_lv_x txt_car_race_date_tips txt_car_race_level_tips_sp
    txt_car_race_property_tips txt_car_race_star_3_tips txt_car_race_unlock_level_tips txt_car_race_win_tips
    txt_com_gain_by_reach_lv txt_com_unclok_by_login_x txt_com_unclok_by_reach_lv txt_com_unlock_by_lv
    txt_ftue_dialog_70040 txt_store_buy_gem_text ui_shop_taps_for_gift""".split(), 1) | dict.fromkeys(
    ("popup_buycar_unlock_3000", "txt_rv_left_numbers_tips", "txt_show_refit_reward_format"), 2)


@cache
def font(kind):
    return Font(CONTENT_FOLDER.parent / "res/fonts" / FONT_FILES[kind])


def keys_of_colours(content):
    asked = {name: (content.roster, car, name) for car in content.roster for name in content.roster[car].get("colours", {})}
    asked |= {name: (content.part_looks, "paints", paint) for paint, (name, *_) in content.part_looks["paints"].items()}
    return [(*where, "txt_colour_" + name.lower().replace(" ", "_")) for name, where in asked.items()]


def keys_formed_from_ids(content):
    """File, table and word that ask for a text, and its key."""
    economy, model = content.economy, content.model
    asked = [("ladder", car, f"txt_{stem}_{car}") for car in economy.cars for stem in (
        "name_CarConfiguration_id", "name_CarConfiguration_des", "name_car", "buycar_des", "name_curgroup_id")]
    asked += [("kings", king, f"txt_{stem}_Plomek_id_{king}") for king in economy.kings for stem in ("name", "des")]
    asked += [("tasks", "rows", f"txt_task_name_{number + 1}") for number in range(len(model["tasks"]["rows"]))]
    asked += [("achievements", word, f"txt_achievement_{stem}_{number}")
              for number, _, _, word, *_ in economy.achievements() for stem in ("name", "des")]
    asked += [("shop", pack.id, f"txt_store_commodity_name_{pack.id}") for pack in economy.packs]
    asked += [("repair", "names", f"txt_name_ope_type_{name}") for name in model["repair"]["names"].values()]
    asked += [("race", None, f"txt_race_ai_name_{number + 1}") for number in range(RIVAL_NAMES)]
    asked += [("dormant", "wear", f"txt_des_CarAttrition_attrition_{percent}") for percent, *_ in model["dormant"]["wear"]]
    asked += [("dormant", None, f"txt_des_CarDealer_{number + 1}") for number in range(BUYERS)]
    asked += [("dormant", None, f"txt_market_name_{number + 1}") for number in range(len(CLASSES))]
    return [(model, *ask) for ask in asked] + keys_of_colours(content)


def needed_keys(content):
    known = content.texts.by_key
    for file, table, word, key in keys_formed_from_ids(content):
        if key not in known:
            yield file.fault(table, word, f"the text {key} is missing")
    for person in content.story.people:
        if f"txt_role_name_{person.id}" not in known:
            yield Fault(person.place, f"the text txt_role_name_{person.id} is missing")
    for key, count in FILLED_IN.items():
        if key not in known:
            yield Fault(Place(content.texts.folder / "common.txt", 1), f"the game needs the text {key}")
        elif any(f"{{{index}" not in known[key].text("en") for index in range(count)):
            yield Fault(known[key].place, f"the game puts {count} values into {key}: it needs {{0}} and so on")


def flaws_of_punctuation(text, language):
    forbidden, advice = PUNCTUATION[language]
    if re.search(forbidden, text):
        yield advice


def flaws_of_translation(entry, language):
    text, english = entry.written[language], entry.written.get("en", "")
    plain = MARK.sub("", text)
    if Counter(MARK.findall(text)) != Counter(MARK.findall(english)):
        yield "placeholders, tags or line breaks differ from the English ones"
    if re.search("[{}]", plain):
        yield "only numbers stand in braces, as in {0}"
    yield from flaws_of_punctuation(plain, language)
    if language == "en":
        return
    if text == english:
        yield f"the same as English; if that is meant, write '{AS_ENGLISH}'"
    elif left := re.search(r"[A-Za-z]{4,}", plain) if language in OTHER_SCRIPTS else ENGLISH_WORD.search(plain):
        yield f"'{left[0]}' is not translated"


def translations(content):
    for entry in content.texts.entries:
        if missing := [language for language in LANGUAGES if not entry.written.get(language)]:
            yield Fault(entry.place, f"{entry.keys[0]} lacks: {' '.join(missing)}")
        if entry.written.get("en") == AS_ENGLISH:
            yield Fault(entry.places["en"], f"the English itself cannot be '{AS_ENGLISH}'")
        for language, text in entry.written.items():
            if text and text != AS_ENGLISH:
                yield from (Fault(entry.places[language], f"{language}: {flaw}") for flaw in flaws_of_translation(entry, language))


def as_shown(text, samples):
    """Without tags, and with samples in place of the values."""
    values = dict(enumerate(samples.split(", "))) if samples else {}
    text = re.sub(r"<[^>]+>", "", text).replace("[Cash替换]", "12.5K")
    return re.sub(r"\{(\d)[^}]*\}", lambda mark: values.get(int(mark[1]), "88"), text)


def rooms(content):
    for entry in content.texts.entries:
        if entry.room in ("", PICTURE_ROOM):
            continue
        room = ROOM.fullmatch(entry.room)
        if not room:
            yield Fault(entry.places["room"], "a room looks like 'T28 420' or 'C36 230x2 with 12, Wren'")
            continue
        letters, size, width, most_lines = font(room[1]), int(room[2]), int(room[3]), int(room[4] or 1)
        smallest = min(size, max(SMALLEST_SIZE, round(size * SMALLEST_SHARE)))
        for language in entry.written:
            text = as_shown(entry.text(language), room[5])
            if language not in OTHER_FONTS and (lost := set(text) - letters.widths.keys()):
                yield Fault(entry.places[language], f"{language}: the font has no {' '.join(sorted(lost))}")
            elif not letters.fits(text, width / smallest, most_lines, language in EASTERN):
                yield Fault(entry.places[language], f"{language}: too long for the room '{entry.room}'")


RULES = (needed_keys, translations, rooms)
