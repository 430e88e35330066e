"""What a chat says about its order: the car and its repairs, when it comes, and the sums that its lines name."""
import re
from dataclasses import dataclass, field

from economy import BONNET, BUMPER, DECAL, ENGINE, EXHAUST, PAINT, SUSPENSION, WHEEL, WING
from source import Place, Unreadable

# Words of `repairs:` -> numbers of the operations
REPAIRS = {"foam": 10, "wash": 15, "rust": 20, "scratches": 30, "oil": 35, "battery": 38, "dents": 50, "air filter": 60,
           "bumper": 70, "oil filter": 80, "screen wash": 90, "coolant": 100, "wheel": 110, "ignition": 120}
# Words of `wish` -> groups of tuning parts
WISHES = {"colour": PAINT, "decal": DECAL, "bumper": BUMPER, "wing": WING, "bonnet": BONNET, "wheels": WHEEL,
          "suspension": SUSPENSION, "engine": ENGINE, "exhaust": EXHAUST}
PETROL_CARS = {"any petrol car", "any petrol car but a supercar"}
DRAWN_CARS = {"any"} | PETROL_CARS
SUMS = {"price", "worth", "market", "sale", "work", "parts", "bill", "reward", "half-a-top-up"}
SUM_MARKS = ("cash", "bill")     # on a line that talks


@dataclass
class CarWords:
    """A car as a chat names it: its English name, or one of DRAWN_CARS."""
    place: Place
    name: str
    colour: str = ""


@dataclass
class OrderCar(CarWords):
    stars: str = ""                # a number, "any" or nothing
    king: str = ""
    part: str = ""
    yours: bool = False


@dataclass
class Repairs:
    place: Place
    operations: list = field(default_factory=list)
    lists: list = field(default_factory=list)      # names in [lists] of economy/model.toml; one is drawn


@dataclass
class Arrival:
    """When a story comes. Its cash and popularity follow from the level."""
    place: Place
    level: int
    cues: tuple = ("",)            # "level", "first repair", "market card", "order", "refusal" or "never"
    subjects: list = field(default_factory=list)   # the level, the car's name or the chats before it
    seconds: int = 0


@dataclass
class Sum:
    place: Place
    use: str                       # "pay" or one of SUM_MARKS
    factor: float
    of: str                        # one of SUMS; empty for a plain number


@dataclass
class Wish:
    """What a customer of the tuning room asks for."""
    place: Place
    group: int = 0
    part: str = ""                 # id of the very part, which then tells the group


def read_car(place, text):
    name, *words = (word.strip() for word in text.split(","))
    car = OrderCar(place, name)
    for word in words:
        if detail := re.fullmatch(r"(\d|any) stars?", word):
            car.stars = detail[1]
        elif detail := re.fullmatch(r"(king|part) (\d+)", word):
            setattr(car, detail[1], detail[2])
        elif word == "yours":
            car.yours = True
        elif car.colour:
            raise Unreadable(place, f"'{word}' says nothing about a car: after its name stand a colour, '5 stars', 'any stars', 'king 100', 'part 40014', 'yours'")
        else:
            car.colour = word
    return car


def read_repairs(place, text):
    if lists := re.fullmatch(r"(?:list|one of the lists) ([\d ]+)", text):
        return Repairs(place, lists=lists[1].split())
    words = [word.strip() for word in text.split(",")]
    for word in words:
        if word not in REPAIRS:
            raise Unreadable(place, f"there is no repair '{word}', only {', '.join(REPAIRS)}; or 'list 10008' of economy/model.toml")
    return Repairs(place, [REPAIRS[word] for word in words])


def read_arrival(place, text):
    when = re.fullmatch(r"(at|about) level (\d+)(?:, (.+))?", text)
    if not when or (when[1] == "at" and when[3]):
        raise Unreadable(place, "expected 'at level 3' or 'about level 3, ' and what brings the chat")
    level, reason = int(when[2]), when[3] or ""
    if when[1] == "at":
        return Arrival(place, level, ("level",), [when[2]])
    if reason in ("", "never"):
        return Arrival(place, level, (reason,))
    if car := re.fullmatch(r"after the (first repair|market card) of (.+)", reason):
        return Arrival(place, level, (car[1],), [car[2]])
    if order := re.fullmatch(r"(?:(\d+) s )?after (.+?)( even if refused)?", reason):
        cues = ("order", "refusal") if order[3] else ("order",)
        return Arrival(place, level, cues, order[2].split(" or "), int(order[1] or 0))
    raise Unreadable(place, f"nothing brings a chat '{reason}': write '60 s after CHAT', 'after the first repair of CAR', "
                            "'after the market card of CAR' or 'never'")


def read_sum(place, use, text):
    if not text and use == "pay":
        return None                # the usual tip
    number = re.fullmatch(r"\d[\d,]*", text)
    share = re.fullmatch(r"(?:(\d+)% of )?([a-z-]+)", text)
    if number:
        return Sum(place, use, int(text.replace(",", "")), "")
    if share and share[2] in SUMS:
        return Sum(place, use, int(share[1] or 100) / 100, share[2])
    raise Unreadable(place, f"'{text}' is no sum: write a number, or one of {', '.join(sorted(SUMS))}, also as '20% of price'")


def read_wish(place, text):
    if part := re.fullmatch(r"part (\d+)", text):
        return Wish(place, part=part[1])
    if text in WISHES:
        return Wish(place, WISHES[text])
    raise Unreadable(place, f"nobody can wish for '{text}', only for {', '.join(WISHES)}, or for one as 'part 30005'")


HEAD_LINES = {"car": read_car, "repairs": read_repairs, "comes": read_arrival}
