"""The picture behind the game's name: three cars before the market's hall, at noon.

    blender -b --python title_scene.py [-- draft]
"""
import os
import sys

ART = os.path.dirname(os.path.dirname(os.path.abspath(__file__)))
sys.path[:0] = [os.path.join(ART, "places"), os.path.join(ART, "common")]

import market
import studio
from bake import PROJECT, read_extras
from kit import turn

SIZE = (1024, 1800)                             # as wide as a tablet's screen and as tall as the tallest phone's
FOV = 70                                        # degrees, upright
EYE, YAW, PITCH = (4.3, 2.5, -12.6), -18, 4.5
CARS = ((1.5, -4.4, 98, "#E0281C", 1022000), (-1.9, 0.2, 76, "#7ED0B4", 1005000), (3.3, 0.9, 116, "#F6C23B", 1040000))
NEAR_ASPHALT = "#9FABB7"                        # as the light of noon leaves it


def main():
    scene = studio.Scene("market_noon")
    stored = os.path.join(PROJECT, "res", "models", "places", scene.name)
    place = market.model("noon")
    place.panel((-30, -0.02, -40), (60, 0, 0), (0, 0, 30.6), (0, 1, 0), NEAR_ASPHALT, lit=False)
    studio.stage(place, stored + "_light.png", 1024)
    scene.cars(read_extras(stored + ".glb")["probes"]["car"], CARS, market.HOURS["noon"].sun)
    if not scene.draft:
        scene.pictures = os.path.join(PROJECT, "res", "title")
    small = {"size": (512, 900), "samples": 8} if scene.draft else {"size": SIZE, "samples": 64}
    scene.view("scene", EYE, turn(YAW, PITCH), fov=FOV, **small)


if __name__ == "__main__":
    main()
