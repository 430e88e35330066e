"""Cars, rivals and king cars."""
from functools import cache, partial
from pathlib import Path
from xml.etree import ElementTree

import tokens
from sources import CONTENT, ECONOMY
from studio import photograph
from svg import Picture, bitmap, placed, sparkle

SIZE, VIEW = (480, 320), (0, 0, 150, 100)
RIVALS = [rival.split() for rival in CONTENT.model['race']['rivals']]
ROYAL_PAINTS = [paint.get('colour') for paint in
                ElementTree.parse(Path(__file__).resolve().parents[2] / 'res/_Trump/RoyalPaints.xml').getroot()]
ROYAL_TRIM = '#FFC83C'


@cache
def car(car_id, **colours):
    return bitmap(photograph(car_id, SIZE[0], **colours), 0, 0, 150)


def royally_painted(king_key):
    place = list(map(str, ECONOMY.kings)).index(king_key)
    return car(king_key.partition('_')[0], paint=ROYAL_PAINTS[place % len(ROYAL_PAINTS)], rim=ROYAL_TRIM, chrome=ROYAL_TRIM)


def king(king_key):
    return (royally_painted(king_key) + placed(tokens.crown(), 22, 20, 27, -16) +
            sparkle(134, 20, 6, '#FFE37A') + sparkle(143, 31, 3.5, '#FFE37A'))


def pictures():
    for car_id in ECONOMY.cars:
        yield Picture(f'cars/ico_{car_id}', SIZE, partial(car, car_id), VIEW)
        yield Picture(f'Icons/reward_ico_car_{car_id}', (240, 160), partial(car, car_id), VIEW)
    for number, (car_id, paint) in enumerate(RIVALS, 1):
        yield Picture(f'cars/AI_car_{number:03}', (384, 256), partial(car, car_id, paint=paint), VIEW)
    for entry in ECONOMY.kings:
        yield Picture(f'plomek/{entry}', (384, 256), partial(king, str(entry)), VIEW)
