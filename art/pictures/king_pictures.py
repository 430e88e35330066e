"""King cars, from the photographs that the game takes of them for `art/make kings`."""
from functools import partial

from PIL import Image

import tokens
from sources import ECONOMY
from svg import PROJECT, Picture, bitmap, placed, sparkle

PHOTOS = PROJECT / 'pictures' / 'art' / 'kings'
ROOM = 146, 88          # for the car with its shadow, in a picture of 150 by 100
RIM = 24                # alpha up to which the shadow goes: with its whole rim, the car would be smaller


class NoPhoto(Exception):
    pass


def royal_photo(key):
    if not (PHOTOS / f'{key}.png').exists():
        raise NoPhoto(f'The king {key} has not been photographed yet. `art/make kings` does so, and draws him')
    photo = Image.open(PHOTOS / f'{key}.png')
    photo.putalpha(photo.getchannel('A').point(lambda alpha: max(0, alpha - RIM) * 255 // (255 - RIM)))
    photo = photo.crop(photo.getbbox())
    scale = min(ROOM[0] / photo.width, ROOM[1] / photo.height)
    width, height = photo.width * scale, photo.height * scale
    photo = photo.resize((round(width * 4), round(height * 4)), Image.LANCZOS)
    return bitmap(photo, 75 - width / 2, 55 - height / 2, width)


def king(key):
    return (royal_photo(key) + placed(tokens.crown(), 22, 18, 27, -16) + sparkle(136, 84, 6, '#FFE37A') +
            sparkle(145, 74, 3.5, '#FFE37A'))


def pictures():
    for key in map(str, ECONOMY.kings):
        yield Picture(f'plomek/{key}', (384, 256), partial(king, key), (0, 0, 150, 100))
