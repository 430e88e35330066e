"""Checks built car files without Blender:  python3 check_cars.py FOLDER"""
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


def check(path):
    model, form = Model(path), os.path.basename(path)[12:-4]
    car = settings(os.path.basename(path)[4:11])
    needed = NODES + ['hood', 'bumper', 'wheel_4'] * car['wheels'] + ['engine_bay'] * car['engine']
    faults = ['no node ' + name for name in needed if name not in model.nodes] + list(mesh_faults(model, not form))
    triangles = sum(len(part.triangles) for node in model.doc['nodes'] for part in model.primitives(node))
    if triangles > MOST_TRIANGLES[form]:
        faults.append('too many triangles')
    bay = 'bay %.2f' % local_matrix(model.nodes['engine_bay'])[1, 1] if 'engine_bay' in model.nodes else ''
    print('%-20s %5d triangles  %3d KB  %-8s  %s' % (
        os.path.basename(path), triangles, os.path.getsize(path) // 1024, bay, '; '.join(faults) or 'good'))
    return not faults


if __name__ == '__main__':
    results = [check(path) for path in sorted(glob.glob(os.path.join(sys.argv[1], '*.glb')))]
    print('%d of %d good' % (sum(results), len(results)))
    sys.exit(not results or not all(results))
