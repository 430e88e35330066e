"""Contact sheets of the built models, written to pictures/art/.

    python3 sheets.py [cars | far | race | open | props] [NAME ...]
"""
import sys
from concurrent.futures import ProcessPoolExecutor
from pathlib import Path

ART = Path(__file__).resolve().parent
sys.path.insert(0, str(ART / 'common'))

import numpy as np
from PIL import Image, ImageDraw

from camera import Camera
from geometry import rotation, unit
from glb import Model, local_matrix

MODELS, OUT = ART.parent / 'res' / 'models', ART.parent / 'pictures' / 'art'
SHEET_WIDTH = 2000


def workshop_light():
    return Model(MODELS / 'places' / 'repair_room.glb').doc['asset']['extras']['probes']['car']


def turned(axis, degrees):
    matrix = np.eye(4)
    matrix[:3, :3] = rotation(axis, degrees)
    return matrix


ON_STAND = turned((0, 1, 0), 90)


def closed_car(path, width):
    """Seen from its engine's end, with the bay inside: none of it may show."""
    car = Model(path)
    end = -1 if 'hood' in car.nodes and local_matrix(car.nodes['hood'])[2, 3] < 0 else 1
    camera = Camera((width, width * 5 // 8), (7 * end, 3.4, -6.5), (0.1 * end, .6, 0), 17, workshop_light())
    camera = camera.draw(car, ON_STAND)
    return with_bay(camera, car).picture()


def raced_car(path, width):
    """As the race's camera sees it, but nearer."""
    camera = Camera((width, width * 4 // 5), (1.5, 3, -7.2), (0, .7, -1), 20, workshop_light())
    return camera.draw(Model(path)).picture()


def open_car(path, width):
    """As the workshop's camera sees it."""
    car = Model(path)
    end = -1 if 'hood' in car.nodes and local_matrix(car.nodes['hood'])[2, 3] < 0 else 1
    camera = Camera((width, width), (3.5 * end, 2.75, -.5), (1.5 * end, .9, 0), 40, workshop_light())
    camera.draw(car, ON_STAND, {'hood': turned((1, 0, 0), -55 if end > 0 else 60)}, hidden=['bumper_inside'])
    return with_bay(camera, car).picture()


def with_bay(camera, car):
    if 'engine_bay' in car.nodes:
        for name in ('engine_bay', 'engine_70012'):
            camera.draw(Model(MODELS / 'parts' / f'{name}.glb'), ON_STAND @ local_matrix(car.nodes['engine_bay']),
                        hidden=['AirChip_Old', 'OilChip_Old', 'Grime'])
    return camera


def prop(path, width):
    """From the side that the model names as its best."""
    model = Model(path)
    points = np.vstack([part.points @ matrix[:3, :3].T + matrix[:3, 3] for node, matrix in model.placed()
                        if node['name'] not in ('Hose', 'Cable') for part in model.primitives(node)])
    middle, radius = (points.min(0) + points.max(0)) / 2, np.linalg.norm(np.ptp(points, axis=0)) / 2
    eye = middle + unit(np.array(model.doc['asset']['extras']['seenFrom'])) * radius * 3.5
    return Camera((width, width), eye, middle, 30, workshop_light()).draw(model).picture()


SHEETS = {'cars': (closed_car, 'cars/car_???????.glb'), 'far': (closed_car, 'cars/car_*_far.glb'),
          'race': (raced_car, 'cars/car_*_race.glb'),
          'open': (open_car, 'cars/car_???????.glb'), 'props': (prop, 'props/*.glb')}


def make_sheet(name, words):
    draw_tile, pattern = SHEETS[name]
    paths = sorted(MODELS.glob(pattern))
    for word in words:
        if not any(word in path.stem for path in paths):
            sys.exit(f"No model for this sheet has '{word}' in its name")
    paths = [path for path in paths if not words or any(word in path.stem for word in words)]
    columns = int(np.ceil(np.sqrt(len(paths))))
    with ProcessPoolExecutor(4) as pool:
        tiles = list(pool.map(draw_tile, paths, [min(800, SHEET_WIDTH // columns)] * len(paths)))
    width, height = tiles[0].size
    sheet = Image.new('RGB', (width * columns, height * -(-len(tiles) // columns)))
    for index, (path, tile) in enumerate(zip(paths, tiles)):
        ImageDraw.Draw(tile).text((4, 4), path.stem)
        sheet.paste(tile, (index % columns * width, index // columns * height))
    OUT.mkdir(parents=True, exist_ok=True)
    sheet.save(OUT / f'{name}.png')
    print(OUT / f'{name}.png')


if __name__ == '__main__':
    for sheet_name in sys.argv[1:2] or SHEETS:
        if sheet_name not in SHEETS:
            sys.exit(f"No sheet is called '{sheet_name}', only: {' '.join(SHEETS)}")
        make_sheet(sheet_name, sys.argv[2:])
