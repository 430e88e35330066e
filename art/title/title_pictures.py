"""The cars on the loading screen and on the big key of the main screen.

    blender -b --python title_pictures.py -- CARS_FOLDER OUT_FOLDER
"""
import os
import sys

import bpy
from mathutils import Vector
from PIL import Image

sys.path.insert(0, os.path.join(os.path.dirname(os.path.abspath(__file__)), '..', 'common'))
from blender import import_model, set_inputs, shader_input

CARS, OUT = sys.argv[sys.argv.index('--') + 1:]
HATCH = '1012000'
EVEN_LIGHT = {'paint': .34, 'glass': .5, 'rim': .14, 'chrome': .2, 'rubber': .1, 'inside': .1, 'lamp': .5}
SIDE_METRES = 4.6  # across the picture of the driving car


def new_scene(width, height, sun_from=(.25, -.4, 1)):
    bpy.ops.wm.read_factory_settings(use_empty=True)
    scene = bpy.context.scene
    scene.render.engine = 'CYCLES'
    scene.render.film_transparent = True
    scene.render.resolution_x, scene.render.resolution_y = width, height
    scene.cycles.samples, scene.cycles.use_denoising = 64, False
    scene.cycles.max_bounces, scene.cycles.diffuse_bounces = 3, 0
    scene.view_settings.view_transform = 'Standard'
    add_sky(scene)
    sun = bpy.data.objects.new('sun', bpy.data.lights.new('sun', 'SUN'))
    sun.data.energy, sun.data.angle, sun.data.color = 2.6, .3, (1, .96, .9)
    sun.rotation_euler = Vector(sun_from).to_track_quat('Z', 'Y').to_euler()
    scene.collection.objects.link(sun)


def add_sky(scene):
    scene.world = bpy.data.worlds.new('sky')
    scene.world.cycles_visibility.diffuse = False  # even light comes from the materials: no grain
    scene.world.use_nodes = True
    nodes, links = scene.world.node_tree.nodes, scene.world.node_tree.links
    place, height, ramp = (nodes.new('ShaderNode' + kind) for kind in ('TexCoord', 'SeparateXYZ', 'ValToRGB'))
    links.new(place.outputs['Generated'], height.inputs[0])
    links.new(height.outputs['Z'], ramp.inputs[0])
    links.new(ramp.outputs[0], nodes['Background'].inputs[0])
    stops = ramp.color_ramp.elements
    stops[0].color = (.08, .1, .14, 1)
    stops[1].position, stops[1].color = .6, (.2, .36, .66, 1)
    stops.new(.03).color = (.7, .75, .85, 1)


def add_car(car):
    parts = import_model(os.path.join(CARS, 'car_%s.glb' % car))
    for material in {slot.material for part in parts for slot in part.material_slots}:
        light_up(material)


def light_up(material):
    shader = material.node_tree.nodes.get('Principled BSDF')
    if not shader:
        return
    colour = shader.inputs['Base Color']
    if colour.links:
        material.node_tree.links.new(colour.links[0].from_socket, shader_input(shader, 'Emission'))
    kind = material.name.partition('.')[0]
    shader.inputs['Emission Strength'].default_value = EVEN_LIGHT.get(kind, .3)
    if kind == 'paint':
        set_inputs(shader, Specular=.15, Clearcoat=1)
    if kind == 'lamp':  # or a red one would look like a pale window in red paint
        set_inputs(shader, Specular=.1)
    if kind == 'glass':  # closed and soft: clear, sharp glass comes out grainy
        for link in list(shader.inputs['Alpha'].links):
            material.node_tree.links.remove(link)
        shader.inputs['Alpha'].default_value, shader.inputs['Roughness'].default_value = 1, .1


def take(name, place, aim, lens=None, metres=None):
    camera = bpy.data.objects.new('camera', bpy.data.cameras.new('camera'))
    if metres:
        camera.data.type, camera.data.ortho_scale = 'ORTHO', metres
    else:
        camera.data.lens = lens
    camera.location = place
    camera.rotation_euler = (Vector(aim) - Vector(place)).to_track_quat('-Z', 'Y').to_euler()
    scene = bpy.context.scene
    scene.collection.objects.link(camera)
    scene.camera = camera
    scene.render.filepath = os.path.join(OUT, name + '.png')
    bpy.ops.render.render(write_still=True)
    Image.open(scene.render.filepath).save(scene.render.filepath)  # without Blender's note of date and times


def key_car():
    new_scene(472, 296)
    add_car(HATCH)
    take('key_car', (8.2, -9.6, 3.6), (0, -.1, .62), lens=118)


def driving_car():
    """Seen from its right, so that it drives to the right; the wheel is a picture of its own and turns."""
    new_scene(920, 400, sun_from=(-.8, -.9, 1.1))
    add_car(HATCH)
    take('driving_car', (-20, 0, 1), (0, 0, 1), metres=SIDE_METRES)
    hub = bpy.data.objects['wheel_2'].matrix_world.translation
    for part in bpy.data.objects:
        part.hide_render = part.type == 'MESH' and part.parent.name != 'wheel_2'
    bpy.context.scene.render.resolution_x = bpy.context.scene.render.resolution_y = 160
    take('wheel', (-20, hub.y, hub.z), hub, metres=SIDE_METRES * 160 / 920)


key_car()
driving_car()
