"""Cars and rivals."""
from functools import cache, partial

from sources import CONTENT, ECONOMY
from studio import photograph
from svg import Picture, bitmap

SIZE, VIEW = (480, 320), (0, 0, 150, 100)
RIVALS = [rival.split() for rival in CONTENT.model['race']['rivals']]


@cache
def car(car_id, **colours):
    return bitmap(photograph(car_id, SIZE[0], **colours), 0, 0, 150)


def pictures():
    for car_id in ECONOMY.cars:
        yield Picture(f'cars/ico_{car_id}', SIZE, partial(car, car_id), VIEW)
        yield Picture(f'Icons/reward_ico_car_{car_id}', (240, 160), partial(car, car_id), VIEW)
    for number, (car_id, paint) in enumerate(RIVALS, 1):
        yield Picture(f'cars/AI_car_{number:03}', (384, 256), partial(car, car_id, paint=paint), VIEW)
