"""The face of a hub, with sunken holes for its lugs."""
import numpy as np


def drilled_ring(x, outer, inner, circle, hole, count, depth):
    """A flat ring round the x axis that looks along +x. `hole` is a radius, `circle` that on which the holes lie.
    Returns points, triangles, and how many of the last triangles are the floors of the holes."""
    def round_axis(radius, angles):
        return np.stack([np.full(len(angles), x), radius * np.cos(angles), radius * np.sin(angles)], 1)
    step, points, walls, floors = 2 * np.pi / count, [], [], []
    for number in range(count):
        middle = step * (number + .5)
        edge = np.vstack([round_axis(outer, middle + step * np.linspace(-.5, .5, 6)),
                          round_axis(inner, middle + step * np.array([.5, 0, -.5]))])
        centre = round_axis(circle, np.array([middle]))
        towards = edge - centre
        rim = centre + towards * hole / np.linalg.norm(towards, axis=1, keepdims=True)
        floor = centre + (rim - centre) * .9 - (depth, 0, 0)
        first, sides = number * 4 * len(edge), len(edge)
        points += [edge, rim, rim, floor]                       # the rim twice: its edge is sharp
        for ring in (first, first + 2 * sides):
            for i in range(sides):
                a, b = ring + i, ring + (i + 1) % sides
                walls += [(a, b, b + sides), (a, b + sides, a + sides)]
        last = first + 3 * sides
        floors += [(last, last + i, last + i + 1) for i in range(1, sides - 1)]
    return np.vstack(points), np.array(walls + floors), len(floors)
