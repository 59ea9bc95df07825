#!/usr/bin/env python3
"""Makes the models and pictures for the sample's visual effects: faces, a pond, an oak, tall grass, the range of an
aimed weapon, and the flights of its cameras.

Run it after a change, and commit the files that it writes, as with make.py.
"""
import math
import random
import struct
import zlib

from make import HERE, Mesh, Model, add, turn


def still(p): return (list(p), [(None, 1)])


# --- Pictures ---

def write_png(name, size, pixel, folder=HERE):
    """Writes a PNG. `pixel` returns red, green, blue and alpha, from 0 to 1, for a position from the top left."""
    rows = b""
    for y in range(size):
        rows += b"\0"
        for x in range(size):
            # Use the average of four points in each pixel, for smooth edges.
            looks = [pixel((x + a) / size, (y + b) / size) for a in (0.25, 0.75) for b in (0.25, 0.75)]
            alpha = sum(look[3] for look in looks) / 4
            shown = [sum(look[i] * look[3] for look in looks) / 4 / alpha if alpha else looks[0][i] for i in range(3)]
            rows += bytes(round(255 * min(max(part, 0), 1)) for part in (*shown, alpha))

    def chunk(kind, data): return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))
    header = struct.pack(">IIBBBBB", size, size, 8, 6, 0, 0, 0)
    (folder / (name + ".png")).write_bytes(b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", header) +
                                         chunk(b"IDAT", zlib.compress(rows, 9)) + chunk(b"IEND", b""))


INK, CLEAR, WHITE, RED = (0.10, 0.09, 0.13, 1), (0.10, 0.09, 0.13, 0), (1, 1, 1, 1), (0.62, 0.16, 0.16, 1)


def eyes(u, v):
    """Draws four pairs of eyes: open, half closed, closed and squeezed."""
    cell = int(u * 2) + 2 * int(v * 2)
    x, y = u * 2 % 1 - 0.5, v * 2 % 1 - 0.5
    side = 1 if x > 0 else -1
    x = (x * side - 0.27) * 1.9
    if cell == 3:  # > <
        return INK if abs(abs(y) - (0.17 + x) * 0.7) < 0.055 and abs(x) < 0.17 else CLEAR
    if cell == 2: return INK if abs(y - 0.05 + x * x * 2) < 0.04 and abs(x) < 0.19 else CLEAR
    high = 0.24 if cell == 0 else 0.13
    if (x / 0.15) ** 2 + (y / high) ** 2 > 1: return CLEAR
    return WHITE if cell == 0 and (x * side - 0.05) ** 2 + (y + 0.12) ** 2 < 0.003 else INK


def mouth(u, v):
    """Draws four mouths: calm, smiling, open and with gritted teeth."""
    cell = int(u * 2) + 2 * int(v * 2)
    x, y = u * 2 % 1 - 0.5, v * 2 % 1 - 0.5
    if cell == 0: return INK if abs(y) < 0.05 and abs(x) < 0.16 else CLEAR
    if cell == 1: return INK if abs(y - 0.12 + x * x * 3) < 0.06 and abs(x) < 0.26 else CLEAR
    if cell == 2: return RED if (x / 0.15) ** 2 + (y / 0.28) ** 2 < 1 else CLEAR
    if abs(x) > 0.30 or abs(y) > 0.17: return CLEAR
    return INK if abs(x) > 0.26 or abs(y) > 0.12 or abs(y) < 0.02 or abs(x % 0.13 - 0.065) < 0.012 else WHITE


def backgrounds(u, v):
    """Draws an atlas of four by four skies, of which nine are used."""
    cell, y = int(u * 4) + 4 * int(v * 4), v * 4 % 1
    top = (0.25 + 0.05 * (cell % 4), 0.35 + 0.03 * cell % 0.5, 0.75 - 0.02 * cell)
    return tuple(part + (0.9 - part) * y for part in top) + (1,)


# --- Models ---

def with_uv(model, mesh_index, places):
    """Sets the texture coordinates of a mesh that has one colour. They count from the top left."""
    attributes = model.doc["meshes"][mesh_index]["primitives"][0]["attributes"]
    attributes["TEXCOORD_0"] = model.numbers(places, "f", 2)
    return mesh_index


def make_face():
    """Makes two curved patches for the eyes and the mouth, which lie on the front of a round head."""
    model = Model("FaceModel")
    model.material("Paint", (1, 1, 1), "Custom/Character/CharacterFace")
    for name, low, high, wide in (("Eyes", -0.30, 0.22, 0.62), ("Mouth", -0.62, -0.34, 0.34)):
        mesh, points, faces, uvs = Mesh(), [], [], []
        across, up = 8, 4
        for i in range(up + 1):
            for k in range(across + 1):
                pitch = low + (high - low) * i / up
                yaw = wide * (2 * k / across - 1)
                r = 0.278
                points.append(still((r * math.cos(pitch) * math.sin(yaw), r * math.sin(pitch),
                                     r * math.cos(pitch) * math.cos(yaw) * 0.975)))
                uvs.append((k / across, 1 - i / up))
                if i and k:
                    d = i * (across + 1) + k
                    c, b, a = d - 1, d - across - 1, d - across - 2
                    faces += [(a, b, d), (a, d, c)]
        mesh.triangles("Paint", points, faces)
        model.node(name, mesh=with_uv(model, model.mesh(name, mesh), uvs))
    model.write()


def make_pond():
    model = Model("PondModel")
    for name, color in (("Water", (0.22, 0.42, 0.50)), ("Stone", (0.62, 0.63, 0.66)), ("Reed", (0.42, 0.56, 0.24)),
                        ("Cattail", (0.42, 0.26, 0.14))):
        model.material(name, color)
    random.seed(3)
    water, rim = Mesh(), Mesh()
    ring = []
    for k in range(24):
        angle = 2 * math.pi * k / 24
        far = 2.5 + 0.35 * math.sin(2 * angle) + 0.2 * math.sin(3 * angle + 1)
        ring.append((far * math.sin(angle), 0, far * math.cos(angle)))
    water.triangles("Water", [still((0, 0, 0))] + [still(p) for p in ring],
                    [(0, 1 + k, 1 + (k + 1) % 24) for k in range(24)])
    for k, (x, _, z) in enumerate(ring):
        size = random.uniform(0.13, 0.30)
        rim.ball("Stone", (x * 1.04, 0.02, z * 1.04), (size, size * 0.6, size), tilt=(0, random.uniform(0, 90), 0),
                 around=6, up=4, flat=True)
        if k % 4 == 1:
            for _ in range(4):
                at = (x * 1.08 + random.uniform(-0.2, 0.2), 0, z * 1.08 + random.uniform(-0.2, 0.2))
                top = add(at, (random.uniform(-0.1, 0.1), random.uniform(0.7, 1.1), random.uniform(-0.1, 0.1)))
                rim.tube("Reed", [(at, 0.022, None), (top, 0.012, None)], 4)
                rim.tube("Cattail", [(top, 0.045, None), (add(top, (0, 0.2, 0)), 0.045, None)], 5)
    # Scenes add the water's surface themselves, because it needs components for its reflection. The ripples use its
    # texture coordinates.
    with_uv(model, model.mesh("Surface", water), [(0.5 + x / 6.2, 0.5 - z / 6.2) for x, _, z in [(0, 0, 0)] + ring])
    model.node("Rim", mesh=model.mesh("Rim", rim))
    model.write()


def make_oak():
    model = Model("OakModel")
    for name, color in (("Bark", (0.40, 0.27, 0.18)), ("Leaves", (0.36, 0.60, 0.20)), ("Light", (0.47, 0.70, 0.24))):
        model.material(name, color)
    tree = Mesh()
    tree.tube("Bark", [((0, 0, 0), 0.34, None), ((0.03, 0.3, 0), 0.22, None), ((0, 1.8, 0), 0.17, None)], 8, flat=True)
    for side in (-1, 1):
        tree.tube("Bark", [((0, 1.4, 0), 0.10, None), ((0.7 * side, 2.3, 0.1), 0.05, None)], 6, flat=True)
    for i, (x, y, z, r) in enumerate(((0, 2.9, 0, 1.25), (0.95, 2.5, 0.2, 0.8), (-0.95, 2.5, -0.1, 0.85), (0.2, 2.5, -0.8, 0.8),
                                      (-0.1, 2.5, 0.85, 0.8), (0.1, 3.7, 0, 0.85))):
        tree.ball("Light" if i % 2 else "Leaves", (x, y, z), (r, r * 0.78, r), around=9, up=6, flat=True)
    model.node("Tree", mesh=model.mesh("Tree", tree))
    model.write()


def make_aim():
    """Makes a square around an aiming player. Its shader only draws the part that the weapon reaches. The top of the texture
    is in front of the player."""
    model = Model("AimModel")
    model.material("Reach", (0.35, 0.75, 1.0, 0.55), "Scene/Aim")
    corners = [(-1, 0, -1), (-1, 0, 1), (1, 0, 1), (1, 0, -1)]
    mesh = Mesh()
    mesh.triangles("Reach", [still(p) for p in corners], [(0, 1, 2), (0, 2, 3)])
    model.node("Reach", (0, 0.05, 0),
               mesh=with_uv(model, model.mesh("Reach", mesh), [(0.5 + x / 2, 0.5 - z / 2) for x, _, z in corners]))
    model.write()


def make_tall_grass(width=3.6, depth=2.6):
    """Makes blades of grass on a rectangle. The vertical texture coordinate says how freely a point moves."""
    model = Model("TallGrassModel")
    model.material("Blade", (1, 1, 1))
    random.seed(11)
    mesh, points, faces, uvs = Mesh(), [], [], []
    for _ in range(420):
        x, z = random.uniform(-width / 2, width / 2), random.uniform(-depth / 2, depth / 2)
        angle, height = random.uniform(0, math.pi), random.uniform(0.75, 1.25)
        side = (0.055 * math.cos(angle), 0, 0.055 * math.sin(angle))
        lean = (random.uniform(-0.18, 0.18), height, random.uniform(-0.18, 0.18))
        first = len(points)
        for share, wide in ((0, 1), (0.55, 0.8)):
            at = add((x, 0, z), [part * share for part in lean])
            for sign in (-1, 1):
                points.append(still(add(at, [part * wide * sign for part in side])))
                uvs.append((0.5, 1 - share))
        points.append(still(add((x, 0, z), lean)))
        uvs.append((0.5, 0))
        a, b, c, d, top = range(first, first + 5)
        faces += [(a, b, d), (a, d, c), (c, d, top)]
    mesh.triangles("Blade", points, faces)
    model.node("Blades", mesh=with_uv(model, model.mesh("Blades", mesh), uvs))
    model.write()


def make_flights():
    """Makes the flights of cameras: clips that move the object "Turn", to which a camera is attached."""
    model = Model("FlightModel")
    model.skeleton({"Turn": ((0, 0, 0), None)})
    # From the pond over the meadow to the place where people fight.
    model.clip("Entrance", 4.5, {"Turn": [(0, (0, 30, 0), (-8.5, -1, -2)), (0.4, (0, 10, 0), (-8.5, -1, -2)),
                                          (0.8, (0, -10, 0), (-2, 0.5, -1)), (1, (0, 0, 0), (0, 1.5, 0))]})
    # In front of the old wolf, when it appears.
    model.clip("OldWolf", 2.0, {"Turn": [(0, (0, 14, 0), (0, 0, 1.5)), (1, (0, -10, 0), (0, 0, 0))]})
    # Once around the winner.
    model.clip("Round", 5.0, {"Turn": [(k / 8, (0, -30 + 45 * k, 0)) for k in range(9)]})
    model.write()


if __name__ == "__main__":
    write_png("FaceEyes", 128, eyes)
    write_png("FaceMouth", 64, mouth)
    write_png("ClayShader", 64, backgrounds, HERE.parent / "Resources")
    make_face()
    make_pond()
    make_oak()
    make_aim()
    make_tall_grass()
    make_flights()
