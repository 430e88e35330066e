"""What chats say about their orders. No cell holds words that players read, so one sheet serves all languages."""
from chats import PLAYER
from orders import DRAWN_CARS, PETROL_CARS

YES = "是"


def sheets(content):
    chats = content.story.chats.values()
    return {
        "OrderCars": [car_row(content, chat) for chat in chats if chat.car or chat.repairs],
        "StoryCues": [{"cue": story.cue, "of": story.of, "chat": story.chat, "seconds": story.seconds}
                      for story in content.economy.story_cues if story.of],
        "ChatLines": [row for chat in chats for row in line_rows(content, chat)],
    }


def model(content, car):
    """Id and number of the colour; both are empty where the game draws them."""
    if not car or car.name in DRAWN_CARS:
        return "", ""
    car_id = content.car_ids[car.name]
    return car_id, [*content.roster[car_id]["colours"]].index(car.colour) + 1 if car.colour else ""


def car_row(content, chat):
    car, repairs = chat.car, chat.repairs
    car_id, colour = model(content, car)
    further = [":".join(map(str, model(content, line.shown_car))) for line in chat.lines.values() if line.shown_car]
    return {"chat": chat.id, "car": car_id, "colour": colour,
            "petrol": YES if car and car.name in PETROL_CARS else "",
            "no supercar": YES if car and car.name.endswith("supercar") else "",
            "stars": car.stars if car else "", "king": car.king if car else "", "part": car.part if car else "",
            "only named": "" if chat.has_car() else YES, "yours": YES if car and car.yours else "",
            "repairs": ",".join(map(str, repairs.operations)) if repairs else "",
            "one repair list of": ",".join(repairs.lists) if repairs else "",
            "further cars": ",".join(further)}


def line_rows(content, chat):
    group_of = {part.id: part.group for part in content.economy.parts}
    further_cars = 0
    for line in chat.lines.values():
        further_cars += bool(line.shown_car)
        begins_first_job = "stage" in chat.acts and line.kind == "accept" and line in chat.opening()
        if not (line.sum or line.wish or line.shown_car or line.may_skip or begins_first_job):
            continue
        yield {"line": line.id, "sum for": line.sum.use if line.sum else "",
               "factor": line.sum.factor * (-1 if line.who == PLAYER and line.kind == "pay" else 1) if line.sum else "",
               "of": line.sum.of if line.sum else "", "further car": further_cars if line.shown_car else "",
               "may skip": YES if line.may_skip else "",
               "wish": (line.wish.group or group_of[line.wish.part]) if line.wish else "",
               "part": line.wish.part if line.wish else "",
               "next job": chat.first("stage") if begins_first_job else ""}
