"""A picture for each job of a repair: its tool, photographed from the model that the player holds."""
from functools import partial

import numpy as np
from PIL import Image, ImageFilter

from glb import Model
from studio import StudioCamera, points_of
from svg import (NAVY, RES, WHITE, Picture, ball, bitmap, block, box, darker, disc, glyph, lighter, line, moved, oval,
                 shape, solid, tube)
from tokens import BLUE, GOLD, ORANGE, RED, STEEL

SIDE = 256                                  # pixels of a photo
FROM_THE_SIDE, FROM_AHEAD = (-1, .25, .35), (-.35, .25, -1)
LOOSE_ENDS = ('Hose', 'Cable', 'Stream')
# Model, from where it is seen, and degrees by which the photo is turned
TOOLS = {'Bubble': ('foam_lance', FROM_THE_SIDE, -10), 'Water': ('pressure_washer', FROM_THE_SIDE, -35),
         'Rust': ('grinder', FROM_AHEAD, 45), 'Scratch': ('spray_gun', FROM_THE_SIDE, 0),
         'SheetMetal': ('dent_puller', (-.6, .5, -1), 25), 'ChangeBumper': ('mallet', FROM_THE_SIDE, -45),
         'ChangeWheel': ('wheel_drill', (-.2, .2, -1), 0), 'AddOil': ('oil_bottle', FROM_AHEAD, -10),
         'AntiFreeze': ('coolant_bottle', FROM_AHEAD, -10), 'GlassWater': ('washer_bottle', FROM_AHEAD, -10)}


def photograph(prop, direction):
    model = Model(RES / 'models' / 'props' / f'{prop}.glb')
    points = points_of(model, LOOSE_ENDS)
    middle, size = (points.min(0) + points.max(0)) / 2, np.linalg.norm(points.max(0) - points.min(0))
    camera = StudioCamera((3 * SIDE, 3 * SIDE), middle + np.array(direction) * size * 3, middle, 20, None)
    camera.draw(model, hidden=LOOSE_ENDS)
    values = np.column_stack([camera.pixels.clip(0, 1), np.isfinite(camera.depths)])
    return Image.fromarray((values * 255).astype(np.uint8).reshape(camera.height, camera.width, 4))


def tool(prop, direction, turn):
    photo = photograph(prop, direction).rotate(turn, Image.BICUBIC, expand=True)
    photo = photo.crop(photo.getbbox())
    photo.thumbnail((SIDE - 28, SIDE - 28), Image.LANCZOS)
    square = Image.new('RGBA', (SIDE, SIDE))
    square.paste(photo, ((SIDE - photo.width) // 2, (SIDE - photo.height) // 2))
    rim = Image.new('RGBA', square.size, WHITE)        # a sticker's edge: the icon lies on dark and on light plates
    rim.putalpha(square.getchannel('A').filter(ImageFilter.GaussianBlur(5)).point(lambda cover: min(cover * 9, 255)))
    return bitmap(Image.alpha_composite(rim, square), 0, 0, 100)


def sticker(outline, body):
    return line(outline, WHITE, 9) + body


def battery():
    terminals = block(20, 18, 16, 14, 3, RED) + block(64, 18, 16, 14, 3, '#44516B')
    return sticker('M10 32H20V18H36V30H64V18H80V32H90V84H10Z',
                   terminals + block(10, 30, 80, 54, 6, '#3A4A66') + glyph('flash', 50, 57, 46, GOLD))


def air_filter():
    pleats = ''.join(line(f'M{x} 34V66', darker(GOLD, .4), 3) for x in range(26, 80, 8))
    frame = block(10, 24, 80, 52, 8, ORANGE) + box(19, 32, 62, 36, 3, '#FFF0C0')
    return moved(moved(sticker('M10 24H90V76H10Z', frame + pleats), -50, -50), 50, 50, turn=-14)


def oil_filter():
    can = solid('M26 24V78Q50 94 74 78V24Z', BLUE) + box(27, 48, 46, 18, 0, WHITE) + glyph('water', 50, 57, 20, NAVY)
    end = oval(50, 23, 24, 10, STEEL, darker(STEEL, .5)) + oval(50, 23, 8, 3.5, NAVY)
    return sticker('M26 22Q50 4 74 22V78Q50 94 26 78Z', can + end)


def car_key():
    blade = 'M46 54L84 16M70 30L79 39M78 22L87 31'
    edge = line(blade, WHITE, 20) + disc(34, 66, 29, WHITE)
    return edge + tube(blade, GOLD, 8) + ball(34, 66, 24, RED) + disc(27, 73, 6, WHITE)


def decal():
    return disc(50, 50, 44, WHITE) + ball(50, 50, 39, RED) + glyph('fire', 50, 50, 62, GOLD)


DRAWN = {'AddElectricity': battery, 'ChangeAirChip': air_filter, 'ChangeOilChip': oil_filter, 'Ignition': car_key,
         'Decal': decal}


def bin_for_filters():
    """Open towards whoever looks down on it, as into an engine bay."""
    body, mouth = 'M8 34L18 92Q50 102 82 92L92 34Z', 'M8 32Q8 14 50 14T92 32Q92 50 50 50T8 32Z'
    ribs = ''.join(line(f'M{50 + x} 52L{50 + x * .82} 94', darker(BLUE, .3), 3) for x in (-30, -15, 15, 30))
    rim = line(mouth, darker(BLUE, .52), 9) + line(mouth, lighter(BLUE, .3), 5.5)
    plate = ball(50, 72, 15, WHITE, 1.4) + glyph('recycle', 50, 72, 23, BLUE)
    return sticker(body + mouth, solid(body, BLUE) + ribs + shape(mouth, '#0A1730 #24406E') + rim + plate)


def pictures():
    yield Picture('_OpeTool/filter_bin', (256, 256), bin_for_filters)
    for job, draw in ({job: partial(tool, *how) for job, how in TOOLS.items()} | DRAWN).items():
        yield Picture(f'_RepairIcon/ico_{job}_s', (96, 96), draw)
        yield Picture(f'_RepairIcon/ico_{job}_L', (128, 128), draw)
