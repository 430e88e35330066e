"""What Blender 4 (Debian 13) calls or does differently from Blender 3 (Debian 12). The rest of these scripts need not
know which of them runs."""
import bmesh
import bpy
import numpy as np

# Inputs of the main shader: by their names in version 3, those in version 4, and what is as strong there as 1 was.
RENAMED = {'Clearcoat': ('Coat Weight', .25), 'Clearcoat Roughness': ('Coat Roughness', 1),
           'Sheen': ('Sheen Weight', 1), 'Subsurface': ('Subsurface Weight', 1),
           'Emission': ('Emission Color', 1), 'Specular': ('Specular IOR Level', 1)}


def shader_input(shader, name):
    return shader.inputs[name if name in shader.inputs else RENAMED[name][0]]


def set_inputs(shader, **values):
    """`Clearcoat_Roughness=.1` and the like, in the names and strengths of version 3."""
    for name, value in values.items():
        name = name.replace('_', ' ')
        strength = 1 if name in shader.inputs else RENAMED[name][1]
        shader_input(shader, name).default_value = value if strength == 1 else value * strength


def keep_colours_aslant():
    """What a surface mirrors when it is seen at a flat angle, version 4 takes from its colour, and version 3 does not.
    So here the colours grow with the angle, by as much as a yard and white paint need to look alike."""
    if bpy.app.version < (4,):
        return
    for tree in [material.node_tree for material in bpy.data.materials if material.node_tree]:
        shaders = [node for node in tree.nodes if node.type == 'BSDF_PRINCIPLED']
        for shader in [one for one in shaders if not one.inputs['Metallic'].default_value]:
            angle, curve, gain, scaled = (tree.nodes.new('ShaderNode' + kind)
                                          for kind in ('LayerWeight', 'Math', 'Math', 'VectorMath'))
            curve.operation, gain.operation, scaled.operation = 'POWER', 'MULTIPLY_ADD', 'SCALE'
            curve.inputs[1].default_value, gain.inputs[1].default_value, gain.inputs[2].default_value = 2.5, .5, 1
            colour = shader.inputs['Base Color']
            scaled.inputs[0].default_value = colour.default_value[:3]
            for source, target in ((angle.outputs['Facing'], curve.inputs[0]), (curve.outputs[0], gain.inputs[0]),
                                   (gain.outputs[0], scaled.inputs['Scale']),
                                   *((link.from_socket, scaled.inputs[0]) for link in colour.links),
                                   (scaled.outputs[0], colour)):
                tree.links.new(source, target)


def import_model(path):
    """The objects of a model file."""
    if not hasattr(np, 'bool'):
        np.bool = bool                          # version 3 still asks numpy for the old name
    before = set(bpy.data.objects)
    bpy.ops.import_scene.gltf(filepath=path)
    return [thing for thing in bpy.data.objects if thing not in before]


def corner_normals(mesh):
    if hasattr(mesh, 'calc_normals_split'):     # version 4 always has them
        mesh.calc_normals_split()
    normals = np.empty(len(mesh.loops) * 3)
    mesh.loops.foreach_get('normal', normals)
    return normals.reshape(-1, 3)


def fix_normals(mesh):
    """Version 3 lets its threads add up the normals of the faces round a point in any order, and no two bakes would
    agree to the last digit. A bmesh goes round each point in turn."""
    if hasattr(mesh, 'use_auto_smooth'):
        work = bmesh.new()
        work.from_mesh(mesh)
        work.normal_update()
        smooth = [point.normal.copy() for point in work.verts]
        work.free()
        mesh.use_auto_smooth = True
        mesh.normals_split_custom_set([smooth[point] if face.use_smooth else face.normal
                                       for face in mesh.polygons for point in face.vertices])


def fix_skin_normals(mesh):
    """The same for a closed skin, also one that modifiers have yet to make."""
    if hasattr(mesh, 'use_auto_smooth'):
        mesh.use_auto_smooth, mesh.auto_smooth_angle = True, np.pi


def crease_layer(edges):
    """Holds the sharpness of a bmesh's edges."""
    return edges.layers.crease.verify() if hasattr(edges.layers, 'crease') else edges.layers.float.new('crease_edge')


def shine_as_ever(lamp):
    """In version 4, areas are brighter, and so are spots, away from their axis."""
    if bpy.app.version < (4,):
        return
    if lamp.type == 'AREA':
        lamp.energy *= np.pi / 4
    if lamp.type == 'SPOT':
        lamp.use_nodes = True
        nodes, links = lamp.node_tree.nodes, lamp.node_tree.links
        way, along, cosine = (nodes.new('ShaderNode' + kind) for kind in ('TexCoord', 'SeparateXYZ', 'Math'))
        cosine.operation = 'ABSOLUTE'
        links.new(way.outputs['Normal'], along.inputs[0])
        links.new(along.outputs['Z'], cosine.inputs[0])
        links.new(cosine.outputs[0], nodes['Emission'].inputs['Strength'])


def show_all_around(camera_data):
    settings = camera_data if hasattr(camera_data, 'panorama_type') else camera_data.cycles
    camera_data.type, settings.panorama_type = 'PANO', 'EQUIRECTANGULAR'


def be_no_lamp(material):
    """Glowing faces are looks, not lamps: sampling them only costs time."""
    if hasattr(material.cycles, 'emission_sampling'):
        material.cycles.emission_sampling = 'NONE'
    else:
        material.cycles.sample_as_light = False
