"""What lies under an open bonnet. One bay serves all cars with an engine: the game hangs it into the car's body.
Origin: middle of the bay at the height of the filter seat; +x towards the nose, as in the car."""
import os
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import numpy as np

import bake
import kit
import studio
from kit import mix, tone, turn

BACK, FRONT, SIDE, RIM, FLOOR = -0.62, 0.50, 0.64, 0.20, -0.30
OIL_CAP = (0.02, 0.195, -0.06)
COOLANT_CAP = (-0.22, 0.17, -0.50)
WASHER_CAP = (0.24, 0.17, -0.51)
BATTERY = (-0.10, 0.47)                     # x, z
AIR_BOX = (0.27, 0.40)
OIL_FILTER = (-0.359, 0.1429, 0.1838)       # seat of both oil filters
TRAY = np.array([0.0, 0.0, 1.75])           # parts whose place is covered are lit on a tray beside the bay
DARK, METAL, BLACK = "#333D4B", "#A3AEB9", "#232932"


def sheen(u, v):
    """Two slanting streaks of light, as on polished plastic."""
    t = u + 0.55 * v
    return (1 + 0.22 * np.exp(-((t - 0.30) / 0.05) ** 2) + 0.12 * np.exp(-((t - 0.42) / 0.02) ** 2))[..., None]


def tub(m):
    """Sheet metal: firewall, inner wings with their strut domes, front panel. Each car closes the gap to its own
    body; the dark apron only stands in for that in the bake."""
    m.part("Tray")
    for s in (-1, 1):
        m.panel((BACK - .1, RIM - .045, s * (SIDE - .02)), (0.80, 0, 0), (0, -0.14, s * 0.17), (0, 1, s * .8), "#1D232C", 0.3)
    m.panel((BACK - .25, RIM - .05, -SIDE - .1), (0.30, 0, 0), (0, 0, 2 * SIDE + .2), (0, 1, 0), "#1D232C", 0.3)
    m.part("Bay")
    low = FLOOR
    m.panel((BACK, low, -SIDE), (FRONT - BACK, 0, 0), (0, 0, 2 * SIDE), (0, 1, 0), BLACK, 0.4)
    m.panel((BACK, low, -SIDE), (0, 0, 2 * SIDE), (0, RIM - low, 0), (1, 0, 0), "#39465A", 0.8)
    m.panel((FRONT, low, -SIDE), (0, 0, 2 * SIDE), (0, RIM - low - 0.06, 0), (-1, 0, 0), "#2B333F", 0.5)
    for s in (-1, 1):
        m.panel((BACK, low, s * SIDE), (FRONT - BACK, 0, 0), (0, RIM - low, 0), (0, 0, -s), "#39465A", 0.6)
        m.box((1.12, 0.035, 0.07), "#475670", (BACK + FRONT) / 2, RIM - 0.03, s * (SIDE - 0.03), bevel=0.012, hide="blr")
        with m.at(-0.42, -0.12, s * 0.475):                     # strut dome
            m.lathe([(0.155, 0), (0.135, 0.22), (0.115, 0.255), (0.06, 0.262), (0.06, 0.275), (0, 0.275)],
                    ["#475670", "#56677F", "#56677F", BLACK, METAL], 20)
            for k in range(3):
                a = 0.5 + k * 2.094
                m.cylinder(0.013, 0.022, "ice", 6, 0.085 * np.sin(a), 0.255, 0.085 * np.cos(a), weight=0.7)
    m.box((0.08, 0.05, 2 * SIDE - 0.1), "#475670", BACK + 0.05, RIM - 0.04, 0, bevel=0.012, hide="b")
    m.tube([(BACK + 0.06, RIM + 0.018, -0.6), (BACK + 0.06, RIM + 0.018, 0.6)], 0.014, BLACK, 6)
    m.box((0.15, 0.045, 2 * SIDE - 0.06), "#475670", FRONT - 0.03, RIM - 0.07, 0, bevel=0.014, hide="b")       # slam panel
    for z in (-0.5, -0.25, 0.25, 0.5):
        m.cylinder(0.014, 0.012, BLACK, 8, FRONT - 0.03, RIM - 0.025, z, weight=0.7)
    m.box((0.06, 0.05, 0.12), "#7E8995", FRONT - 0.03, RIM - 0.03, 0, bevel=0.01)
    m.box((0.02, 0.03, 0.05), BLACK, FRONT - 0.03, RIM + 0.02, 0)


def engine(m):
    """Block, cover with ribs, manifold, belt drive, radiator."""
    m.part("Engine")
    m.box((0.52, 0.30, 0.66), "#59636F", -0.05, -0.26, -0.05, bevel=0.03, hide="b", weight=0.6)
    m.box((0.50, 0.08, 0.64), "#8B96A2", -0.05, 0.04, -0.05, bevel=0.02, hide="b", weight=0.8)
    red = kit.colour_of("#D2483A")
    m.box((0.46, 0.07, 0.60), red, -0.05, 0.10, -0.06, bevel=0.025, hide="b", edge=1.22)
    m.box((0.36, 0.022, 0.50), tone(red, 0.9), -0.05, 0.168, -0.06, bevel=0.018, hide="b", edge=1.3, paint=sheen)
    for k in range(5):                                          # ribs on the half towards the windscreen
        m.box((0.13, 0.018, 0.03), tone(red, 0.62), -0.145, 0.188, -0.25 + 0.095 * k, bevel=0.006, hide="b")
    for x in (0.082, 0.110):                                    # two pale stripes
        m.box((0.012, 0.006, 0.46), "#F3E3C8", x, 0.188, -0.06, hide="b", weight=0.8)
    for sx in (-0.25, 0.15):
        for sz in (-0.32, 0.20):
            m.cylinder(0.017, 0.02, METAL, 10, sx, 0.168, sz, weight=0.8, bevel=0.004)
    m.lathe([(0.062, 0.185), (0.055, 0.20), (0.040, 0.20), (0.036, 0.16), (0, 0.16)], [METAL, METAL, BLACK, "#4A2F14"], 18, OIL_CAP[0], 0, OIL_CAP[2])

    for k in range(4):                                          # intake runners over the front edge
        z = -0.27 + 0.14 * k
        m.tube([(0.14, 0.10, z), (0.21, 0.115, z), (0.27, 0.085, z), (0.30, 0.02, z), (0.30, -0.06, z)], 0.037, METAL, 14, 0.8)
    with m.at(0.305, -0.05, -0.06, pitch=90):
        m.lathe([(0, -.28), (0.055, -.27), (0.06, -0.24), (0.06, 0.24), (0.055, .27), (0, .28)], "#8B96A2", 12, weight=0.7)

    with m.at(0, 0, -0.385):                                    # belt drive, its pulleys facing the wing
        for x, y, r, c in ((0.10, -0.12, 0.085, METAL), (-0.17, -0.02, 0.065, "#C7D0D8"), (0.12, 0.06, 0.045, METAL)):
            with m.at(x, y, 0, pitch=-90):
                m.lathe([(r, 0), (r, 0.035), (r * .8, 0.035), (r * .7, 0.022), (r * .25, 0.022), (r * .2, 0.04), (0, 0.04)],
                        [BLACK, c, c, tone(kit.colour_of(c), .7), c, c], 18, weight=0.8)
        m.tube([(0.185, -0.12, -0.018), (0.163, 0.07, -0.018), (0.12, 0.105, -0.018), (-0.17, 0.045, -0.018), (-0.236, -0.02, -0.018),
                (-0.17, -0.086, -0.018), (0.06, -0.19, -0.018), (0.14, -0.195, -0.018), (0.185, -0.12, -0.018)], 0.009, BLACK, 4)

    m.box((0.05, 0.36, 0.86), "#20262F", 0.425, -0.28, -0.08, hide="b", weight=0.6)             # radiator
    m.box((0.075, 0.055, 0.90), BLACK, 0.425, 0.07, -0.08, bevel=0.015, hide="b")
    m.lathe([(0.03, 0.12), (0.034, 0.14), (0.03, 0.155), (0, 0.155)], "#D9DEE3", 14, 0.425, 0, -0.40)
    m.tube([(0.39, 0.09, 0.24), (0.33, 0.12, 0.27), (0.24, 0.10, 0.255), (0.16, 0.07, 0.22)], 0.028, BLACK, 10)
    for x, y, z in ((0.35, 0.113, 0.262), (0.19, 0.082, 0.235)):
        m.cylinder(0.033, 0.012, "ice", 10, x, y, z, weight=0.5)
    m.tube([(-0.30, 0.08, 0.33), (-0.26, 0.17, 0.30), (-0.16, 0.20, 0.26), (-0.10, 0.17, 0.245)], 0.009, "#F2B63A", 6)
    with m.at(0.17, 0.13, 0.27, pitch=20):                      # dipstick
        m.tube([(0, -0.1, 0), (0, 0.085, 0)], 0.006, METAL, 5)
        m.tube([(0.022 * np.sin(a), 0.105 + 0.022 * np.cos(a), 0) for a in np.linspace(0, 6.29, 11)], 0.006, "#FFCF3F", 5)


def tanks(m):
    """Coolant and washer fluid on the left of the picture, brake fluid at the back."""
    m.part("Bay")
    milk, pink, blue = kit.colour_of("#E8EEEF"), kit.colour_of("#EFA0A8"), kit.colour_of("#7FC0EE")
    x, _, z = COOLANT_CAP
    m.box((0.22, 0.12, 0.17), mix(pink, milk, 0.15), x, -0.04, z, bevel=0.035, hide="b")
    m.box((0.21, 0.065, 0.165), milk, x, 0.075, z, bevel=0.03, hide="b")
    m.lathe([(0.045, 0.13), (0.042, 0.165), (0.032, 0.165), (0.03, 0.13), (0, 0.13)], [milk, milk, "#6B4A50", "#B8606C"], 16, x, 0, z)
    m.tube([(x - 0.02, 0.10, z + 0.08), (x - 0.02, 0.15, z + 0.13), (x + 0.10, 0.12, z + 0.17)], 0.012, BLACK, 6)
    x, _, z = WASHER_CAP
    m.box((0.20, 0.16, 0.17), mix(blue, milk, 0.1), x, -0.10, z, bevel=0.035, hide="b")
    m.box((0.19, 0.075, 0.165), milk, x, 0.055, z, bevel=0.03, hide="b")
    m.lathe([(0.045, 0.12), (0.042, 0.165), (0.032, 0.165), (0.03, 0.12), (0, 0.12)], [milk, milk, "#45657C", "#5A9FCB"], 16, x, 0, z)
    with m.at(-0.52, 0.02, 0.20):                               # brake fluid
        m.box((0.10, 0.09, 0.15), milk, bevel=0.02, hide="b")
        m.cylinder(0.036, 0.028, "#F2B63A", 14, 0, 0.09, 0, bevel=0.006)
        m.box((0.16, 0.05, 0.08), METAL, y=-0.07, bevel=0.015)
    with m.at(-0.52, -0.02, -0.12):                             # brake servo
        with m.at(0.02, 0.02, 0, roll=-90):
            m.lathe([(0.12, 0), (0.125, 0.03), (0.09, 0.06), (0.03, 0.07), (0, 0.07)], BLACK, 18)


def battery(m):
    m.part("Bay")
    x, z = BATTERY
    m.box((0.30, 0.03, 0.24), BLACK, x, -0.09, z, hide="b", weight=0.5)
    m.box((0.26, 0.17, 0.19), "#2C3440", x, -0.06, z, bevel=0.014, hide="b")
    m.box((0.265, 0.035, 0.195), "#3F7FC4", x, 0.11, z, bevel=0.012, hide="b", edge=1.3)
    for k in range(6):
        m.cylinder(0.013, 0.006, "#2A5F9B", 10, x - 0.085 + 0.034 * k, 0.145, z + 0.045, weight=0.7)
    for dx, c in ((-0.085, "#E2483A"), (0.085, "#232932")):
        m.cylinder(0.030, 0.008, c, 16, x + dx, 0.145, z - 0.045, weight=0.9)
        m.cylinder(0.017, 0.035, "#C9D2D9", 14, x + dx, 0.150, z - 0.045, bevel=0.004)
    m.box((0.012, 0.09, 0.17), "#F3F5F6", x + 0.131, -0.02, z, hide="lbtnf", weight=0.9)        # label on the front
    m.box((0.013, 0.03, 0.17), "#F2B63A", x + 0.131, 0.04, z, hide="lbtnf", weight=0.9)
    m.part("ElectricProgress", (x, 0.146, z + 0.0))
    m.box((0.13, 0.004, 0.022), "#FFFFFF", x, 0.146, z + 0.005, hide="b", lit=False)


def air_box(m):
    """The box stays open in the model; its lid and the filters are lit on the tray."""
    x, z = AIR_BOX
    m.part("Bay")
    w, d, low, top = 0.24, 0.30, -0.16, 0.10
    m.box((w, top - low, d), "#2F3743", x, low, z, bevel=0.014, hide="bt")
    m.panel((x - w / 2 + .014, top - 0.05, z - d / 2 + .014), (w - .028, 0, 0), (0, 0, d - .028), (0, 1, 0), "#3A4452")
    for s in (-1, 1):
        m.panel((x + s * (w / 2 - .014), top - .05, z - d / 2 + .014), (0, .05, 0), (0, 0, d - .028), (-s, 0, 0), "#2A313C", 0.6)
        m.panel((x - w / 2 + .014, top - .05, z + s * (d / 2 - .014)), (0, .05, 0), (w - .028, 0, 0), (0, 0, -s), "#2A313C", 0.6)
        m.box((0.03, 0.05, 0.012), "ice", x + 0.05 * s, top - 0.045, z - d / 2 - 0.006, hide="f", weight=0.7)
    path = [(x - 0.12, 0.02, z - 0.06), (x - 0.19, 0.06, z - 0.10), (x - 0.25, 0.06, z - 0.13)]
    m.tube(path, 0.045, BLACK, 12)
    for t in (0.15, 0.35, 0.55, 0.75, 0.95):
        p = np.array(path[0]) * (1 - t) + np.array(path[2]) * t + (0, 0.025 * (1 - abs(2 * t - 1)), 0)
        with m.at(*p, yaw=-60, pitch=90):
            m.lathe([(0.045, -0.008), (0.054, 0), (0.045, 0.008)], "#3A4452", 12, weight=0.5)

    hinge = np.array([x - w / 2, top, z])
    m.part("AirChipCover", hinge + TRAY, hinge)
    with m.at(*(hinge + TRAY)):
        m.box((w + 0.01, 0.05, d + 0.01), "#3A4452", w / 2, 0, 0, bevel=0.018, hide="", edge=1.25)
        for k in range(4):
            m.box((0.15, 0.012, 0.028), "#4A5768", w / 2, 0.05, -0.09 + 0.06 * k, bevel=0.004)
    for n, (name, frame, paper) in enumerate((("AirChip_Old", "#6B5B49", "#8D7B62"), ("AirChip_New", "#F08A2E", "#FFF1D0"))):
        seat, spare = np.array([x, top - 0.045, z]), np.array([x + 0.5 * n - 0.1, 0, z + 0.6]) + TRAY
        m.part(name, spare, seat)
        with m.at(*spare):
            m.box((0.20, 0.035, 0.26), frame, bevel=0.008)
            for k in range(9):
                m.box((0.16, 0.008, 0.014), paper, 0, 0.035, -0.104 + 0.026 * k, bevel=0.003, weight=0.8)


def oil_filters(m):
    x, y, z = OIL_FILTER
    m.part("Engine")
    m.cylinder(0.058, 0.05, METAL, 18, x, y - 0.09, z, top="#59636F", bevel=0.006)
    m.box((0.12, 0.12, 0.12), "#59636F", x + 0.02, y - 0.21, z, weight=0.5)
    for n, (name, body, band) in enumerate((("OilChip_Old", "#5B5148", "#46403A"), ("OilChip_New", "#F4F6F7", "#2F7BD0"))):
        spare = np.array([-0.3 + 0.35 * n, 0, 0.3]) + TRAY
        m.part(name, spare, (x, y, z))
        m.lathe([(0.040, -0.045), (0.047, -0.04), (0.047, -0.012), (0.047, 0.022), (0.047, 0.035), (0.040, 0.048), (0.022, 0.05), (0.02, 0.056), (0, 0.056)],
                [body, body, band, body, body, body, tone(kit.colour_of(body), 0.9), tone(kit.colour_of(body), 0.9)], 18, *spare)


def caps(m):
    for name, place, colour, grip in (("Engine_Cover_Oil", OIL_CAP, "#2B323D", "#FFC62E"), ("AntiFreezeCover", COOLANT_CAP, "#2B323D", "#FF8C9A"),
                                      ("GlassWaterCover", WASHER_CAP, "#2F7BD0", "#BFE2FF")):
        m.part(name, place)
        r = 0.058 if "Oil" in name else 0.050
        with m.at(*place):
            m.lathe([(0, 0.004), (r * 0.8, 0.004), (r, 0)], tone(kit.colour_of(colour), 0.6), 20, lit=False)
            m.lathe([(r, 0), (r * 1.04, 0.008), (r * 1.04, 0.026), (r * 0.86, 0.034), (0, 0.036)], colour, 20)
            for k in range(10):
                a = k * 0.6283
                m.box((0.009, 0.022, 0.009), tone(kit.colour_of(colour), 1.25), r * 1.05 * np.sin(a), 0.005, r * 1.05 * np.cos(a), weight=0.4)
            m.box((r * 0.34, 0.016, r * 1.45), grip, 0, 0.033, 0, bevel=0.004)


def cables(m):
    m.part("Bay")
    x, z = BATTERY
    m.tube([(x - 0.085, 0.175, z - 0.045), (x - 0.14, 0.19, z - 0.08), (x - 0.25, 0.10, z - 0.14), (x - 0.3, 0.0, z - 0.2)], 0.010, "#E2483A", 6)
    m.tube([(x + 0.085, 0.175, z - 0.045), (x + 0.11, 0.17, z - 0.11), (x + 0.06, 0.06, z - 0.16)], 0.010, BLACK, 6)
    m.tube([(-0.57, 0.13, -0.55), (-0.56, 0.15, -0.2), (-0.57, 0.13, 0.1), (-0.55, 0.15, 0.35), (-0.45, 0.12, 0.42)], 0.014, BLACK, 6)
    with m.at(-0.46, 0.03, 0.38):                               # fuse box
        m.box((0.12, 0.09, 0.14), "#2F3743", bevel=0.012)
        m.box((0.10, 0.012, 0.10), "#F2B63A", y=0.09, bevel=0.004)


def tray(m):
    """Only catches and returns light in the bake; the model file leaves it out."""
    m.part("Tray")
    m.panel((-0.9, -0.05, 1.35), (1.8, 0, 0), (0, 0, 1.7), (0, 1, 0), "#4A5768", 0.1)


def model():
    m = kit.Mesh()
    for step in (tub, engine, tanks, battery, air_box, oil_filters, caps, cables, tray):
        step(m)
    x, z = BATTERY
    m.node("Clip_001", x - 0.085, 0.185, z - 0.045)
    m.node("Clip_002", x + 0.085, 0.185, z - 0.045)
    m.node("spark_03", x, 0.2, z)
    m.node("GlassWaterPos", WASHER_CAP[0] + 0.02, WASHER_CAP[1] + 0.05, WASHER_CAP[2], yaw=180)
    m.node("AntiFreezePos", COOLANT_CAP[0] + 0.02, COOLANT_CAP[1] + 0.05, COOLANT_CAP[2], yaw=180)
    return m


GRADE = {"exposure": 1.15, "floor": 0.13, "tint": (0.85, 0.95, 1.2)}
IN_ROOM = (0.80 * np.eye(3), np.array([1.43, 0.63, 0.0]))         # scaled to the bonnet of the car shown


def lights():
    """One hard lamp from the left for shadows with an edge, a soft one above, warm light from the room."""
    bake.sky(kit.rgb("#C9DCF0"), 0.34)
    bake.lamp("AREA", (0.9, 1.3, -1.3), (0, 0.05, 0), 24, kit.rgb("#FFF0D8"), size=0.22)
    bake.lamp("AREA", (0.1, 1.8, 0.5), (0, 0, 0.1), 15, kit.rgb("#E8F2FF"), shape="RECTANGLE", size=1.5, size_y=0.4)
    bake.lamp("AREA", (-0.4, 0.9, 1.2), (0, 0, 0), 5, kit.rgb("#FFBE80"), size=0.4)
    bake.lamp("AREA", (0.3, 1.6, 2.6), (0, 0, 2.0), 18, kit.rgb("#FFF3E0"), size=1.2)


if __name__ == "__main__":
    import repair_room
    scene = studio.Scene("engine_bay", side=1024)
    m = model()
    lights()
    cube = scene.finish(m, GRADE, {"bay": (0.1, 0.5, 0)}, hidden=("Tray", "AirChip_Old", "OilChip_Old"), place=IN_ROOM)["bay"]
    room, views = repair_room.model()
    studio.stage(room, os.path.join(scene.out, "repair_room_light.png"), 1024, ("Floor",))
    scene.cars(bake.read_extras(os.path.join(scene.out, "repair_room.glb"))["probes"]["car"], [(0, 0, 0, "#F2B63A", 1012000)], hood=58)
    place, rotation, fov = views["StartCamList_2"]
    scene.view("engine_wide", place, rotation, fov=fov)
    spot = IN_ROOM[0] @ np.array(OIL_CAP) + IN_ROOM[1]
    eye = spot + (0.62, 0.62, 0.0)
    scene.view("engine_oil", eye, turn(*kit.look_at(eye, spot + (-0.02, 0, 0))), fov=52)
