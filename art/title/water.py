"""Water that flies, and what it leaves on the ground."""
import numpy as np

from clay import clay, egg, peas, ring, root, sausage, stuff
from kit import look_at
from washing import Nodes, linear


def spray_stuff(along):
    """White where it is thick, clear at its rim, and torn into threads that run `along`, an empty's z."""
    material = stuff("spray", "#FFFFFF", .3)
    n = Nodes(material)
    threads = n("TexNoise", n("Mapping", n("TexCoord", object=along, out=3), None, None, (30, 1.6, 30)), None, 1.0, 3.0)
    rim = n.ramp(n("LayerWeight", .5, out=1), .97, .25)
    cover = n.math("MULTIPLY", rim, n.ramp(threads, .36, .58, .38, 1))
    both = n("MixShader", cover, n("BsdfTransparent"), n("Emission", linear("#F2FAFF"), .93))
    n.tree.links.new(both, n.tree.nodes["Material Output"].inputs[0])
    return material


def jet(start, end, out, seed=3):
    """From the nozzle to where it hits; from there drops fly `out`."""
    dice = np.random.default_rng(seed)
    start, end, out = np.array(start), np.array(end), np.array(out, float)
    way = end - start
    length = np.linalg.norm(way)
    side = np.cross(way / length, (0, 1, 0))
    up = np.cross(side, way / length)
    streams = []
    for k in range(9):
        angle, wide = k * 2.4, (.03 + .10 * dice.random()) * (k > 0)
        aim = end + (side * np.cos(angle) + up * np.sin(angle)) * wide
        path = [start + (aim - start) * t + (0, .10 * length * t * (1 - t), 0) for t in (0, .35, .7, 1)]
        streams += sausage(path, (.016, .017, .022, .030))
    yaw, pitch = look_at(start, end)
    clay("jet", streams, spray_stuff(root("along", start, yaw, pitch)), None, .008, 3)
    drops = []
    for _ in range(130):
        aim = out + dice.normal(0, .62, 3)
        far = .05 + .55 * dice.random() ** 1.5
        place = end + aim / np.linalg.norm(aim) * far - (0, .35 * far ** 2, 0)
        drops += egg(place, .005 + .014 * dice.random() ** 2 * (1.2 - far))
    for _ in range(90):
        t = dice.random()
        place = start + way * t + (0, .10 * length * t * (1 - t), 0)
        drops += egg(place + dice.normal(0, .03 + .05 * t, 3), .004 + .006 * dice.random())
    burst = []
    for _ in range(150):                    # where it lands
        aim = dice.normal(0, 1, 3) + out * .5
        far = .19 * dice.random() ** .7
        burst += egg(end + aim / np.linalg.norm(aim) * far, .014 + .034 * dice.random() * (1 - far / .22))
    clay("burst", burst, stuff("burst", "#E9EFF6", .35), None, .007, 2)
    clay("drops", drops, stuff("drops", "#F6FCFF", .08, Specular=.8), None, .0045, 0)


def suds(places, seed=8):
    """Lather that has run down: x, z and how wide."""
    dice, balls = np.random.default_rng(seed), []
    for x, z, wide in places:
        for _ in range(int(220 * wide)):
            away = dice.normal(0, .42, 2) * wide
            radius = (.018 + .04 * dice.random()) * max(.35, 1 - np.hypot(*away) / wide)
            balls += egg((x + away[0], .03 + radius * .4, z + away[1]), (radius, radius * .8, radius))
    clay("suds", balls, stuff("suds", "#E9EFF6", .35), None, .011, 2)


def bucket(place, yaw=0, scale=1.0):
    """With suds over its rim, and a sponge that leans on it."""
    at = root("bucket", place, yaw, scale=scale)
    blue = stuff("bucket", "#2F7FE0", .3, Clearcoat=.5)
    body = []
    for y in np.arange(.012, .30, .012):
        body += egg((0, y, 0), (.115 + .13 * y, .014, .115 + .13 * y))
    clay("bucket", body, blue, at, .007, 2)
    clay("rim", ring(.157, .013, .298), stuff("rim", "#FFC425", .3), at, .005, 1)
    dice = np.random.default_rng(5)
    heap = egg((0, .30, 0), (.135, .05, .135))
    for _ in range(90):
        a, r = dice.random() * 6.283, .14 * dice.random() ** .5
        size = .018 + .035 * dice.random()
        heap += egg((r * np.sin(a), .34 + .05 * (1 - (r / .14) ** 2), r * np.cos(a)), size)
    for k in range(7):
        heap += egg((.15 + .004 * k, .30 - .026 * k, .06), .034 - .003 * k)
    clay("froth", heap, stuff("froth", "#E9EFF6", .35), at, .007, 2)
    sponge = np.mgrid[-.08:.081:.016, -.05:.051:.016, -.025:.026:.016].reshape(3, -1).T
    leaning = root("sponge", (.235, .068, .03), 70, pitch=-24, parent=at)
    clay("sponge", peas(sponge, .018), stuff("sponge", "#FFCB48", .9), leaning, .006, 1)


def wet_ground(dry, wet, middle, reach):
    """Asphalt with a puddle around a place."""
    material = stuff("yard", dry, .8)
    n = Nodes(material)
    shader = n.tree.nodes["Principled BSDF"]
    place = n("NewGeometry")
    away = n("VectorMath", place, (middle[0], middle[2], 0), operation="SUBTRACT")
    away = n("VectorMath", away, (1 / reach[0], 1 / reach[1], 0), operation="MULTIPLY")
    far = n("VectorMath", away, operation="LENGTH", out=1)
    ragged = n.math("MULTIPLY_ADD", n("TexNoise", place, None, 1.3, 3.0), 1.1, far)
    puddle = n.ramp(ragged, 1.42, 1.36)
    damp = n.ramp(ragged, 1.75, 1.40)
    grain = n("TexNoise", place, None, 60.0, 3.0)
    ground = n.mix(n.ramp(grain, .3, .7, 0, .22), linear(dry), linear(wet))
    n.tree.links.new(n.mix(damp, ground, linear(wet)), shader.inputs["Base Color"])
    n.tree.links.new(n.ramp(puddle, 0, 1, .75, .25), shader.inputs["Roughness"])
    return material
