"""What chats say about their orders: cars, repairs, when they come and what is paid."""
from difflib import get_close_matches

from chats import PHOTO_KINDS, PLAYER, SPOKEN
from economy import BUMPER, CASH, ELECTRIC, ENGINE, EXHAUST
from orders import DRAWN_CARS, PETROL_CARS
from source import Fault
from special_cars import CONCEPT_CAR, SUPERCARS

JOBS_WITH_CAR = {"repair", "refit", "buy", "find", "quiz", "race"}
JOBS_WITH_REPAIRS = {"repair", "buy"}
JOBS_THAT_CAN_LEAVE_A_CAR = {"refit", "buy", "find"}
PAID_IN = {"sale": "sell", "work": "repair", "parts": "refit"}     # sums that only one job knows


def faults_of_car(content, car):
    if car.name in DRAWN_CARS:
        if car.colour:
            yield Fault(car.place, f"a car that is drawn has no colour '{car.colour}' yet")
        return
    if car.name not in content.car_ids:
        meant = get_close_matches(car.name, content.car_ids, 1, 0.5)
        yield Fault(car.place, f"there is no car '{car.name}'" + (f"; did you mean {meant[0]}?" if meant else ": see cars/roster.toml"))
        return
    colours = content.roster[content.car_ids[car.name]]["colours"]
    if car.colour and car.colour not in colours:
        yield Fault(car.place, f"the {car.name} comes in {', '.join(colours)}, but not in {car.colour}")


def cars(content):
    parts = {part.id for part in content.economy.parts if part.is_tuning_part}
    for chat in content.story.chats.values():
        car = chat.car
        if car:
            yield from faults_of_car(content, car)
            if chat.job not in JOBS_WITH_CAR:
                yield Fault(car.place, f"the game itself chooses the car of a {chat.job} order")
            if content.car_ids.get(car.name) == CONCEPT_CAR and chat.job != "race":      # the phone drops such an order
                yield Fault(car.place, f"only a race can be about the {car.name}: name another car")
            if car.yours and chat.job not in JOBS_THAT_CAN_LEAVE_A_CAR:
                yield Fault(car.place, f"the car of a {chat.job} order cannot become the player's")
            if car.king and f"{content.car_ids.get(car.name)}_{car.king}" not in content.economy.kings:
                yield Fault(car.place, f"there is no king car {car.king} of the {car.name}")
            if car.part and car.part not in parts:
                yield Fault(car.place, f"there is no tuning part {car.part}")
            if car.stars.isdigit() and not 1 <= int(car.stars) <= 5:
                yield Fault(car.place, "a car has one to five stars")
        for line in chat.lines.values():
            if line.shown_car:
                yield from faults_of_car(content, line.shown_car)
            elif line.kind in PHOTO_KINDS and not chat.has_car() and line in chat.opening():
                yield Fault(line.place, "this order has no car to show: name one in the chat's head, as 'car: Kandrik Wren'")


def repairs(content):
    for chat in content.story.chats.values():
        if chat.repairs:
            if chat.job not in JOBS_WITH_REPAIRS:
                yield Fault(chat.repairs.place, f"the car of a {chat.job} order has nothing to repair")
            for name in chat.repairs.lists:
                if name not in content.model["lists"]:
                    yield Fault(chat.repairs.place, f"there is no repair list {name} in economy/model.toml")
        elif chat.job == "repair" and chat.car:
            yield Fault(chat.car.place, "there is nothing to repair: add a line such as 'repairs: foam, wash'")


def arrivals(content):
    story, followed = content.story, {}
    for chat in story.chats.values():
        comes = chat.comes
        if not comes:
            continue
        if not 1 <= comes.level <= len(content.economy.levels):
            yield Fault(comes.place, f"there is no level {comes.level}")
        if comes.level == 1 and "level" in comes.cues:
            yield Fault(comes.place, f"the player begins at level 1 and never reaches it, so {chat.id} would never come")
        if "" in comes.cues and "called" not in story.rule(chat.id):
            yield Fault(comes.place, f"nothing brings {chat.id}: write 'at level {comes.level}', or after a comma what it follows")
        for subject in comes.subjects:
            if "order" in comes.cues:
                if subject not in story.chats:
                    yield Fault(comes.place, f"{chat.id} comes after {subject}, but there is no such chat")
                if subject in followed:
                    yield Fault(comes.place, f"{subject} is already followed by {followed[subject]}, and only one can wait")
                followed[subject] = chat.id
            elif "level" not in comes.cues and subject not in content.car_ids:
                yield Fault(comes.place, f"there is no car '{subject}'")
            elif "market card" in comes.cues and content.economy.cars[content.car_ids[subject]].lock != "video":
                yield Fault(comes.place, f"the market card of {subject} is not opened by a video, so {chat.id} would never come")


def sums(content):
    for chat in content.story.chats.values():
        has_bill = any(line.sum and line.sum.use == "bill" for line in chat.lines.values())
        for line in chat.lines.values():
            if line.kind == "pay" and line.words.en:
                yield Fault(line.place, "a payment has no words: let the line before it speak")
            if not line.sum:
                continue
            if line.sum.use == "cash" and "{cash}" not in line.words.en:
                yield Fault(line.place, "this line names no {cash}, and only a line of its own pays: 'milo [pay 500]'")
            if line.sum.use == "bill" and not line.answer:
                yield Fault(line.place, "a bill is an answer of the player")
            if PAID_IN.get(line.sum.of, chat.job) != chat.job:
                yield Fault(line.place, f"only a {PAID_IN[line.sum.of]} order knows the sum '{line.sum.of}'")
            if line.sum.of == "bill" and not has_bill:
                yield Fault(line.place, "no answer of this chat names a bill, such as '> [bill 5,000] ...'")


def price_of_car(path):
    """Shares of a car's price among what the customer pays."""
    return sum(line.sum.factor for line in path
               if line.kind == "pay" and line.who != PLAYER and line.sum and line.sum.of in ("price", "worth"))


def found_cars_are_paid(content):
    for chat in content.story.chats.values():
        if chat.job == "find" and not (chat.car and chat.car.yours):
            for path in content.story.paths(chat, "after"):
                if price_of_car(path) < 1:
                    yield Fault(path[-1].place, "the customer takes the car and does not pay it: add '[pay worth]', or 'yours' to the chat's car")


def groups_denied(content, car):
    """Groups of parts that the tuning room does not offer for the order's car, or for one that may be drawn."""
    name = car.name if car else "any petrol car"
    model = content.economy.cars.get(content.car_ids.get(name))
    maybe_electric = model.kind == ELECTRIC if model else name not in PETROL_CARS
    maybe_super = model.id in SUPERCARS if model else not name.endswith("but a supercar")
    return ({ENGINE, EXHAUST} if maybe_electric else set()) | ({BUMPER} if maybe_super else set())


def wishes(content):
    parts = {part.id: part for part in content.economy.parts if part.is_tuning_part}
    for chat in content.story.chats.values():
        if "stage" in chat.acts and chat.job != "refit":
            yield Fault(chat.place, "only a refit order has a second job, after 'stage'")
        for line in chat.lines.values():
            if not line.wish:
                continue
            part = parts.get(line.wish.part)
            if chat.job != "refit":
                yield Fault(line.place, f"nobody tunes the car of a {chat.job} order: only a refit order has a wish")
            elif line.wish.part and not part:
                yield Fault(line.place, f"there is no tuning part {line.wish.part} to buy")
            elif part and part.currency != CASH:
                yield Fault(line.place, f"the part {part.id} must cost cash: customers pay no coins back")
            elif (part.group if part else line.wish.group) in groups_denied(content, chat.car):
                yield Fault((chat.car or line).place, "the tuning room does not offer every such car what this chat wishes for"
                                                      f" at line {line.place.line}: name another car")
            elif chat.car and chat.car.king:
                yield Fault(line.place, "most parts of a king car are fixed: take an ordinary one")


def skips(content):
    lines = content.story.lines
    for line in lines.values():
        if line.may_skip and (line.kind not in SPOKEN or [lines[target].kind for target in line.targets()[:1]] != ["accept"]):
            yield Fault(line.place, "the first answer to an offer to skip must be [accept], else a skipped job hangs")


RULES = (cars, repairs, arrivals, sums, found_cars_are_paid, wishes, skips)
