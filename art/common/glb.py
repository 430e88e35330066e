"""Writes and reads the game's model files (binary glTF 2.0).

Both directions speak the game's frame: x right, y up, z ahead, left-handed. The file is right-handed, so x changes its
sign on the way. To keep files small, normals are bytes, UVs are shorts and shape keys hold only the points that move.
"""
import json
import struct
from typing import NamedTuple

import numpy as np

MIRROR = np.array([-1, 1, 1], np.float32)
COMPONENTS = {5120: np.int8, 5121: np.uint8, 5123: np.uint16, 5125: np.uint32, 5126: np.float32}
COMPONENT_CODES = {np.dtype(kind): code for code, kind in COMPONENTS.items()}
WIDTHS = {'SCALAR': 1, 'VEC2': 2, 'VEC3': 3, 'VEC4': 4}
VERTEX_BUFFER, INDEX_BUFFER = 34962, 34963


def linear(colour):
    """'#RRGGBB' as the linear numbers that glTF wants."""
    c = np.array([int(colour[i:i + 2], 16) / 255 for i in (1, 3, 5)])
    return np.where(c <= .04045, c / 12.92, ((c + .055) / 1.055) ** 2.4).round(4)


class Shape(NamedTuple):
    """A shape key: what it adds to every point and normal at full weight."""
    name: str
    points: np.ndarray
    normals: np.ndarray


class Primitive(NamedTuple):
    """Triangles of one material. Colours are linear, with alpha."""
    points: np.ndarray
    normals: np.ndarray
    uvs: np.ndarray
    colours: np.ndarray
    triangles: np.ndarray
    material: int
    shapes: tuple = ()


class Writer:
    """Collects materials, meshes and nodes; the first node is the root."""

    def __init__(self):
        self.doc = {'asset': {'version': '2.0'}, 'extensionsUsed': ['KHR_mesh_quantization'],
                    'extensionsRequired': ['KHR_mesh_quantization'], 'scene': 0, 'scenes': [{'nodes': [0]}],
                    'nodes': [], 'meshes': [], 'materials': [], 'accessors': [], 'bufferViews': []}
        self.blob = bytearray()

    def material(self, name, colour, metal, rough, alpha=1.0, unlit=False, picture=None):
        """`picture` lies beside the model."""
        material = {'name': name, 'pbrMetallicRoughness': {
            'baseColorFactor': [*map(float, colour), alpha], 'metallicFactor': metal, 'roughnessFactor': rough}}
        if alpha < 1:
            material['alphaMode'] = 'BLEND'
        if unlit:
            material['extensions'] = {'KHR_materials_unlit': {}}
            self.doc['extensionsUsed'] = ['KHR_mesh_quantization', 'KHR_materials_unlit']
        if picture:
            texture = self._append('textures', {'source': self._append('images', {'uri': picture})})
            material['pbrMetallicRoughness']['baseColorTexture'] = {'index': texture}
        return self._append('materials', material)

    def mesh(self, name, primitives):
        mesh = {'name': name, 'primitives': [self._primitive(one) for one in primitives]}
        if primitives[0].shapes:
            mesh['extras'] = {'targetNames': [shape.name for shape in primitives[0].shapes]}
        return self._append('meshes', mesh)

    def node(self, name, parent=None, position=(0, 0, 0), mesh=None, yaw=0, scale=(1, 1, 1)):
        node = {'name': name}
        if any(position):
            node['translation'] = [round(float(value), 5) for value in np.asarray(position) * MIRROR]
        if yaw:
            half = np.radians(yaw) / 2
            node['rotation'] = [0, round(-np.sin(half), 7), 0, round(np.cos(half), 7)]
        if tuple(scale) != (1, 1, 1):
            node['scale'] = [round(float(value), 4) for value in scale]
        if mesh is not None:
            node['mesh'] = mesh
        index = self._append('nodes', node)
        if parent is not None:
            self.doc['nodes'][parent].setdefault('children', []).append(index)
        return index

    def save(self, path):
        self.doc['buffers'] = [{'byteLength': len(self.blob)}]
        text = json.dumps(self.doc, separators=(',', ':')).encode()
        text += b' ' * (-len(text) % 4)
        with open(path, 'wb') as file:
            file.write(struct.pack('<4sII', b'glTF', 2, 28 + len(text) + len(self.blob)))
            file.write(struct.pack('<I4s', len(text), b'JSON') + text)
            file.write(struct.pack('<I4s', len(self.blob), b'BIN\0') + self.blob)

    def _append(self, table, entry):
        self.doc.setdefault(table, []).append(entry)
        return len(self.doc[table]) - 1

    def _primitive(self, source):
        def whole(values, kind):
            return np.round(np.clip(values, -1, 1) * np.iinfo(kind).max).astype(kind)
        points = (source.points * MIRROR).astype(np.float32)
        normals = whole(np.pad(source.normals * MIRROR, ((0, 0), (0, 1))), np.int8)     # padded to four bytes
        primitive = {
            'attributes': {
                'POSITION': self._accessor(points, 'VEC3', min=points.min(0).tolist(), max=points.max(0).tolist()),
                'NORMAL': self._accessor(normals, 'VEC3', normalized=True),
                'TEXCOORD_0': self._accessor(whole(source.uvs.clip(0, 1), np.uint16), 'VEC2', normalized=True),
                'COLOR_0': self._accessor(whole(source.colours, np.uint8), 'VEC4', normalized=True)},
            'indices': self._accessor(source.triangles[:, ::-1].astype(np.uint16).ravel(), 'SCALAR'),
            'material': source.material}
        if source.shapes:
            primitive['targets'] = [{'POSITION': self._sparse(shape.points), 'NORMAL': self._sparse(shape.normals)}
                                    for shape in source.shapes]
        return primitive

    def _view(self, values, **settings):
        view = {'buffer': 0, 'byteOffset': len(self.blob), 'byteLength': values.nbytes, **settings}
        self.blob += values.tobytes() + bytes(-values.nbytes % 4)
        return self._append('bufferViews', view)

    def _accessor(self, values, kind, **settings):
        if kind == 'SCALAR':
            view = self._view(values, target=INDEX_BUFFER)
        else:
            view = self._view(values, target=VERTEX_BUFFER, byteStride=values.shape[1] * values.itemsize)
        return self._append('accessors', {'bufferView': view, 'componentType': COMPONENT_CODES[values.dtype],
                                          'count': len(values), 'type': kind, **settings})

    def _sparse(self, differences):
        values = (differences * MIRROR).astype(np.float32)
        values[np.abs(values).max(1) < 1e-5] = 0
        moved = np.flatnonzero(values.any(1)).astype(np.uint16)
        accessor = {'componentType': 5126, 'count': len(values), 'type': 'VEC3',
                    'min': values.min(0).tolist(), 'max': values.max(0).tolist()}
        if len(moved):
            accessor['sparse'] = {'count': len(moved), 'values': {'bufferView': self._view(values[moved])},
                                  'indices': {'bufferView': self._view(moved), 'componentType': 5123}}
        return self._append('accessors', accessor)


class Model:
    """A model file that was read."""

    def __init__(self, path):
        with open(path, 'rb') as file:
            data = file.read()
        size = struct.unpack('<I', data[12:16])[0]
        self.path, self.doc, self.blob = str(path), json.loads(data[20:20 + size]), data[28 + size:]
        self.nodes = {node['name']: node for node in self.doc['nodes']}

    def primitives(self, node):
        """What a node shows, in its own frame. Baked models have no normals."""
        if 'mesh' not in node:
            return []
        mesh = self.doc['meshes'][node['mesh']]
        found = []
        for entry in mesh['primitives']:
            values = {name: self._values(index) for name, index in entry['attributes'].items()}
            shapes = tuple(Shape(name, self._values(target['POSITION']) * MIRROR,
                                 self._values(target['NORMAL']) * MIRROR)
                           for name, target in zip(mesh.get('extras', {}).get('targetNames', ()),
                                                   entry.get('targets', ())))
            normals = values['NORMAL'] * MIRROR if 'NORMAL' in values else None
            found.append(Primitive(values['POSITION'] * MIRROR, normals, values['TEXCOORD_0'], values['COLOR_0'],
                                   self._values(entry['indices']).reshape(-1, 3)[:, ::-1].astype(int),
                                   entry['material'], shapes))
        return found

    def placed(self, base=np.eye(4), moves=None, indices=None):
        """Every node with its matrix; `moves` holds further matrices by node name, applied at the node's pivot."""
        for index in self.doc['scenes'][0]['nodes'] if indices is None else indices:
            node = self.doc['nodes'][index]
            matrix = base @ local_matrix(node) @ (moves or {}).get(node['name'], np.eye(4))
            yield node, matrix
            yield from self.placed(matrix, moves, node.get('children', []))

    def _rows(self, view_index, component, count, width):
        view, kind = self.doc['bufferViews'][view_index], np.dtype(COMPONENTS[component])
        stride = view.get('byteStride', width * kind.itemsize)
        return np.ndarray((count, width), kind, self.blob, view['byteOffset'], (stride, kind.itemsize))

    def _values(self, index):
        accessor = self.doc['accessors'][index]
        component, count, width = accessor['componentType'], accessor['count'], WIDTHS[accessor['type']]
        if 'bufferView' in accessor:
            values = self._rows(accessor['bufferView'], component, count, width)
            return values / np.iinfo(values.dtype).max if accessor.get('normalized') else values
        values = np.zeros((count, width))
        if sparse := accessor.get('sparse'):
            moved = self._rows(sparse['indices']['bufferView'], sparse['indices']['componentType'], sparse['count'], 1)
            values[moved.ravel()] = self._rows(sparse['values']['bufferView'], component, sparse['count'], width)
        return values


def local_matrix(node):
    x, y, z, w = np.array(node.get('rotation', (0, 0, 0, 1))) * (1, -1, -1, 1)
    cross = np.array([[0, -z, y], [z, 0, -x], [-y, x, 0]])
    matrix = np.eye(4)
    matrix[:3, :3] = (np.eye(3) + 2 * w * cross + 2 * cross @ cross) * node.get('scale', (1, 1, 1))
    matrix[:3, 3] = np.array(node.get('translation', (0, 0, 0))) * MIRROR
    return matrix
