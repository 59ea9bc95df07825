#!/usr/bin/env python3
"""Makes the sample's models (people, wolves, objects and the meadow) as glTF files beside this script, and the
pictures of its particles and marks.

Run it after a change, and commit the files that it writes. All models consist of a few round and flat shapes. y points
up, and characters look along z. In models, x points to the left, unlike in scenes.
"""
import json
import math
import pathlib
import random
import struct
import zlib

HERE = pathlib.Path(__file__).parent


# --- Vectors and rotations ---

def add(a, b): return [x + y for x, y in zip(a, b)]
def sub(a, b): return [x - y for x, y in zip(a, b)]
def mul(a, s): return [x * s for x in a]
def cross(a, b): return [a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]]


def mix(a, b, t): return [x + (y - x) * t for x, y in zip(a, b)]


def unit(a):
    length = math.sqrt(sum(x * x for x in a))
    return mul(a, 1 / length) if length > 1e-9 else [0, 1, 0]


def turn(x=0, y=0, z=0):
    """Returns the rotation around x, then y, then z, as a quaternion (x, y, z, w). The angles are in degrees."""
    q = [0, 0, 0, 1]
    for axis, degrees in enumerate((x, y, z)):
        half = math.radians(degrees) / 2
        p = [0, 0, 0, math.cos(half)]
        p[axis] = math.sin(half)
        q = product(p, q)
    return q


def product(p, q):
    """Returns the rotation q followed by p."""
    return [p[3] * q[0] + p[0] * q[3] + p[1] * q[2] - p[2] * q[1],
            p[3] * q[1] - p[0] * q[2] + p[1] * q[3] + p[2] * q[0],
            p[3] * q[2] + p[0] * q[1] - p[1] * q[0] + p[2] * q[3],
            p[3] * q[3] - p[0] * q[0] - p[1] * q[1] - p[2] * q[2]]


def rotate(q, v):
    t = mul(cross(q[:3], v), 2)
    return add(add(v, mul(t, q[3])), cross(q[:3], t))


# --- Shapes ---

class Mesh:
    """A list of triangles for each colour. Up to two bones move each vertex."""

    def __init__(self):
        self.parts = {}

    def grid(self, color, rings, flat=False):
        """Adds a surface between closed rings of (point, bones). The first and the last ring may be single points."""
        faces, points = [], []
        starts = []
        for ring in rings:
            starts.append(len(points))
            points += ring
        for (a, first), (b, second) in zip(zip(starts, rings), list(zip(starts, rings))[1:]):
            n, m = len(first), len(second)
            for i in range(max(n, m)):
                j = (i + 1) % max(n, m)
                if m > 1: faces.append((a + i % n, b + j % m, b + i % m))
                if n > 1: faces.append((a + i % n, a + j % n, b + j % m))
        self.triangles(color, points, faces, flat)

    def triangles(self, color, points, faces, flat=False):
        if flat:
            points, faces = [points[i] for f in faces for i in f], [(i, i + 1, i + 2) for i in
                                                                    range(0, 3 * len(faces), 3)]
        normals = [[0, 0, 0] for _ in points]
        for face in faces:
            a, b, c = (points[i][0] for i in face)
            normal = cross(sub(b, a), sub(c, a))
            for i in face: normals[i] = add(normals[i], normal)
        part = self.parts.setdefault(color, ([], [], [], []))
        first = len(part[0])
        part[0].extend(p for p, _ in points)
        part[1].extend(unit(n) for n in normals)
        part[2].extend(bones for _, bones in points)
        part[3].extend(first + i for f in faces for i in f)

    def ball(self, color, center, radii, bone=None, tilt=(0, 0, 0), around=10, up=6, flat=False):
        """Adds an ellipsoid."""
        if not isinstance(radii, (list, tuple)): radii = [radii] * 3
        q = turn(*tilt)
        rings = []
        for i in range(up + 1):
            angle = math.pi * i / up
            count = 1 if i in (0, up) else around
            ring = []
            for k in range(count):
                side = 2 * math.pi * k / around
                p = [radii[0] * math.sin(angle) * math.sin(side), -radii[1] * math.cos(angle),
                     radii[2] * math.sin(angle) * math.cos(side)]
                ring.append((add(center, rotate(q, p)), [(bone, 1)]))
            rings.append(ring)
        self.grid(color, rings, flat)

    def tube(self, color, stops, around=8, flat=False, squash=1):
        """Adds a closed tube through `stops`, each (point, radius, bones). With `squash` below 1, it is less deep than wide."""
        rings = [[(stops[0][0], bones_of(stops[0][2]))]]
        for i, (point, radius, bones) in enumerate(stops):
            before, after = stops[max(i - 1, 0)][0], stops[min(i + 1, len(stops) - 1)][0]
            along = unit(sub(after, before))
            side = unit(cross(along, [0, 0, 1] if abs(along[2]) < 0.9 else [0, 1, 0]))
            front = cross(side, along)
            ring = []
            for k in range(around):
                angle = 2 * math.pi * k / around
                offset = add(mul(side, radius * math.cos(angle)), mul(front, -radius * squash * math.sin(angle)))
                ring.append((add(point, offset), bones_of(bones)))
            rings.append(ring)
        rings.append([(stops[-1][0], bones_of(stops[-1][2]))])
        self.grid(color, rings, flat)

    def box(self, color, center, size, bone=None, tilt=(0, 0, 0), taper=1):
        """Adds a box. `taper` scales its upper side."""
        q = turn(*tilt)
        corners = []
        for y in (-1, 1):
            k = taper if y > 0 else 1
            for x, z in ((-1, -1), (1, -1), (1, 1), (-1, 1)):
                p = [x * k * size[0] / 2, y * size[1] / 2, z * k * size[2] / 2]
                corners.append((add(center, rotate(q, p)), [(bone, 1)]))
        quads = [(0, 1, 2, 3), (7, 6, 5, 4), (0, 4, 5, 1), (1, 5, 6, 2), (2, 6, 7, 3), (3, 7, 4, 0)]
        self.triangles(color, corners, [f for a, b, c, d in quads for f in ((a, b, c), (a, c, d))], flat=True)


def shift_of(key): return key[2] if len(key) > 2 else (0, 0, 0)


def bones_of(bones):
    return bones if isinstance(bones, list) else [(bones, 1)]


# --- Files ---

class Model:
    def __init__(self, name):
        self.name = name
        self.bytes = bytearray()
        self.doc = {"asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": []}], "nodes": [], "meshes": [],
                    "materials": [], "accessors": [], "bufferViews": []}
        self.colors = {}
        self.bones = {}
        self.mounts = {}

    def numbers(self, rows, kind, width, bounds=False):
        formats = {"f": 5126, "H": 5123, "B": 5121, "I": 5125}
        flat = [x for row in rows for x in (row if width > 1 else [row])]
        while len(self.bytes) % 4: self.bytes.append(0)
        start = len(self.bytes)
        self.bytes += struct.pack("<%d%s" % (len(flat), kind), *flat)
        self.doc["bufferViews"].append({"buffer": 0, "byteOffset": start, "byteLength": len(self.bytes) - start})
        shape = {1: "SCALAR", 2: "VEC2", 3: "VEC3", 4: "VEC4", 16: "MAT4"}[width]
        accessor = {"bufferView": len(self.doc["bufferViews"]) - 1, "componentType": formats[kind],
                    "count": len(rows), "type": shape}
        if bounds:
            columns = list(zip(*rows)) if width > 1 else [rows]
            accessor["min"], accessor["max"] = [min(c) for c in columns], [max(c) for c in columns]
        self.doc["accessors"].append(accessor)
        return len(self.doc["accessors"]) - 1

    def material(self, name, color, shader=None):
        """Adds a material with a name and a colour, given as it looks on the screen."""
        self.colors[name] = len(self.doc["materials"])
        material = {"name": name, "pbrMetallicRoughness": {"baseColorFactor": list(color) + [1] * (4 - len(color))}}
        if shader: material["extras"] = {"shader": shader}
        self.doc["materials"].append(material)

    def node(self, name, at=(0, 0, 0), parent=None, mesh=None, **fields):
        node = {"name": name, **fields}
        if any(at): node["translation"] = [round(x, 4) for x in at]
        if mesh is not None: node["mesh"] = mesh
        self.doc["nodes"].append(node)
        index = len(self.doc["nodes"]) - 1
        if parent is None:
            self.doc["scenes"][0]["nodes"].append(index)
        else:
            self.doc["nodes"][parent].setdefault("children", []).append(index)
        return index

    def skeleton(self, bones):
        """Adds bones, given as name: (position in the model, name of the parent). At rest, no bone is rotated."""
        self.places = {name: place for name, (place, _) in bones.items()}
        self.above = {name: above for name, (_, above) in bones.items()}
        for name, (place, above) in bones.items():
            base = self.places[above] if above else (0, 0, 0)
            self.bones[name] = self.node(name, sub(place, base), self.bones.get(above))
        order = list(self.bones)
        rest = [[1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0] + mul(list(self.places[b]), -1) + [1] for b in order]
        self.doc["skins"] = [{"joints": [self.bones[b] for b in order],
                              "inverseBindMatrices": self.numbers(rest, "f", 16)}]

    def mesh(self, name, mesh):
        primitives = []
        order = list(self.bones)
        for color, (points, normals, bones, indices) in mesh.parts.items():
            attributes = {"POSITION": self.numbers(points, "f", 3, True), "NORMAL": self.numbers(normals, "f", 3)}
            if self.bones:
                joints, weights = [], []
                for pulls in bones:
                    pulls = (pulls + [(pulls[0][0], 0)] * 4)[:4]
                    joints.append([order.index(b) for b, _ in pulls])
                    weights.append([w for _, w in pulls])
                attributes["JOINTS_0"] = self.numbers(joints, "B", 4)
                attributes["WEIGHTS_0"] = self.numbers(weights, "f", 4)
            primitives.append({"attributes": attributes, "material": self.colors[color],
                               "indices": self.numbers(indices, "H" if len(points) < 65536 else "I", 1)})
        self.doc["meshes"].append({"name": name, "primitives": primitives})
        return len(self.doc["meshes"]) - 1

    def mount(self, name, bone, shift=(0, 0, 0)):
        """Adds an object that follows a bone in every clip, but isn't a bone itself. Templates attach things to it."""
        place = add(self.places[bone], shift)
        self.mounts[self.node(name, place)] = (bone, shift)

    def clip(self, name, length, tracks):
        """Adds a clip. `tracks` has a list of keys for each bone: (time from 0 to 1, rotation in degrees, optional shift)."""
        samplers, channels = [], []

        def track(node, path, times, rows, width):
            samplers.append({"input": self.numbers(times, "f", 1, True), "output": self.numbers(rows, "f", width)})
            channels.append({"sampler": len(samplers) - 1, "target": {"node": node, "path": path}})

        for node, (bone, shift) in self.mounts.items():
            times = [length * i / 12 for i in range(13)]
            poses = [self.pose(bone, tracks, i / 12) for i in range(13)]
            track(node, "translation", times, [add(at, rotate(q, shift)) for at, q in poses], 3)
            track(node, "rotation", times, [q for _, q in poses], 4)

        for bone, keys in tracks.items():
            times = [key[0] * length for key in keys]
            track(self.bones[bone], "rotation", times, [turn(*key[1]) for key in keys], 4)
            if any(len(key) > 2 for key in keys):
                track(self.bones[bone], "translation", times, [add(self.rest(bone), shift_of(key)) for key in keys], 3)
        self.doc.setdefault("animations", []).append({"name": name, "samplers": samplers, "channels": channels})

    def rest(self, bone):
        return self.doc["nodes"][self.bones[bone]].get("translation", [0, 0, 0])

    def pose(self, bone, tracks, at):
        """Returns the position and the rotation that a clip gives a bone in the model, at a time from 0 to 1."""
        keys = tracks.get(bone, [(0, (0, 0, 0))])
        after = next((i for i, key in enumerate(keys) if key[0] >= at), len(keys) - 1)
        a, b = keys[max(after - 1, 0)], keys[after]
        t = (at - a[0]) / (b[0] - a[0]) if b[0] > a[0] else 0
        from_turn, to_turn = turn(*a[1]), turn(*b[1])
        if sum(x * y for x, y in zip(from_turn, to_turn)) < 0: to_turn = mul(to_turn, -1)
        own_turn = unit(mix(from_turn, to_turn, t))
        place = add(self.rest(bone), mix(shift_of(a), shift_of(b), t))
        if not self.above[bone]: return place, own_turn
        base, base_turn = self.pose(self.above[bone], tracks, at)
        return add(base, rotate(base_turn, place)), product(base_turn, own_turn)

    def write(self):
        while len(self.bytes) % 4: self.bytes.append(0)
        self.doc["buffers"] = [{"byteLength": len(self.bytes)}]
        text = json.dumps(self.doc, separators=(",", ":")).encode()
        text += b" " * (-len(text) % 4)
        size = 12 + 8 + len(text) + 8 + len(self.bytes)
        (HERE / (self.name + ".glb")).write_bytes(
            struct.pack("<4sII", b"glTF", 2, size) + struct.pack("<I4s", len(text), b"JSON") + text +
            struct.pack("<I4s", len(self.bytes), b"BIN\0") + self.bytes)


def mirrored(tracks, pairs):
    """Completes a walk: copies the tracks of the left side to the right side, half a cycle later."""
    made = dict(tracks)
    for left, right in pairs:
        keys = tracks[left]
        rest = [((key[0] + 0.5) % 1,) + tuple(key[1:]) for key in keys[:-1]]
        rest.sort(key=lambda key: key[0])
        if rest[0][0] > 0:
            raise ValueError("a walk needs a key at its half")
        made[right] = rest + [(1,) + rest[0][1:]]
    return made


# --- Objects that people hold ---

METAL, DARK_METAL, WOOD, LEATHER, GOLD = (0.80, 0.84, 0.88), (0.42, 0.46, 0.52), (0.47, 0.30, 0.17), \
    (0.36, 0.22, 0.13), (0.93, 0.74, 0.28)


def sword(mesh, at, bone=None):
    """Held in the middle of its grip, pointing along z."""
    def place(x, y, z): return add(at, (x, y, z))
    mesh.tube("Leather", [(place(0, 0, -0.12), 0.028, bone), (place(0, 0, 0.1), 0.028, bone)], 6)
    mesh.ball("Gold", place(0, 0, -0.15), 0.045, bone, around=6, up=4)
    mesh.box("Gold", place(0, 0, 0.12), (0.07, 0.26, 0.05), bone)
    # A blade with an edge on both sides.
    points = [(0, 0.07, 0.14), (0.018, 0, 0.14), (0, -0.07, 0.14), (-0.018, 0, 0.14), (0, 0.06, 0.86), (0.015, 0, 0.86),
              (0, -0.06, 0.86), (-0.015, 0, 0.86), (0, 0, 1.0)]
    faces = []
    for i in range(4):
        j = (i + 1) % 4
        faces += [(i, i + 4, j), (j, i + 4, j + 4), (i + 4, 8, j + 4)]
    mesh.triangles("Metal", [(place(*p), [(bone, 1)]) for p in points], faces, flat=True)


def make_sword():
    model = Model("SwordModel")
    for name, color in (("Metal", METAL), ("Leather", LEATHER), ("Gold", GOLD)):
        model.material(name, color, "Custom/Character/WeaponWithFlow")
    mesh = Mesh()
    sword(mesh, (0, 0, 0))
    model.node("Blade", mesh=model.mesh("Sword", mesh))
    model.write()


def make_bow():
    model = Model("BowModel")
    for name, color in (("Wood", WOOD), ("Leather", LEATHER), ("String", (0.9, 0.88, 0.8))):
        model.material(name, color, "Custom/Character/WeaponWithFlow")
    mesh = Mesh()
    curve = []
    for i in range(13):
        t = i / 6 - 1
        curve.append(([0, 0.62 * math.sin(t * 1.25) / math.sin(1.25), 0.30 * math.cos(t * 1.5) - 0.28 + 0.1 * t ** 6],
                      0.032 - 0.018 * abs(t), None))
    mesh.tube("Wood", curve, 6)
    mesh.tube("Leather", [([0, -0.09, 0.015], 0.042, None), ([0, 0.09, 0.015], 0.042, None)], 6)
    mesh.tube("String", [(curve[0][0], 0.006, None), (curve[-1][0], 0.006, None)], 3)
    model.node("Limbs", mesh=model.mesh("Bow", mesh))
    model.write()


def make_apple():
    model = Model("AppleModel")
    model.material("Red", (0.86, 0.13, 0.10))
    model.material("Stem", (0.32, 0.20, 0.10))
    model.material("Leaf", (0.35, 0.66, 0.20))
    mesh = Mesh()
    rings = []
    for i in range(9):
        angle = math.pi * i / 8
        # The top and the bottom of an apple curve inwards.
        radius = 0.24 * math.sin(angle) * (1 + 0.12 * math.cos(angle + math.pi))
        height = 0.24 - 0.21 * math.cos(angle) - 0.07 * math.exp(-((math.pi - angle) / 0.45) ** 2) \
            + 0.04 * math.exp(-(angle / 0.4) ** 2)
        rings.append([([radius * math.sin(k * math.pi / 6), height, radius * math.cos(k * math.pi / 6)], [(None, 1)])
                      for k in range(12 if 0 < i < 8 else 1)])
    mesh.grid("Red", rings)
    mesh.tube("Stem", [([0, 0.36, 0], 0.016, None), ([0.03, 0.52, 0], 0.02, None)], 5)
    mesh.ball("Leaf", (0.12, 0.5, 0), (0.09, 0.012, 0.045), tilt=(0, 0, 25), around=6, up=4)
    model.node("Fruit", mesh=model.mesh("Apple", mesh))
    model.write()


# --- People ---

def blob(model, radius):
    """Adds a round shadow on the ground, which is darker in the middle."""
    bones, model.bones = model.bones, {}
    model.material("Shade", (0.04, 0.08, 0.10, 0.17), "Unlit/Color")
    for i, part in enumerate((1, 0.85, 0.66)):
        mesh = Mesh()
        points = [([0, 0, 0], [(None, 1)])]
        points += [([radius * part * math.sin(k * math.pi / 10), 0, radius * part * math.cos(k * math.pi / 10)],
                    [(None, 1)]) for k in range(20)]
        mesh.triangles("Shade", points, [(0, k + 1, (k + 1) % 20 + 1) for k in range(20)])
        model.node("Blob", (0, 0.012 + 0.004 * i, 0), mesh=model.mesh("Blob", mesh))
    model.bones = bones


def make_person(name, tunic, scarf, skin=(0.96, 0.76, 0.60), hair=(0.45, 0.21, 0.09), trim=(0.95, 0.90, 0.78), moves=True):
    """Makes a person with empty hands, as the game adds the weapons. Without `moves`, the model has no clips of its own and
    can use those of another person."""
    model = Model(name)
    for name, color in (("Skin", skin), ("Hair", hair), ("Tunic", tunic),
                        ("Trim", trim), ("Trousers", (0.30, 0.27, 0.33)), ("Leather", LEATHER),
                        ("Scarf", scarf), ("Gold", GOLD)):
        model.material(name, color)
    model.skeleton({
        "Hips": ((0, 0.66, 0), None), "Spine": ((0, 0.80, 0), "Hips"), "Head": ((0, 1.14, 0), "Spine"),
        "Scarf": ((0.04, 1.10, -0.16), "Spine"),
        "ArmL": ((0.25, 1.04, 0), "Spine"), "ForeL": ((0.36, 0.84, 0), "ArmL"),
        "ArmR": ((-0.25, 1.04, 0), "Spine"), "ForeR": ((-0.36, 0.84, 0), "ArmR"),
        "HandR": ((-0.42, 0.64, 0.04), "ForeR"),
        "LegL": ((0.12, 0.62, 0), "Hips"), "ShinL": ((0.13, 0.34, 0), "LegL"),
        "LegR": ((-0.12, 0.62, 0), "Hips"), "ShinR": ((-0.13, 0.34, 0), "LegR")})
    mesh = Mesh()
    both = lambda a, b: [(a, 0.5), (b, 0.5)]

    mesh.tube("Tunic", [((0, 0.46, 0), 0.285, "Hips"), ((0, 0.56, 0), 0.27, "Hips"), ((0, 0.70, 0), 0.215, both("Hips", "Spine")),
                        ((0, 0.90, 0), 0.235, "Spine"), ((0, 1.04, 0), 0.225, "Spine"), ((0, 1.12, 0), 0.12, "Spine")],
              12, squash=0.82)
    mesh.tube("Trim", [((0, 0.435, 0), 0.292, "Hips"), ((0, 0.475, 0), 0.292, "Hips")], 12, squash=0.82)
    mesh.tube("Leather", [((0, 0.675, 0), 0.235, "Hips"), ((0, 0.735, 0), 0.235, "Hips")], 12, squash=0.84)
    mesh.box("Gold", (0, 0.705, 0.20), (0.09, 0.08, 0.03), "Hips")
    mesh.tube("Scarf", [((0, 1.06, 0), 0.17, "Spine"), ((0, 1.11, 0), 0.19, "Spine"), ((0, 1.17, 0), 0.14, "Spine")], 10)
    mesh.tube("Scarf", [((0.05, 1.11, -0.14), 0.06, "Scarf"), ((0.09, 0.98, -0.26), 0.085, "Scarf"),
                        ((0.12, 0.76, -0.36), 0.10, "Scarf")], 6, squash=0.3)

    mesh.ball("Skin", (0, 1.42, 0), (0.27, 0.27, 0.26), "Head", around=14, up=9)
    mesh.ball("Hair", (0, 1.485, -0.045), (0.295, 0.265, 0.275), "Head", tilt=(-12, 0, 0), around=14, up=9)
    for x, y, z, tilt in ((0, 1.70, 0.13, 62), (0.12, 1.67, 0.12, 58), (-0.12, 1.67, 0.12, 58)):
        mesh.ball("Hair", (x, y, z), (0.08, 0.16, 0.07), "Head", tilt=(tilt, x * 300, 0), around=6, up=5)
    mesh.ball("Hair", (0, 1.45, -0.30), (0.10, 0.17, 0.09), "Head", tilt=(20, 0, 0), around=7, up=5)
    # The eyes and the mouth are separate pictures. Templates attach them to the object "Face".
    for x in (-1, 1):
        mesh.ball("Skin", (0.265 * x, 1.40, 0), (0.04, 0.06, 0.05), "Head", around=6, up=4)
    mesh.ball("Skin", (0, 1.345, 0.262), 0.026, "Head", around=6, up=4)

    for side, s in (("L", 1), ("R", -1)):
        arm, fore, leg, shin = "Arm" + side, "Fore" + side, "Leg" + side, "Shin" + side
        mesh.tube("Tunic", [((0.20 * s, 1.05, 0), 0.10, both(arm, "Spine")), ((0.27 * s, 1.00, 0), 0.105, arm),
                            ((0.345 * s, 0.87, 0), 0.09, arm)], 8)
        mesh.tube("Skin", [((0.33 * s, 0.89, 0), 0.06, arm), ((0.36 * s, 0.84, 0.005), 0.06, both(arm, fore)),
                           ((0.41 * s, 0.70, 0.03), 0.052, fore)], 8)
        mesh.tube("Leather", [((0.375 * s, 0.80, 0.01), 0.07, fore), ((0.405 * s, 0.71, 0.028), 0.075, fore)], 8)
        mesh.ball("Skin", (0.42 * s, 0.645, 0.04), (0.065, 0.075, 0.07), "HandR" if s < 0 else fore, around=8, up=5)
        mesh.tube("Trousers", [((0.115 * s, 0.60, 0), 0.115, both(leg, "Hips")), ((0.125 * s, 0.46, 0), 0.105, leg),
                               ((0.13 * s, 0.34, 0), 0.09, both(leg, shin)), ((0.13 * s, 0.22, 0), 0.085, shin)], 8)
        mesh.tube("Leather", [((0.13 * s, 0.29, 0), 0.115, shin), ((0.13 * s, 0.25, 0), 0.115, shin),
                              ((0.13 * s, 0.08, 0), 0.095, shin)], 8)
        mesh.ball("Leather", (0.13 * s, 0.065, 0.05), (0.10, 0.065, 0.165), shin, around=8, up=5)

    model.node("Skin", mesh=model.mesh("Body", mesh), skin=0)
    model.mount("Hand", "HandR")
    model.mount("Back", "Spine", (0, 0.2, -0.22))
    model.mount("Face", "Head", (0, 0.28, 0))
    blob(model, 0.62)
    if not moves: return model.write()

    guard = {"ArmR": (-18, 0, -6), "ForeR": (-42, 0, 0), "HandR": (10, 0, 0), "ArmL": (-14, 0, 8), "ForeL": (-38, -18, 0)}
    still = {bone: [(0, pose), (1, pose)] for bone, pose in guard.items()}
    model.clip("Stand", 1.0, {
        **still, "Hips": [(0, (0, 0, 0)), (0.5, (0, 0, 0), (0, -0.018, 0)), (1, (0, 0, 0))],
        "Spine": [(0, (2, 12, 0)), (0.5, (5, 12, 0)), (1, (2, 12, 0))], "Head": [(0, (0, -10, 0)), (0.5, (-3, -10, 0)), (1, (0, -10, 0))],
        "Scarf": [(0, (0, 0, 4)), (0.5, (10, 0, -4)), (1, (0, 0, 4))],
        "LegL": [(0, (-10, 0, 5)), (0.5, (-14, 0, 5)), (1, (-10, 0, 5))], "ShinL": [(0, (12, 0, 0)), (0.5, (20, 0, 0)), (1, (12, 0, 0))],
        "LegR": [(0, (8, 0, -5)), (0.5, (4, 0, -5)), (1, (8, 0, -5))], "ShinR": [(0, (6, 0, 0)), (0.5, (14, 0, 0)), (1, (6, 0, 0))]})
    model.clip("Walk", 0.8, mirrored({
        "LegL": [(0, (-48, 0, 0)), (0.25, (-6, 0, 0)), (0.5, (42, 0, 0)), (0.75, (-22, 0, 0)), (1, (-48, 0, 0))],
        "ShinL": [(0, (14, 0, 0)), (0.25, (10, 0, 0)), (0.5, (34, 0, 0)), (0.75, (88, 0, 0)), (1, (14, 0, 0))],
        "Hips": [(0, (10, 10, 0), (0, -0.03, 0)), (0.25, (10, 0, 0), (0, 0.05, 0)), (0.5, (10, -10, 0), (0, -0.03, 0)),
                 (0.75, (10, 0, 0), (0, 0.05, 0)), (1, (10, 10, 0), (0, -0.03, 0))],
        "Spine": [(0, (6, -18, 0)), (0.5, (6, 18, 0)), (1, (6, -18, 0))],
        "Head": [(0, (-12, 8, 0)), (0.5, (-12, -8, 0)), (1, (-12, 8, 0))],
        "Scarf": [(0, (62, 0, 8)), (0.25, (50, 0, 0)), (0.5, (62, 0, -8)), (0.75, (50, 0, 0)), (1, (62, 0, 8))],
        "ArmL": [(0, (34, 0, 10)), (0.5, (-40, 0, 10)), (1, (34, 0, 10))], "ForeL": [(0, (-50, 0, 0)), (0.5, (-70, 0, 0)), (1, (-50, 0, 0))],
        "ArmR": [(0, (-30, 0, -12)), (0.5, (34, 0, -12)), (1, (-30, 0, -12))], "ForeR": [(0, (-62, 0, 0)), (0.5, (-40, 0, 0)), (1, (-62, 0, 0))],
    }, [("LegL", "LegR"), ("ShinL", "ShinR")]))
    model.clip("Swing", 0.6, {
        "Hips": [(0, (0, 0, 0)), (0.25, (-4, -28, 0), (0, -0.03, -0.05)), (0.48, (14, 34, 0), (0, -0.10, 0.16)), (0.7, (14, 38, 0), (0, -0.10, 0.16)), (1, (0, 0, 0))],
        "Spine": [(0, (2, 12, 0)), (0.25, (-10, -40, 0)), (0.48, (18, 46, 0)), (0.7, (20, 52, 0)), (1, (2, 12, 0))],
        "Head": [(0, (0, -10, 0)), (0.25, (4, 50, 0)), (0.48, (-14, -58, 0)), (0.7, (-14, -62, 0)), (1, (0, -10, 0))],
        "ArmR": [(0, guard["ArmR"]), (0.25, (-150, 0, -40)), (0.48, (-62, 30, -10)), (0.7, (-30, 50, 0)), (1, guard["ArmR"])],
        "ForeR": [(0, guard["ForeR"]), (0.25, (-70, 0, 0)), (0.48, (-8, 0, 0)), (0.7, (-14, 0, 0)), (1, guard["ForeR"])],
        "HandR": [(0, guard["HandR"]), (0.25, (-30, 0, 0)), (0.48, (34, 0, 0)), (0.7, (50, 0, 0)), (1, guard["HandR"])],
        "ArmL": [(0, guard["ArmL"]), (0.25, (-60, 0, 20)), (0.48, (30, 0, 34)), (1, guard["ArmL"])],
        "ForeL": [(0, guard["ForeL"]), (1, guard["ForeL"])], "Scarf": [(0, (0, 0, 4)), (0.48, (58, 0, -20)), (1, (0, 0, 4))],
        "LegL": [(0, (-10, 0, 5)), (0.48, (-46, -20, 5)), (0.7, (-46, -20, 5)), (1, (-10, 0, 5))], "ShinL": [(0, (12, 0, 0)), (0.48, (44, 0, 0)), (0.7, (44, 0, 0)), (1, (12, 0, 0))],
        "LegR": [(0, (8, 0, -5)), (0.48, (30, -20, -5)), (0.7, (30, -20, -5)), (1, (8, 0, -5))], "ShinR": [(0, (6, 0, 0)), (0.48, (16, 0, 0)), (1, (6, 0, 0))]})
    model.clip("Flinch", 0.4, {
        **still, "Hips": [(0, (0, 0, 0)), (0.3, (-10, 0, 0), (0, -0.05, -0.12)), (1, (0, 0, 0))],
        "Spine": [(0, (2, 12, 0)), (0.3, (-24, 26, 0)), (1, (2, 12, 0))], "Head": [(0, (0, -10, 0)), (0.3, (-22, -20, 0)), (1, (0, -10, 0))],
        "Scarf": [(0, (0, 0, 4)), (0.4, (-14, 0, 20)), (1, (0, 0, 4))],
        "LegL": [(0, (-10, 0, 5)), (0.3, (-34, 0, 5)), (1, (-10, 0, 5))], "ShinL": [(0, (12, 0, 0)), (0.3, (34, 0, 0)), (1, (12, 0, 0))],
        "LegR": [(0, (8, 0, -5)), (1, (8, 0, -5))], "ShinR": [(0, (6, 0, 0)), (1, (6, 0, 0))]})
    model.clip("Fall", 1.0, {
        "Hips": [(0, (0, 0, 0)), (0.25, (-20, 0, 0), (0, -0.06, -0.1)), (0.55, (-84, 0, 0), (0, -0.48, -0.2)), (0.65, (-78, 0, 0), (0, -0.44, -0.2)), (0.75, (-86, 0, 0), (0, -0.48, -0.2)), (1, (-86, 0, 0), (0, -0.48, -0.2))],
        "Spine": [(0, (2, 12, 0)), (0.5, (8, 0, 0)), (1, (0, 0, 0))], "Head": [(0, (0, -10, 0)), (0.5, (16, 0, 0)), (1, (-4, 26, 0))],
        "Scarf": [(0, (0, 0, 4)), (1, (14, 0, 30))],
        "ArmL": [(0, guard["ArmL"]), (0.4, (-70, 0, 50)), (1, (-4, 0, 58))], "ForeL": [(0, guard["ForeL"]), (1, (-10, 0, 0))],
        "ArmR": [(0, guard["ArmR"]), (0.4, (-80, 0, -50)), (1, (-4, 0, -62))], "ForeR": [(0, guard["ForeR"]), (1, (-12, 0, 0))], "HandR": [(0, guard["HandR"]), (1, (76, 0, 0))],
        "LegL": [(0, (-10, 0, 5)), (0.4, (-50, 0, 8)), (1, (4, 0, 14))], "ShinL": [(0, (12, 0, 0)), (0.4, (50, 0, 0)), (1, (4, 0, 0))],
        "LegR": [(0, (8, 0, -5)), (0.4, (-30, 0, -8)), (1, (-16, 0, -10))], "ShinR": [(0, (6, 0, 0)), (0.4, (60, 0, 0)), (1, (30, 0, 0))]})
    model.write()


# --- Wolves ---

def make_wolf():
    model = Model("WolfBody")
    for name, color in (("Fur", (0.42, 0.45, 0.52)), ("Mane", (0.28, 0.30, 0.37)), ("Belly", (0.78, 0.78, 0.76)),
                        ("Dark", (0.10, 0.10, 0.13)), ("Eyes", (1.0, 0.72, 0.12)), ("Teeth", (0.97, 0.95, 0.88)),
                        ("Mouth", (0.66, 0.20, 0.20))):
        model.material(name, color)
    model.skeleton({
        "Hips": ((0, 0.60, -0.30), None), "Chest": ((0, 0.62, 0.05), "Hips"), "Neck": ((0, 0.74, 0.30), "Chest"),
        "Head": ((0, 0.86, 0.46), "Neck"), "Jaw": ((0, 0.80, 0.54), "Head"), "Tail": ((0, 0.66, -0.52), "Hips"),
        "FrontL": ((0.14, 0.52, 0.22), "Chest"), "PawFL": ((0.14, 0.26, 0.22), "FrontL"),
        "FrontR": ((-0.14, 0.52, 0.22), "Chest"), "PawFR": ((-0.14, 0.26, 0.22), "FrontR"),
        "BackL": ((0.13, 0.52, -0.40), "Hips"), "PawBL": ((0.13, 0.26, -0.46), "BackL"),
        "BackR": ((-0.13, 0.52, -0.40), "Hips"), "PawBR": ((-0.13, 0.26, -0.46), "BackR")})
    mesh = Mesh()
    both = lambda a, b: [(a, 0.5), (b, 0.5)]
    mesh.tube("Fur", [((0, 0.62, -0.56), 0.11, "Hips"), ((0, 0.61, -0.44), 0.185, "Hips"), ((0, 0.60, -0.20), 0.175, both("Hips", "Chest")),
                      ((0, 0.61, 0.08), 0.225, "Chest"), ((0, 0.66, 0.26), 0.22, "Chest"), ((0, 0.74, 0.38), 0.17, both("Chest", "Neck")),
                      ((0, 0.82, 0.46), 0.13, "Neck")], 10)
    mesh.ball("Mane", (0, 0.76, 0.20), (0.20, 0.16, 0.26), "Chest", tilt=(-28, 0, 0), around=9, up=6)
    for z, y in ((0.02, 0.84), (-0.14, 0.79), (-0.30, 0.78), (0.16, 0.92)):
        mesh.ball("Mane", (0, y, z), (0.05, 0.05, 0.15), "Chest" if z > -0.2 else "Hips", tilt=(20, 0, 0), around=5, up=4)
    mesh.ball("Belly", (0, 0.56, 0.30), (0.15, 0.17, 0.14), "Chest", around=9, up=6)

    mesh.ball("Fur", (0, 0.89, 0.53), (0.165, 0.15, 0.17), "Head", around=10, up=7)
    mesh.tube("Fur", [((0, 0.875, 0.60), 0.105, "Head"), ((0, 0.855, 0.76), 0.065, "Head"), ((0, 0.855, 0.82), 0.045, "Head")], 8)
    mesh.ball("Dark", (0, 0.885, 0.83), (0.035, 0.03, 0.03), "Head", around=6, up=4)
    mesh.tube("Belly", [((0, 0.80, 0.58), 0.075, "Jaw"), ((0, 0.79, 0.75), 0.045, "Jaw")], 7, squash=0.5)
    mesh.ball("Mouth", (0, 0.822, 0.68), (0.045, 0.014, 0.10), "Jaw", around=6, up=4)
    for x in (-1, 1):
        mesh.tube("Belly", [((0.10 * x, 0.82, 0.56), 0.07, "Head"), ((0.17 * x, 0.78, 0.46), 0.025, "Head")], 6)
        mesh.tube("Mane", [((0.095 * x, 0.98, 0.50), 0.06, "Head"), ((0.125 * x, 1.14, 0.47), 0.012, "Head")], 5, squash=0.6)
        mesh.ball("Eyes", (0.085 * x, 0.925, 0.665), (0.028, 0.02, 0.016), "Head", tilt=(0, 0, 22 * x), around=6, up=4)
        mesh.tube("Teeth", [((0.035 * x, 0.835, 0.775), 0.013, "Head"), ((0.035 * x, 0.785, 0.78), 0.003, "Head")], 4)
        side = "L" if x > 0 else "R"
        front, paw, back, foot = "Front" + side, "PawF" + side, "Back" + side, "PawB" + side
        mesh.tube("Fur", [((0.12 * x, 0.60, 0.20), 0.10, both(front, "Chest")), ((0.14 * x, 0.42, 0.22), 0.075, front),
                          ((0.14 * x, 0.26, 0.22), 0.052, both(front, paw)), ((0.14 * x, 0.07, 0.22), 0.045, paw)], 7)
        mesh.ball("Belly", (0.14 * x, 0.05, 0.255), (0.06, 0.05, 0.09), paw, around=7, up=4)
        mesh.tube("Fur", [((0.11 * x, 0.60, -0.40), 0.13, both(back, "Hips")), ((0.13 * x, 0.44, -0.37), 0.10, back),
                          ((0.13 * x, 0.27, -0.47), 0.05, both(back, foot)), ((0.13 * x, 0.07, -0.42), 0.042, foot)], 7)
        mesh.ball("Belly", (0.13 * x, 0.05, -0.385), (0.058, 0.05, 0.09), foot, around=7, up=4)
    mesh.tube("Fur", [((0, 0.66, -0.52), 0.05, "Tail"), ((0, 0.62, -0.70), 0.095, "Tail"), ((0, 0.50, -0.86), 0.085, "Tail")], 7)
    mesh.tube("Belly", [((0, 0.51, -0.85), 0.08, "Tail"), ((0, 0.40, -0.97), 0.015, "Tail")], 7)
    # The fur is a mesh of its own, as the game adds a material to it while a wolf is furious.
    coat = Mesh()
    coat.parts["Fur"] = mesh.parts.pop("Fur")
    model.node("Coat", mesh=model.mesh("Coat", coat), skin=0)
    model.node("Skin", mesh=model.mesh("Body", mesh), skin=0)
    blob(model, 0.6)

    model.clip("Stand", 1.0, {
        "Chest": [(0, (0, 0, 0)), (0.5, (2, 0, 0)), (1, (0, 0, 0))], "Neck": [(0, (8, 0, 0)), (0.5, (12, 0, 0)), (1, (8, 0, 0))],
        "Head": [(0, (-4, -6, 0)), (0.5, (-6, 6, 0)), (1, (-4, -6, 0))], "Jaw": [(0, (4, 0, 0)), (0.5, (10, 0, 0)), (1, (4, 0, 0))],
        "Tail": [(0, (0, -14, 0)), (0.5, (6, 14, 0)), (1, (0, -14, 0))]})
    run = {"Hips": [(0, (12, 0, 0), (0, 0.04, 0)), (0.5, (-14, 0, 0), (0, 0.10, 0)), (1, (12, 0, 0), (0, 0.04, 0))],
           "Chest": [(0, (-20, 0, 0)), (0.5, (24, 0, 0)), (1, (-20, 0, 0))], "Neck": [(0, (14, 0, 0)), (0.5, (-2, 0, 0)), (1, (14, 0, 0))],
           "Head": [(0, (0, 0, 0)), (0.5, (-12, 0, 0)), (1, (0, 0, 0))], "Jaw": [(0, (14, 0, 0)), (1, (14, 0, 0))],
           "Tail": [(0, (34, 0, 0)), (0.5, (62, 0, 0)), (1, (34, 0, 0))]}
    for side, late in (("L", 0), ("R", 0.08)):
        run["Front" + side] = [(0, (46 - 90 * late, 0, 0)), (0.5 + late, (-64, 0, 0)), (1, (46 - 90 * late, 0, 0))]
        run["PawF" + side] = [(0, (-20, 0, 0)), (0.3 + late, (-70, 0, 0)), (0.6, (0, 0, 0)), (1, (-20, 0, 0))]
        run["Back" + side] = [(0, (-56, 0, 0)), (0.5 + late, (52, 0, 0)), (1, (-56, 0, 0))]
        run["PawB" + side] = [(0, (20, 0, 0)), (0.5, (-10, 0, 0)), (0.8, (64, 0, 0)), (1, (20, 0, 0))]
    model.clip("Hop", 0.5, run)
    model.clip("Bite", 0.7, {
        "Hips": [(0, (0, 0, 0)), (0.3, (8, 0, 0), (0, -0.08, -0.16)), (0.5, (-16, 0, 0), (0, 0.06, 0.24)), (0.7, (-6, 0, 0), (0, 0, 0.16)), (1, (0, 0, 0))],
        "Neck": [(0, (8, 0, 0)), (0.3, (-14, 0, 0)), (0.5, (22, 0, 0)), (1, (8, 0, 0))], "Head": [(0, (-4, 0, 0)), (0.4, (-34, 0, 0)), (0.55, (10, 0, 12)), (0.7, (8, 0, -12)), (1, (-4, 0, 0))],
        "Jaw": [(0, (4, 0, 0)), (0.3, (20, 0, 0)), (0.42, (52, 0, 0)), (0.52, (0, 0, 0)), (1, (4, 0, 0))], "Tail": [(0, (0, 0, 0)), (0.5, (50, 0, 0)), (1, (0, 0, 0))],
        **{bone: [(0, (0, 0, 0)), (0.3, (-22, 0, 0)), (0.5, (-48, 0, 0)), (1, (0, 0, 0))] for bone in ("FrontL", "FrontR")},
        **{bone: [(0, (0, 0, 0)), (0.3, (-20, 0, 0)), (0.5, (34, 0, 0)), (1, (0, 0, 0))] for bone in ("BackL", "BackR")}})
    model.clip("Flinch", 0.4, {
        "Hips": [(0, (0, 0, 0)), (0.3, (-6, 14, 0), (0, -0.08, -0.12)), (1, (0, 0, 0))], "Neck": [(0, (8, 0, 0)), (0.3, (-22, 30, 0)), (1, (8, 0, 0))],
        "Head": [(0, (-4, 0, 0)), (0.3, (-20, 20, 20)), (1, (-4, 0, 0))], "Jaw": [(0, (4, 0, 0)), (0.3, (36, 0, 0)), (1, (4, 0, 0))],
        "Tail": [(0, (0, 0, 0)), (0.3, (-40, 0, 0)), (1, (0, 0, 0))]})
    model.clip("Fall", 1.0, {
        "Hips": [(0, (0, 0, 0)), (0.3, (0, 0, 20), (0, 0, 0)), (0.6, (0, 0, 92), (0, -0.42, 0)), (0.7, (0, 0, 84), (0, -0.39, 0)), (0.8, (0, 0, 90), (0, -0.42, 0)), (1, (0, 0, 90), (0, -0.42, 0))],
        "Neck": [(0, (8, 0, 0)), (0.6, (-20, 0, 0)), (1, (24, 0, 0))], "Jaw": [(0, (4, 0, 0)), (1, (24, 0, 0))], "Tail": [(0, (0, 0, 0)), (1, (-20, 0, 0))],
        **{bone: [(0, (0, 0, 0)), (0.6, (-40, 0, 0)), (1, (-16, 0, 0))] for bone in ("FrontL", "FrontR")},
        **{bone: [(0, (0, 0, 0)), (0.6, (36, 0, 0)), (1, (14, 0, 0))] for bone in ("BackL", "BackR")}})
    model.write()


# --- The meadow ---

def rock():
    mesh = Mesh()
    mesh.ball("Stone", (0, 0.25, 0), (0.8, 0.55, 0.62), tilt=(8, 20, 12), around=7, up=4, flat=True)
    mesh.ball("Stone", (0.62, 0.12, 0.28), (0.38, 0.30, 0.36), tilt=(0, 50, 8), around=6, up=4, flat=True)
    mesh.ball("Moss", (-0.1, 0.62, 0), (0.42, 0.16, 0.34), tilt=(8, 20, 12), around=7, up=4, flat=True)
    return mesh


def make_rock():
    model = Model("RockModel")
    for name, color in (("Stone", (0.62, 0.63, 0.66)), ("Moss", (0.45, 0.58, 0.33))): model.material(name, color)
    model.node("Rock", mesh=model.mesh("Rock", rock()))
    model.write()


def rails(mesh, start, end, bone=None):
    """Adds a straight piece of fence, along x or z."""
    length = abs(end[0] - start[0]) + abs(end[1] - start[1])
    posts = round(length / 1.25)
    for k in range(posts + 1):
        x, z = mix(start, end, k / posts)
        mesh.box("Bark", (x, 0.55, z), (0.18, 1.1, 0.18), bone)
    x, z = mix(start, end, 0.5)
    for y in (0.4, 0.8): mesh.box("Wood", (x, y, z), (length, 0.14, 0.08) if start[1] == end[1] else (0.08, 0.14, length), bone)


def make_pen(half=2.5):
    """Makes a fence on three sides of a square, and a gate for the fourth side, which opens by sinking into the ground."""
    pen, gate = Model("PenModel"), Model("GateModel")
    for model in (pen, gate):
        for name, color in (("Bark", (0.40, 0.27, 0.18)), ("Wood", (0.66, 0.49, 0.30))): model.material(name, color)
    mesh = Mesh()
    for start, end in (((-half, half), (-half, -half)), ((-half, -half), (half, -half)), ((half, -half), (half, half))):
        rails(mesh, start, end)
    pen.node("Rails", mesh=pen.mesh("Rails", mesh))
    pen.write()
    gate.skeleton({"Rails": ((0, 0, 0), None)})
    mesh = Mesh()
    rails(mesh, (-half + 0.2, 0), (half - 0.2, 0), "Rails")
    mesh.box("Wood", (0, 0.6, 0), (2 * half - 0.5, 0.12, 0.06), "Rails", tilt=(0, 0, 5))
    gate.node("Skin", mesh=gate.mesh("Gate", mesh), skin=0)
    shut, sunk = ((0, 0, 0), (0, 0, 0)), ((0, 0, 0), (0, -1.2, 0))
    for name, start, end in (("Shut", shut, shut), ("Open", shut, sunk), ("Opened", sunk, sunk), ("Close", sunk, shut)):
        gate.clip(name, 0.5, {"Rails": [(0, *start), (1, *end)]})
    gate.write()


def make_chest():
    """Makes a chest with a lid that opens."""
    model = Model("ChestModel")
    for name, color in (("Wood", (0.55, 0.34, 0.18)), ("Gold", GOLD), ("Dark", (0.16, 0.10, 0.07))): model.material(name, color)
    model.skeleton({"Box": ((0, 0, 0), None), "Lid": ((0, 0.4, -0.26), "Box")})
    mesh = Mesh()
    mesh.box("Wood", (0, 0.2, 0), (0.8, 0.4, 0.52), "Box")
    mesh.box("Dark", (0, 0.4, 0), (0.7, 0.02, 0.42), "Box")
    for x in (-0.3, 0.3): mesh.box("Gold", (x, 0.2, 0), (0.08, 0.42, 0.55), "Box")
    # The lid is a little wider than the box. Where both had a face in the same place, it would flicker.
    mesh.tube("Wood", [((-0.41, 0.4, 0), 0.27, "Lid"), ((0.41, 0.4, 0), 0.27, "Lid")], 10)
    for x in (-0.3, 0.3): mesh.tube("Gold", [((x - 0.045, 0.4, 0), 0.29, "Lid"), ((x + 0.045, 0.4, 0), 0.29, "Lid")], 10)
    mesh.box("Gold", (0, 0.42, 0.28), (0.14, 0.18, 0.05), "Lid")
    model.node("Skin", mesh=model.mesh("Chest", mesh), skin=0)
    model.clip("Shut", 0.8, {"Lid": [(0, (0, 0, 0)), (1, (0, 0, 0))]})
    model.clip("Open", 0.8, {"Lid": [(0, (0, 0, 0)), (0.3, (8, 0, 0)), (1, (-110, 0, 0))]})
    model.write()


def make_meadow():
    model = Model("MeadowModel")
    random.seed(7)
    greens = [(0.43, 0.66, 0.27), (0.455, 0.685, 0.285), (0.415, 0.64, 0.26)]
    for i, color in enumerate(greens): model.material("Grass%d" % i, color)
    for name, color in (("Earth", (0.70, 0.60, 0.38)), ("Edge", (0.56, 0.63, 0.33)), ("Blades", (0.33, 0.57, 0.19)), ("Bark", (0.40, 0.27, 0.18)),
                        ("Fir", (0.16, 0.43, 0.27)), ("FirLight", (0.22, 0.52, 0.30)), ("Leaves", (0.50, 0.72, 0.22)),
                        ("Stone", (0.62, 0.63, 0.66)), ("Moss", (0.45, 0.58, 0.33)), ("White", (0.98, 0.96, 0.92)),
                        ("Yellow", (0.98, 0.80, 0.22)), ("Hill", (0.36, 0.58, 0.30)), ("FarHill", (0.45, 0.63, 0.48))):
        model.material(name, color)

    def still(p): return (list(p), [(None, 1)])

    # The ground: 60 by 60, with a ring of bare earth where people fight.
    ground = Mesh()
    step, half = 1.25, 30
    count = int(2 * half / step)
    corners = {}
    for i in range(count + 1):
        for k in range(count + 1):
            inner = 0 < i < count and 0 < k < count
            shift = (lambda: random.uniform(-0.38, 0.38)) if inner else (lambda: 0)
            corners[i, k] = (-half + i * step + shift(), 0, -half + k * step + shift())
    sides = {}
    for i in range(count):
        for k in range(count):
            a, b, c, d = corners[i, k], corners[i + 1, k], corners[i + 1, k + 1], corners[i, k + 1]
            for triangle in ((a, c, b), (a, d, c)):
                x, z = (sum(p[axis] for p in triangle) / 3 for axis in (0, 2))
                # The distance from the ring, whose edges are wavy.
                angle = math.atan2(x, z)
                off = abs(math.hypot(x, z * 1.2) - 7.4 - 0.8 * math.sin(3 * angle) - 0.5 * math.sin(7 * angle + 1))
                color = "Earth" if off < 1.0 else "Edge" if off < 1.5 else "Grass%d" % random.choice((0, 0, 1, 2))
                sides.setdefault(color, []).append(triangle)
    for color, triangles in sides.items():
        places = sorted({p for t in triangles for p in t})
        number = {p: i for i, p in enumerate(places)}
        ground.triangles(color, [still(p) for p in places], [tuple(number[p] for p in t) for t in triangles])
    for _ in range(150):
        x, z = random.uniform(-24, 24), random.uniform(-24, 24)
        for _ in range(4):
            at = (x + random.uniform(-0.14, 0.14), 0, z + random.uniform(-0.14, 0.14))
            lean, height, wide = random.uniform(-0.12, 0.12), random.uniform(0.16, 0.34), 0.05
            points = [add(at, p) for p in ((-wide, 0, 0), (wide, 0, 0), (lean, height, lean), (0, 0, wide * 1.4))]
            ground.triangles("Blades", [still(p) for p in points], [(0, 2, 1), (1, 2, 3), (3, 2, 0)])
    for _ in range(70):
        x, z = random.uniform(-22, 22), random.uniform(-22, 22)
        ground.ball(random.choice(("White", "Yellow")), (x, 0.14, z), (0.10, 0.05, 0.10), around=5, up=2)
    model.node("Ground", mesh=model.mesh("Ground", ground))

    # The fence, where the scene has colliders that stop people. Grass continues behind it.
    edge, far = 26.5, 120
    fence = Mesh()
    for side in range(4):
        q = turn(0, 90 * side)
        def place(x, y, z): return rotate(q, (x, y, z))
        for k in range(20): fence.box("Bark", place(-edge + k * edge / 10, 0.5, edge), (0.16, 1.0, 0.16))
        for y in (0.45, 0.8): fence.box("Earth", place(0, y, edge), (2 * edge, 0.1, 0.07) if side % 2 == 0 else (0.07, 0.1, 2 * edge))
        points = [place(x, 0, z) for x, z in ((-half, half), (half, half), (far, far), (-far, far))]
        fence.triangles("Grass0", [still(p) for p in points], [(0, 2, 1), (0, 3, 2)])
    model.node("Fence", mesh=model.mesh("Fence", fence))

    for i, name in enumerate(("Hill", "FarHill")):
        hill = Mesh()
        hill.ball(name, (0, 0, 0), 1, around=9, up=6, flat=True)
        shape = model.mesh(name, hill)
        for k in range(i, 26, 2):
            # Far enough away that the camera of a player at the fence isn't inside a hill.
            angle, far, wide = 2 * math.pi * k / 26, random.uniform(54, 60), 1.35 * random.uniform(9, 14)
            model.node(name, (far * math.sin(angle), -2.5, far * math.cos(angle)), mesh=shape,
                       scale=[round(wide, 2), round(1.3 * random.uniform(6, 11), 2), round(wide, 2)])

    fir = Mesh()
    fir.tube("Bark", [((0, 0, 0), 0.20, None), ((0, 1.0, 0), 0.14, None)], 6, flat=True)
    for i, (bottom, top, wide) in enumerate(((0.7, 2.5, 1.25), (1.6, 3.4, 1.0), (2.6, 4.4, 0.72))):
        fir.tube("Fir" if i % 2 == 0 else "FirLight", [((0, bottom, 0), wide, None), ((0, top, 0), 0.02, None)], 8, flat=True)
    tree = Mesh()
    tree.tube("Bark", [((0, 0, 0), 0.22, None), ((0.05, 0.9, 0), 0.16, None), ((0, 1.9, 0.05), 0.12, None)], 6, flat=True)
    for x, y, z, r in ((0, 2.7, 0, 1.05), (0.65, 2.3, 0.25, 0.7), (-0.6, 2.35, -0.2, 0.75), (0.05, 3.3, -0.2, 0.7)):
        tree.ball("Leaves", (x, y, z), (r, r * 0.85, r), around=8, up=5, flat=True)
    shapes = [("Fir", model.mesh("Fir", fir)), ("Tree", model.mesh("Tree", tree)), ("Rock", model.mesh("Rock", rock()))]

    # Only place trees and rocks outside the fence. Inside, they would need colliders, and scenes add those objects
    # themselves. In the south, leave room for the cameras.
    taken = []
    for which, number in ((0, 64), (1, 26), (2, 12)):
        name, mesh = shapes[which]
        for _ in range(number):
            while True:
                x, z = random.uniform(-42, 42), random.uniform(-54, 42)
                if -40 < z < edge + 1.5 and abs(x) < edge + 1.5 or -40 < z < -edge: continue
                if all(math.hypot(x - a, z - b) > 2.2 for a, b in taken): break
            taken.append((x, z))
            size = random.uniform(0.8, 1.35)
            model.node(name, (x, 0, z), mesh=mesh, scale=[round(size, 3)] * 3,
                       rotation=[round(v, 4) for v in turn(0, random.uniform(0, 360), 0)])
    model.write()


def make_arrow():
    model = Model("ArrowModel")
    for name, color in (("Wood", WOOD), ("Metal", METAL), ("Feather", (0.93, 0.93, 0.9))): model.material(name, color)
    mesh = Mesh()
    mesh.tube("Wood", [((0, 1, -0.4), 0.018, None), ((0, 1, 0.4), 0.018, None)], 5)
    mesh.tube("Metal", [((0, 1, 0.38), 0.05, None), ((0, 1, 0.56), 0.004, None)], 4, flat=True)
    for tilt in (0, 90):
        mesh.box("Feather", (0, 1, -0.34), (0.14, 0.008, 0.16), tilt=(0, 0, tilt))
    model.node("Shaft", mesh=model.mesh("Arrow", mesh))
    model.write()


def make_cake():
    model = Model("CakeModel")
    for name, color in (("Crust", (0.80, 0.52, 0.24)), ("Honey", (1.0, 0.76, 0.22)), ("Cream", (0.99, 0.95, 0.86)),
                        ("Berry", (0.85, 0.14, 0.22))):
        model.material(name, color)
    mesh = Mesh()
    mesh.tube("Crust", [((0, 0.02, 0), 0.30, None), ((0, 0.22, 0), 0.32, None)], 12)
    mesh.tube("Cream", [((0, 0.20, 0), 0.335, None), ((0, 0.25, 0), 0.335, None)], 12)
    mesh.tube("Honey", [((0, 0.24, 0), 0.30, None), ((0, 0.37, 0), 0.26, None)], 12)
    for k in range(5):
        a = 2 * math.pi * k / 5
        mesh.ball("Cream", (0.18 * math.sin(a), 0.39, 0.18 * math.cos(a)), 0.06, around=6, up=4)
    mesh.ball("Berry", (0, 0.42, 0), 0.085, around=8, up=5)
    model.node("Cake", mesh=model.mesh("Cake", mesh))
    model.write()


def make_rings():
    """Below people: whose side they are on."""
    for name, color in (("SelfRing", (0.25, 0.75, 1.0, 0.9)), ("FriendRing", (0.35, 0.95, 0.45, 0.8)),
                        ("RivalRing", (1.0, 0.30, 0.22, 0.8))):
        model = Model(name)
        model.material("Ring", color, "Unlit/Color")
        mesh = Mesh()
        points = [([r * math.sin(k * math.pi / 16), 0, r * math.cos(k * math.pi / 16)], [(None, 1)])
                  for k in range(32) for r in (0.62, 0.70)]
        faces = []
        for k in range(32):
            a, b = 2 * k, 2 * ((k + 1) % 32)
            faces += [(a, a + 1, b), (b, a + 1, b + 1)]
        mesh.triangles("Ring", points, faces)
        model.node("Ring", (0, 0.02, 0), mesh=model.mesh("Ring", mesh))
        model.write()


def make_sign():
    model = Model("SignModel")
    for name, color in (("Bark", (0.40, 0.27, 0.18)), ("Wood", (0.66, 0.49, 0.30))): model.material(name, color)
    mesh = Mesh()
    mesh.box("Bark", (0, 0.55, 0), (0.12, 1.1, 0.12))
    mesh.box("Wood", (0, 0.95, 0.08), (0.9, 0.5, 0.06), tilt=(0, 0, 3))
    model.node("Sign", mesh=model.mesh("Sign", mesh))
    model.write()


def make_hills(radius=3):
    """The place that both sides fight for: nobody's, or in the colour of who holds it."""
    for name, color in (("HillFree", (1.0, 0.95, 0.70)), ("HillOurs", (0.30, 1.0, 0.45)), ("HillTheirs", (1.0, 0.25, 0.18))):
        model = Model(name)
        model.material("Ring", (*color, 0.95), "Unlit/Color")
        model.material("Disc", (*color, 0.28), "Unlit/Color")
        mesh = Mesh()
        points = [([r * math.sin(k * math.pi / 24), 0, r * math.cos(k * math.pi / 24)], [(None, 1)])
                  for k in range(48) for r in (radius - 0.22, radius)]
        edges = [(2 * k, 2 * k + 1, 2 * ((k + 1) % 48)) for k in range(48)]
        mesh.triangles("Ring", points, [f for a, b, c in edges for f in ((a, b, c), (c, b, c + 1))])
        mesh.triangles("Disc", points[::2] + [([0, 0, 0], [(None, 1)])], [(48, k, (k + 1) % 48) for k in range(48)])
        model.node("Hill", (0, 0.03 if name == "HillFree" else 0.04, 0), mesh=model.mesh("Hill", mesh))
        model.write()


def make_slash():
    """Makes the bright trail of a blade, which goes from right to left in front of the fighter."""
    model = Model("SlashModel")
    mesh = Mesh()
    for i in range(4):
        model.material("Trail%d" % i, (0.75, 0.9, 1.0, 0.16), "Particles/Bright")
        inner = 0.95 + 0.1 * i
        points, faces = [], []
        for k in range(13):
            angle = math.radians(-75 + 140 * k / 12)
            # The trail is thin where the stroke began.
            for radius in (1.5 - (1.5 - inner) * (k / 12) ** 0.7, 1.5):
                points.append(([radius * math.sin(angle), 0.12 * math.sin(angle), radius * math.cos(angle)], [(None, 1)]))
            if k: faces += [(2 * k - 2, 2 * k - 1, 2 * k), (2 * k, 2 * k - 1, 2 * k + 1)]
        mesh.triangles("Trail%d" % i, points, faces)
    model.node("Trail", mesh=model.mesh("Slash", mesh))
    model.write()


def make_map():
    """Makes the parts of the minimap: the ground, the hill in its middle, and an arrow for each player."""
    model = Model("MapModel")
    for name, color in (("Green", (0.36, 0.55, 0.29, 1)), ("Yellow", (0.93, 0.86, 0.55, 1)),
                        ("White", (1, 1, 1, 1)), ("Dark", (0.05, 0.07, 0.1, 1)),
                        ("Ours", (0.35, 0.95, 0.45, 1)), ("Blue", (0.35, 0.6, 0.7, 1)), ("Theirs", (1, 0.3, 0.22, 1))):
        model.material(name, color, "Map/Color")

    def shape(name, material, corners):
        mesh = Mesh()
        mesh.triangles(material, [([x, 0, z], [(None, 1)]) for x, z in corners],
                       [(0, i, i + 1) for i in range(1, len(corners) - 1)])
        model.node(name, mesh=model.mesh(name, mesh))

    def disc(radius): return [(radius * math.sin(k * math.pi / 16), radius * math.cos(k * math.pi / 16)) for k in range(32)]
    def square(half): return [(-half, -half), (-half, half), (half, half), (half, -half)]
    shape("Ground", "Green", square(26.5))
    shape("Pond", "Blue", disc(2.7))
    shape("Hill", "Yellow", disc(3))
    shape("Arrow", "White", [(0, -1.05), (-2, -2.25), (0, 2.85), (2, -2.25)])
    shape("Rim", "Dark", [(0, -1.5), (-2.8, -3.1), (0, 4), (2.8, -3.1)])
    model.write()


# --- Pictures ---

def write_picture(name, width, height, pixel):
    """Writes a PNG. `pixel` returns red, green, blue and opacity, from 0 to 1, for a position from the top left."""
    rows = b""
    for y in range(height):
        rows += b"\0" + bytes(round(255 * min(max(part, 0), 1)) for x in range(width) for part in pixel(x + 0.5, y + 0.5))

    def chunk(kind, data): return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))
    header = struct.pack(">IIBBBBB", width, height, 8, 6, 0, 0, 0)
    (HERE / (name + ".png")).write_bytes(b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", header) +
                                         chunk(b"IDAT", zlib.compress(rows, 9)) + chunk(b"IEND", b""))


def make_spot(size=32):
    """A soft round spot."""
    def pixel(x, y): return 1, 1, 1, max(0, 1 - math.hypot(x - size / 2, y - size / 2) / (size / 2)) ** 1.4
    write_picture("Spot", size, size, pixel)


def make_marks():
    """Makes a white arrow with a dark rim that points up, and below it a round sign for each status effect."""
    corners = [(24, 5), (42, 40), (24, 31), (6, 40)]

    def inside(x, y):
        """Returns the distance to the nearest edge in pixels; negative outside the arrow."""
        far, crossings = 1e9, 0
        for (ax, ay), (bx, by) in zip(corners, corners[1:] + corners[:1]):
            t = min(max(((x - ax) * (bx - ax) + (y - ay) * (by - ay)) / ((bx - ax) ** 2 + (by - ay) ** 2), 0), 1)
            far = min(far, math.hypot(x - ax - t * (bx - ax), y - ay - t * (by - ay)))
            if (ay > y) != (by > y) and x < ax + (y - ay) * (bx - ax) / (by - ay): crossings += 1
        return far if crossings % 2 else -far

    def arrow(x, y):
        depth = inside(x, y)
        white = min(max(depth + 0.5, 0), 1)
        return white, white, white, min(max(depth + 3.5, 0), 1)

    def star(x, y):
        angle = math.atan2(x, -y) % (2 * math.pi / 5) - math.pi / 5
        return 3.2 + 4.4 * abs(angle) - math.hypot(x, y)
    # The signs, in this order: a drop for poison, an arrow down for slow, an arrow up for fast, a cross for recovery, a
    # shield, a star for a stun, a sword for strength, a dripping blade for venom, a flash for revenge. They fill the
    # row below the arrow from the left, then the place beside it.
    def blade(x, y): return min(1.6 - abs(x), 6.5 - abs(y - 1), 9 + (y - abs(x)) * 1.2)
    signs = [((0.58, 0.25, 0.78), lambda x, y: 4.5 - math.hypot(x * (1 if y > 0 else 1 - y / 4), y - 1)),
             ((0.25, 0.45, 0.80), lambda x, y: min(4 + y, 4 - y - 1.5 * abs(x))),
             ((0.88, 0.62, 0.12), lambda x, y: min(4 - y, 4 + y - 1.5 * abs(x))),
             ((0.85, 0.25, 0.30), lambda x, y: max(min(6 - abs(x), 2 - abs(y)), min(2 - abs(x), 6 - abs(y)))),
             ((0.30, 0.55, 0.70), lambda x, y: min(5 - abs(x), 5.5 + y, 6.5 - y - 0.9 * abs(x))),
             ((0.90, 0.70, 0.10), star),
             ((0.80, 0.35, 0.15), lambda x, y: max(blade(x, y), min(4.5 - abs(x), 1.2 - abs(y - 3)))),
             ((0.40, 0.20, 0.60), lambda x, y: max(blade(x + 2, y), 2.4 - math.hypot(x - 4, y - 3))),
             ((0.55, 0.12, 0.15), lambda x, y: min(2.2 - abs(x + y * 0.35 + (1.5 if y > 0 else -1.5)), 7 - abs(y)))]

    def icon(x, y, color, sign):
        white = min(max(sign(x, y) + 0.5, 0), 1)
        return *mix(color, (1, 1, 1), white), min(max(11.5 - math.hypot(x, y), 0), 1)

    def pixel(x, y):
        if x < 48 and y < 48: return arrow(x, y)
        column, row = int(x // 24), int(y // 24)
        number = column if row == 2 else 5 + column - 2 + 3 * row
        return icon(x % 24 - 12, y % 24 - 12, *signs[number]) if number < len(signs) else (0, 0, 0, 0)
    write_picture("Marks", 120, 72, pixel)


def make_fill():
    """What bars are filled with: lighter at the top."""
    write_picture("BarFill", 4, 16, lambda x, y: (*mix((1, 1, 1), (0.72, 0.72, 0.72), max(y - 4, 0) / 12), 1))


if __name__ == "__main__":
    make_sword()
    make_arrow()
    make_cake()
    make_rings()
    make_hills()
    make_rock()
    make_pen()
    make_chest()
    make_sign()
    make_slash()
    make_spot()
    make_marks()
    make_fill()
    make_map()
    make_bow()
    make_apple()
    make_person("HeroBody", (0.20, 0.52, 0.33), (0.95, 0.72, 0.20))
    violet = (0.16, 0.12, 0.26)
    make_person("ShadowBody", violet, (0.55, 0.30, 0.85), violet, (0.08, 0.06, 0.14), violet, moves=False)
    make_person("MillerBody", (0.90, 0.88, 0.82), (0.75, 0.25, 0.20), hair=(0.85, 0.85, 0.82), moves=False)
    make_wolf()
    make_meadow()
