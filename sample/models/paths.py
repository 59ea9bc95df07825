#!/usr/bin/env python3
"""Writes the meshes on which monsters and bots find their paths.

Run it after changing obstacles on the meadow, and commit the file that it writes. make_ruins.py also uses this script.
"""
import json
import pathlib

HERE = pathlib.Path(__file__).parent
BODY = 0.55  # smallest distance between a character's centre and an obstacle


def free_cells(area, obstacles):
    """Yields the free parts of the area as rectangles (x0, z0, x1, z1). Neighbours share a whole side."""
    blocked = [(x0 - BODY, z0 - BODY, x1 + BODY, z1 + BODY) for x0, z0, x1, z1 in obstacles]

    def cuts(axis):
        low, high = area[axis], area[axis + 2]
        return sorted({round(v, 4) for r in blocked + [area] for v in r[axis::2] if low <= v <= high})

    xs, zs = cuts(0), cuts(1)
    for x0, x1 in zip(xs, xs[1:]):
        for z0, z1 in zip(zs, zs[1:]):
            x, z = (x0 + x1) / 2, (z0 + z1) / 2
            if not any(a < x < c and b < z < d for a, b, c, d in blocked): yield x0, z0, x1, z1


def write(name, cells):
    places, triangles = {}, []
    for x0, z0, x1, z1 in cells:
        a, b, c, d = (places.setdefault(p, len(places)) for p in ((x0, z0), (x0, z1), (x1, z1), (x1, z0)))
        triangles += [a, b, c, a, c, d]
    lines = ['    {"_x": %d, "_y": 0, "_z": %d}' % (round(x * 10000), round(z * 10000)) for x, z in places]
    text = '{\n  "pathVertices": [\n%s\n  ],\n  "pathTriangles": %s\n}\n' % (",\n".join(lines), triangles)
    (HERE.parent / "navigation" / (name + ".txt")).write_text(text)


def read_scene(name):
    lines = (HERE.parent / "scenes" / (name + ".json")).read_text().splitlines()
    return json.loads("\n".join(line for line in lines if not line.lstrip().startswith("//")))


def obstacles(node, x=0, z=0):
    """Yields the obstacles of a scene as rectangles. Gates are left out, because they open."""
    components = {part["type"]: part.get("fields", {}) for part in node.get("components", [])}
    if "Gate" in components: return
    at = node.get("position", [0, 0, 0])
    x, z = x + at[0], z + at[2]
    if node.get("layer") == "Wall":
        for shape in components.get("Lockstep.Collision.VTColliderProxy", {}).get("allColliderInfos", []):
            # Use less than the radius of a ball: people touch it below its widest part.
            scale = node.get("scale", [1, 1, 1])
            wide, deep = (shape["size"][i] * scale[i] / 20000 for i in (0, 2)) if "size" in shape else [shape["radius"] / 13000] * 2
            yield x - wide, z - deep, x + wide, z + deep
    for child in node.get("children", []): yield from obstacles(child, x, z)


if __name__ == "__main__":
    write("MeadowPaths", free_cells((-26, -26, 26, 26), list(obstacles(read_scene("fight")["objects"][0]))))
