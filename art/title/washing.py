"""A car that is half mud and half shine, with lather along the edge between them."""
import bpy
import numpy as np

from bake import GAMMA
from blender import set_inputs
from clay import SWAP, clay, egg, model, ring, root, stuff
from kit import colour_of

SHINE = {"paint": dict(Roughness=.22, Clearcoat=1, Clearcoat_Roughness=.02, Specular=.5),
         "glass": dict(Roughness=.14, Specular=.6), "chrome": dict(Roughness=.12, Metallic=.9),
         "rim": dict(Roughness=.25, Metallic=.4), "lamp": dict(Roughness=.08),
         "rubber": dict(Roughness=.7), "trim": dict(Roughness=.4), "inside": dict(Roughness=.8)}
DRY, WET, DUST = "#94683A", "#62421F", "#C8A273"
FILM = {"glass": .62, "lamp": .3, "chrome": .5}      # how much of the dust sticks
LATHER = 0.10                               # metres to either side of the edge
ROUND_LAMPS = {1005000: ((.517, .682, 1.555), .093, 20, -14)}       # of a car type: middle, radius, yaw and pitch


class Nodes:
    """Short words for a material's nodes."""

    def __init__(self, material):
        self.tree = material.node_tree

    def __call__(self, kind, *inputs, out=0, **settings):
        """`inputs` are sockets, numbers, or None to leave one as it is."""
        node = self.tree.nodes.new("ShaderNode" + kind)
        for key, value in settings.items():
            setattr(node, key, value)
        for socket, value in zip(node.inputs, inputs):
            if isinstance(value, bpy.types.NodeSocket):
                self.tree.links.new(value, socket)
            elif value is not None:
                socket.default_value = value
        return node.outputs[out]

    def math(self, operation, *values):
        return self("Math", *values, operation=operation)

    def ramp(self, value, low, high, start=0.0, end=1.0):
        return self("MapRange", value, low, high, start, end, interpolation_type="SMOOTHSTEP")

    def mix(self, share, one, other):
        return self("MixRGB", share, one, other)


def linear(colour):
    return (*[c ** GAMMA for c in colour_of(colour)], 1)


def add_mud(material, seam):
    """Covers what lies on the negative side of `seam`, an empty: x is the distance from the edge, z the height."""
    n = Nodes(material)
    clean = n.tree.nodes["Principled BSDF"]
    place = n("TexCoord", object=seam, out=3)
    across, height = n("SeparateXYZ", place), n("SeparateXYZ", place, out=2)
    big, middle, fine = (n("TexNoise", place, None, *form) for form in ((2.3, 3.0, .45), (7.0, 3.0, .5), (26.0, 4.0)))
    wobble = n.math("MULTIPLY_ADD", big, .24, n.math("MULTIPLY_ADD", middle, .12, -.18))
    muddy = n.ramp(n.math("ADD", across, wobble), .012, -.012)
    # Thick mud lies low, dust everywhere; the wheels have thrown specks.
    flows = n.math("MULTIPLY_ADD", fine, .10, n.math("MULTIPLY_ADD", height, -.36, big))
    flows = n.math("MULTIPLY_ADD", middle, .38, flows)
    thick = n.ramp(flows, .66, .70)
    thicker = n.ramp(flows, .84, .89)
    specks = n.ramp(n("TexVoronoi", place, None, 13.0), .19, .14)
    cover = n.math("MAXIMUM", thick, n.math("MULTIPLY", specks, .85))
    earth = n.mix(thicker, linear(DRY), linear(WET))
    colour = n.mix(n.ramp(fine, .3, .7, 0, .25), n.mix(cover, linear(DUST), earth), linear(WET))
    lumps = n.math("MULTIPLY_ADD", fine, .35, n.math("MULTIPLY", thicker, .7))
    relief = n("Bump", .8, .02, n.math("MULTIPLY_ADD", cover, .8, lumps))
    dirt = n.tree.nodes.new("ShaderNodeBsdfPrincipled")
    set_inputs(dirt, Roughness=.85, Specular=.25)
    n.tree.links.new(colour, dirt.inputs["Base Color"])
    n.tree.links.new(relief, dirt.inputs["Normal"])
    kind = material.name.partition(".")[0]
    share = n.math("MULTIPLY", muddy, n.ramp(cover, 0, 1, FILM.get(kind, .78), .55 if kind == "lamp" else 1))
    both = n("MixShader", share, clean.outputs[0], dirt.outputs[0])
    n.tree.links.new(both, n.tree.nodes["Material Output"].inputs[0])


def dress(material, paint):
    shader = material.node_tree.nodes["Principled BSDF"]
    kind = material.name.partition(".")[0]
    set_inputs(shader, **SHINE.get(kind, {}))
    if kind == "paint" and paint:
        shade_times = shader.inputs["Base Color"].links[0].from_node
        shade_times.inputs[7].default_value = linear(paint)
    if kind == "glass":
        for link in list(shader.inputs["Alpha"].links):
            material.node_tree.links.remove(link)
        shader.inputs["Alpha"].default_value = 1


def surface(parts):
    """Triangles of the outside, in the world of the game: corners and normals."""
    bpy.context.view_layer.update()
    corners = []
    for part in parts:
        part.data.calc_loop_triangles()
        points = np.array([part.matrix_world @ v.co for v in part.data.vertices])
        corners.append(points[np.array([t.vertices for t in part.data.loop_triangles])])
    corners = np.vstack(corners) @ SWAP
    normals = np.cross(corners[:, 2] - corners[:, 0], corners[:, 1] - corners[:, 0])
    return corners, normals


def lather(parts, seam, count=2600, seed=4, width=LATHER):
    """Suds along the edge, thickest in its middle."""
    dice = np.random.default_rng(seed)
    corners, normals = surface(parts)
    area = np.linalg.norm(normals, axis=1)
    to_seam = np.array(seam.matrix_world.inverted())
    middles = corners.mean(1) @ SWAP @ to_seam[:3, :3].T + to_seam[:3, 3]
    near = np.exp(-(middles[:, 0] / (3 * width)) ** 2)
    chosen = dice.choice(len(area), count * 14, p=area * near / (area * near).sum())
    share = np.sort(dice.random((len(chosen), 2)), axis=1)
    weights = np.column_stack([share[:, 0], share[:, 1] - share[:, 0], 1 - share[:, 1]])
    points = (corners[chosen] * weights[..., None]).sum(1)
    distance = (points @ SWAP @ to_seam[:3, :3].T + to_seam[:3, 3])[:, 0]
    waves = width * (1 + .5 * np.sin(points @ (5.1, 3.3, 4.2)) + .35 * np.sin(points @ (13, 9, -11)))
    kept = np.flatnonzero(np.abs(distance) < waves)[:count]
    out = normals[chosen[kept]] / area[chosen[kept], None]
    middle = 1 - np.abs(distance[kept]) / waves[kept]
    radii = .010 + .040 * middle * dice.random(len(kept)) ** .8
    places = points[kept] + out * radii[:, None] * .55
    return [ball for place, radius in zip(places, radii) for ball in egg(place, radius)]


def round_lamps(car, middle, radius, yaw, pitch):
    """Domes and chrome rings over the flat lamps of a model that was made to be seen from further away."""
    glass = stuff("lamp", "#FFFFFF", .06, Specular=.8, Clearcoat=1)
    chrome = stuff("chrome", "#E6ECF2", .14, Metallic=.9)
    n = Nodes(glass)
    deep = n.mix(n.ramp(n("LayerWeight", .5, out=1), .15, .75), linear("#F8FCFF"), linear("#7E9CBC"))
    n.tree.links.new(deep, n.tree.nodes["Principled BSDF"].inputs["Base Color"])
    for side in (-1, 1):
        at = root("lamp", np.array(middle) * (side, 1, 1), side * yaw, pitch, parent=car)
        clay("lamp", egg((0, 0, 0), (radius, radius, radius * .55)), glass, at, .005, 2)
        clay("ring", ring(radius, radius * .16), chrome, root("upright", pitch=90, parent=at), .004, 1)
    return glass, chrome


def half_washed(kind, place, yaw, paint, seam_at, seam_yaw, seam_roll=0, scale=1.0, width=LATHER):
    """The edge runs through `seam_at` (of the car); to its left, as the camera sees it, all is mud."""
    car = root("car", place, yaw, scale=scale)
    parts = model(f"cars/car_{kind}", car)
    seam = root("seam", seam_at, seam_yaw, roll=seam_roll)
    for material in {slot.material for part in parts.values() for slot in part.material_slots}:
        dress(material, paint)
        add_mud(material, seam)
    for material in round_lamps(car, *ROUND_LAMPS[kind]) if kind in ROUND_LAMPS else ():
        add_mud(material, seam)
    outside = [part for name, part in parts.items() if name in ("body", "hood", "bumper", "window", "shelf")]
    foam = stuff("lather", "#E9EFF6", .35, Specular=.4, Subsurface=0)
    bpy.context.view_layer.update()
    clay("lather", lather(outside, seam, width=width), foam, None, .008, 2)
    return car, parts, seam
