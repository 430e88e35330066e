"""What an open car has in place of a roof. The game draws only the front of a wall, so whatever the roof used to hide
needs a face towards the seats: else the road shows through the car."""
import numpy as np

from carmesh import SIDE, TOP, UNPAINTED, Outline, graph
from palette import GLASS, INSIDE, tag
from solids import box, solid
from thinning import thin

SCREEN_DEPTH = .02           # of the windscreen and its frame


def take_roof_off(car):
    """Leaves the windscreen, in a frame as wide as the setting `open_top`."""
    settings, surface = car.settings, car.surface
    pane = car.pane_outline(3, 5, settings['screen'])
    screen = lambda points: pane(points) - settings['open_top']
    front, rear = (graph(car.skin.station(station)[:, [0, 2]]) for station in (3, settings['glass_end']))

    def sides(points):
        x, y, z = np.abs(points[:, 0]), points[:, 1], points[:, 2]
        return car.belt(z) + .012 - y, z - front(x) + .02, rear(x) - z, -screen(points)
    opening = Outline(.03, sides)
    above_belt = lambda: car.at(SIDE, TOP) & (surface.centres()[:, 1] > car.belt(surface.centres()[:, 2]) - .05)
    surface.refine(car.at(SIDE, TOP) & (np.abs(screen(surface.centres())) < .04))
    car.sharpen(opening, above_belt)
    surface.remove(surface.cut(opening, above_belt()))
    rim = surface.rim(lambda centres: np.abs(opening(centres)) < .02)
    round_screen = screen(surface.points[rim].mean(1)) < .012
    back_of_screen(car, screen, rim[round_screen])
    cockpit(car, rim[~round_screen], front)


def back_of_screen(car, screen, rim):
    """Glass and frame as the driver sees them, and the edge between front and back."""
    surface = car.surface
    back = surface.part(car.at(TOP) & (screen(surface.centres()) < 0)).lining(SCREEN_DEPTH)
    back.tag[back.tag != tag(GLASS, 'glass')] = tag(INSIDE, 'trim')
    thin(back, .004)
    glass = back.tag == tag(GLASS, 'glass')
    car.add(back.part(glass), back.part(~glass))
    surface.skirt(rim, lambda points, normals: points - normals * SCREEN_DEPTH, tag(INSIDE, 'trim'), UNPAINTED)


def cockpit(car, rim, front):
    """Padding and walls below the opening's rim, a floor, a wall ahead of the feet, and a shelf from the dashboard to
    the glass, which begins at `front`: z over x. All keep away from the doors, or a dent would show them."""
    settings, surface, half_width = car.settings, car.surface, car.half_width
    floor, back, ahead = settings['sill'] + .05, settings['rows'][-1] - .38, front(half_width)
    half_floor = half_width * .78

    def to_floor(points, _):
        return np.column_stack([np.clip(points[:, 0], -half_floor, half_floor), np.full(len(points), floor),
                                np.maximum(points[:, 2], back)])
    padding = surface.skirt(rim, lambda points, _: points * [.90, 1, 1] - [0, .16, 0], tag(INSIDE, 'tan'), UNPAINTED)
    surface.skirt(padding, to_floor, tag(INSIDE, 'trim'), UNPAINTED)
    dashboard = front(0) - .36
    top = car.belt(front(0) - .3) - .035
    car.add(box((0, floor - .01, (back + ahead) / 2), (half_floor * 2.05, .06, ahead - back), 0, tag(INSIDE, 'dark')),
            box((0, (floor + top) / 2, ahead), (half_floor * 2, top - floor, .02), 0, tag(INSIDE, 'dark')))
    reach = car.touch(3, top + .03, dashboard, (-1, 0, 0))[0][0] * .97
    xs = np.linspace(-reach, reach, 11)
    glass_foot = [car.touch(x, 5, front(abs(x)) + .03, (0, -1, 0))[0] - [0, .006, 0] for x in xs]
    strips = [corners for i in range(10) for corners in ((i, i + 11, i + 12), (i, i + 12, i + 1))]
    car.add(solid([(x, top, dashboard) for x in xs] + glass_foot, strips, tag(INSIDE, 'trim')))
