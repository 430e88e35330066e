"""Checks built car files without Blender:  python3 check_cars.py FOLDER [TYPE ...]"""
import glob
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, os.path.join(HERE, '..', 'common'))

import numpy as np

from cars_table import settings
from glb import Model, local_matrix

NODES = ['CarBodyRoot', 'CarWheelRoot', 'body', 'window', 'inside', 'light_root', 'dent_0', 'dent_1', 'dent_2']
IN_ATLAS = ['body', 'hood', 'bumper', 'window', 'shelf']
SHAPE_KEYS = {'body': 3, 'bumper': 1}
UNDER_LID = ['hood_lining', 'bay_deck']
DARKEST_SHADE = .35          # of white paint, as build_cars.py shades it
MOST_TRIANGLES = {'': 26500, 'race': 8000, 'far': 6000}


def count_cover(triangle_uvs, grid):
    """Counts the triangles over the middle of each cell."""
    for corners in triangle_uvs * len(grid):
        low, high = np.ceil(corners.min(0) - .5).astype(int), np.floor(corners.max(0) - .5).astype(int)
        if (high < low).any():
            continue
        x, y = np.meshgrid(np.arange(low[0], high[0] + 1) + .5, np.arange(low[1], high[1] + 1) + .5)
        sides = np.array([(b[0] - a[0]) * (y - a[1]) - (b[1] - a[1]) * (x - a[0])
                          for a, b in zip(corners, np.roll(corners, -1, 0))])
        grid[low[1]:high[1] + 1, low[0]:high[0] + 1] += (sides > 1e-6).all(0) | (sides < -1e-6).all(0)


def mesh_faults(model, is_fine):
    grid = np.zeros((512, 512), int)
    for name, node in model.nodes.items():
        parts = model.primitives(node)
        moving = {shape.name for part in parts for shape in part.shapes if shape.points.any()}
        if len(moving) < SHAPE_KEYS.get(name, 0) and is_fine:
            yield '%s needs %d shape keys' % (name, SHAPE_KEYS[name])
        for part in parts:
            if (np.abs(np.linalg.norm(part.normals, axis=1) - 1) > .02).any():
                yield name + ' has bad normals'
            if name == 'inside' and part.points[:, 1].min() < 0:
                yield 'inside reaches below the ground'
            if name in IN_ATLAS:
                count_cover(part.uvs[part.triangles], grid)
    twice = (grid > 1).sum() / (grid > 0).sum()
    if twice > .01:
        yield '%.1f %% of the atlas is used twice' % (100 * twice)


class Scene:
    """All that a closed car shows, as triangles in the car's frame. Walls can be seen from their front only."""

    def __init__(self, model, names=None):
        corners = [np.zeros((0, 3, 3))]
        for node, matrix in model.placed():
            if node['name'] in UNDER_LID or names and node['name'] not in names:
                continue
            for part in model.primitives(node):
                points = part.points + sum(shape.points for shape in part.shapes if shape.name == 'crush')
                order = -1 if np.linalg.det(matrix[:3, :3]) < 0 else 1          # left wheels are mirrored
                corners.append((points @ matrix[:3, :3].T + matrix[:3, 3])[part.triangles[:, ::order]])
        self.first, second, third = np.concatenate(corners).transpose(1, 0, 2)
        self.along, self.aside = second - self.first, third - self.first
        self.facings = np.cross(self.along, self.aside)

    def meet(self, start, ahead):
        """How far away the ray meets a wall, and whether it meets its back."""
        slant = self.facings @ ahead
        slant = np.where(np.abs(slant) < 1e-12, 1e-12, slant)
        away = start - self.first
        turned = np.cross(away, ahead)
        u, v = -(self.aside * turned).sum(1) / slant, (self.along * turned).sum(1) / slant
        distance = -(away * self.facings).sum(1) / slant
        distance[(u < 0) | (v < 0) | (u + v > 1) | (distance < 0)] = np.inf
        nearest = distance.argmin()
        return distance[nearest], np.isfinite(distance[nearest]) and slant[nearest] > 0


def looks_through(model, car):
    """The share of looks into an open car that meet the back of a wall, which is not drawn, and so the road."""
    scene, belt = Scene(model), car['belt'][0]
    z = np.linspace(car['rows'][-1] - .3, car['top'][3][0] - .1, 7)
    looks = [scene.meet(np.array((x * car['width'], belt, along)) - 5 * ahead, ahead)[1]
             for yaw in np.radians(np.arange(0, 360, 30)) for pitch in np.radians((15, 40, 65))
             for ahead in [-np.array((np.sin(yaw) * np.cos(pitch), np.sin(pitch), np.cos(yaw) * np.cos(pitch)))]
             for x in (-.33, -.15, 0, .15, .33) for along in z]
    return np.mean(looks)


def beam_shows(model):
    """Whether what lies behind the bumper sticks out of it once it is crushed."""
    behind, bumper = Scene(model, ['bumper_inside']), Scene(model, ['bumper'])
    low, high = behind.first.min(0), behind.first.max(0)
    ahead = np.array((0, 0, -1.))
    for x in np.linspace(low[0], high[0], 40)[1:-1]:
        for y in np.linspace(low[1], high[1], 12)[1:-1]:
            start = np.array((x, y, 9))
            to_bumper = bumper.meet(start, ahead)[0]
            if np.isfinite(to_bumper) and behind.meet(start, ahead)[0] < to_bumper:
                return True
    return False


def is_hollow(model, wheel):
    """Whether one sees into a wheel from behind: a steered one shows its back under the car's nose."""
    hub, ahead = local_matrix(model.nodes['wheel_4'])[:3, 3], np.array((1., 0, 0))
    whole = Scene(model, ['tyre_4', 'rim_4'])
    looks = [whole.meet(hub * (0, 1, 1) + wheel * share * np.array((0, np.cos(angle), np.sin(angle))), ahead)
             for share in (.1, .5, .9) for angle in np.arange(.1, 6, .7)]
    return any(into_back or not np.isfinite(distance) for distance, into_back in looks)


def smudged(model):
    """Whether paint is dark where a number plate covers it: that shade would creep out from under the plate."""
    for name in ('plate_front', 'plate_rear'):
        for plate in model.primitives(model.nodes.get(name, {})):
            low, high = plate.points.min(0) + (.01, .01, -.05), plate.points.max(0) + (-.01, -.01, .05)
            for skin in model.primitives(model.nodes['body']) + model.primitives(model.nodes.get('bumper', {})):
                covered = ((skin.points > low) & (skin.points < high)).all(1)
                light = skin.colours[covered, 1]
                if ((light > DARKEST_SHADE - .05) & (light < DARKEST_SHADE + .15)).any():
                    return True
    return False


def check(path):
    model, form = Model(path), os.path.basename(path)[12:-4]
    car = settings(os.path.basename(path)[4:11])
    needed = NODES + ['hood', 'bumper', 'wheel_4'] * car['wheels'] + ['engine_bay'] * car['engine']
    faults = ['no node ' + name for name in needed if name not in model.nodes] + list(mesh_faults(model, not form))
    if car['open_top'] and looks_through(model, car) > .01:
        faults.append('the road shows through the cockpit')
    if 'bumper' in model.nodes and beam_shows(model):
        faults.append('the beam sticks out of the crushed bumper')
    if car['wheels'] and is_hollow(model, car['wheel']):
        faults.append('its wheels are hollow')
    if form != 'race' and smudged(model):                   # there the plate lies in a dark hollow
        faults.append('a plate smudges the paint')
    triangles = sum(len(part.triangles) for node in model.doc['nodes'] for part in model.primitives(node))
    if triangles > MOST_TRIANGLES[form]:
        faults.append('too many triangles')
    bay = 'bay %.2f' % local_matrix(model.nodes['engine_bay'])[1, 1] if 'engine_bay' in model.nodes else ''
    print('%-20s %5d triangles  %3d KB  %-8s  %s' % (
        os.path.basename(path), triangles, os.path.getsize(path) // 1024, bay, '; '.join(faults) or 'good'))
    return not faults


if __name__ == '__main__':
    results = [check(path) for car in sys.argv[2:] or ['*']
               for path in sorted(glob.glob(os.path.join(sys.argv[1], f'car_{car}*.glb')))]
    print('%d of %d good' % (sum(results), len(results)))
    sys.exit(not results or not all(results))
