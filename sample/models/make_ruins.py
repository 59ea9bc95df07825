#!/usr/bin/env python3
"""Makes the ruins, the sample's second stage, out of one plan: their model, the scene with all that stops people,
and the mesh on which bots find their ways.

Run it after a change and check in what it writes. Lengths are in units; x points right and z up.
"""
import json
import math
import random

from make import HERE, Mesh, Model, turn

SIZE = 18  # from the middle to the outer walls
DOOR = 1.4
THICK = 0.5
BODY = 0.55  # how near a wall the middle of somebody may come
COURT = 7
POND = 3
ISLAND = 1.2
CELL = 13  # the closed corner begins here


# --- The plan ---

def wall(start, end, doors=()):
    """A straight wall with gaps: rectangles of x0, z0, x1, z1."""
    along = 0 if start[1] == end[1] else 1
    across = start[1 - along]
    stops = [start[along]]
    for door in sorted(doors): stops += [door - DOOR / 2, door + DOOR / 2]
    stops.append(end[along])
    made = []
    for a, b in zip(stops[::2], stops[1::2]):
        low, high = [a, across - THICK / 2], [b, across + THICK / 2]
        made.append(tuple(low + high) if along == 0 else (low[1], low[0], high[1], high[0]))
    return made


def quarter_turns(rectangles):
    """The same on all four sides."""
    made = []
    for x0, z0, x1, z1 in rectangles:
        for _ in range(4):
            made.append((x0, z0, x1, z1))
            x0, z0, x1, z1 = z0, -x1, z1, -x0
    return made


OUTER = quarter_turns(wall((-SIZE - THICK / 2, SIZE), (SIZE + THICK / 2, SIZE)))
INNER = quarter_turns(wall((-COURT - THICK / 2, COURT), (COURT + THICK / 2, COURT), (-3.5, 3.5)) +
                      wall((-SIZE, COURT), (-COURT, COURT), (-14.5, -10)))
CLOSED = wall((CELL, CELL), (SIZE, CELL)) + wall((CELL, CELL), (CELL, SIZE))
RIM = quarter_turns([(-POND, POND - 0.3, POND, POND)])
WALLS = OUTER + INNER + CLOSED

STORES = [(-12.5, 12.5), (12.5, -12.5), (0, 0), (15.5, 15.5)]  # the last two are out of reach
BORN = [(side * x, -side * z) for x, z in ((16, 3), (16, -1), (13, 3), (13, -1), (10, 1), (10, 5)) for side in (-1, 1)]
DENS = [(-4.8, 4.8), (4.8, -4.8), (-12, -15)]
CAKES = [(15, -15), (-15, 15)]
HILL = (5, 0)
GATHERED = [(side * 5.2, ahead) for ahead in (0, 1.2, -1.2, 2.4, -2.4, 3.6) for side in (-1, 1)]  # with the hill ahead


# --- The mesh ---

def free_cells():
    blocked = [(x0 - BODY, z0 - BODY, x1 + BODY, z1 + BODY) for x0, z0, x1, z1 in WALLS]
    blocked += [(-POND - BODY, -POND - BODY, POND + BODY, POND + BODY)]
    free = [(-SIZE, -SIZE, SIZE, SIZE)]
    xs = sorted({round(v, 4) for r in blocked + free for v in r[::2] if abs(v) <= SIZE})
    zs = sorted({round(v, 4) for r in blocked + free for v in r[1::2] if abs(v) <= SIZE})
    for x0, x1 in zip(xs, xs[1:]):
        for z0, z1 in zip(zs, zs[1:]):
            x, z = (x0 + x1) / 2, (z0 + z1) / 2
            closed = x > CELL and z > CELL
            if not closed and not any(a < x < c and b < z < d for a, b, c, d in blocked): yield x0, z0, x1, z1
    yield -ISLAND, -ISLAND, ISLAND, ISLAND


def write_paths():
    places, triangles = {}, []
    for x0, z0, x1, z1 in free_cells():
        a, b, c, d = (places.setdefault(p, len(places)) for p in ((x0, z0), (x0, z1), (x1, z1), (x1, z0)))
        triangles += [a, b, c, a, c, d]
    lines = ['    {"_x": %d, "_y": 0, "_z": %d}' % (round(x * 10000), round(z * 10000)) for x, z in places]
    text = '{\n  "pathVertices": [\n%s\n  ],\n  "pathTriangles": %s\n}\n' % (",\n".join(lines), triangles)
    (HERE.parent / "navigation" / "RuinsPaths.txt").write_text(text)


# --- The scene ---

SHARED = ("MapGround", "CameraInitPos", "Fog", "Sun")  # with the first stage


def fixed(value): return round(value * 10000)


def component(kind, **fields):
    return {"type": kind, "fields": fields} if fields else {"type": kind}


def place(name, at, *components, y=0, **more):
    return {"name": name, "position": [at[0], y, at[1]],
            "components": [component("Lockstep.Collision.VTTransform"), *components], **more}


def obstacle(name, rectangle, low, high):
    x0, z0, x1, z1 = rectangle
    size = [fixed(x1 - x0), fixed(high - low), fixed(z1 - z0)]
    body = component("Lockstep.Collision.VTColliderProxy", allColliderInfos=[{"colType": "AABB", "size": size}], IsStatic=True)
    return place(name, (round((x0 + x1) / 2, 3), round((z0 + z1) / 2, 3)), body, y=round((low + high) / 2, 3), layer="Wall")


def command_point(name, command, seconds, places):
    return {"name": name,
            "components": [component("RoomCommandBehavoir"), component("RbcBossValue"),
                           component("RoomCommandHandler", commandID=command, repeatMode="RepeatOnFinishAndCooldown",
                                     repeatCooldownTime=fixed(seconds))],
            "children": [place("Place%d" % (i + 1), at) for i, at in enumerate(places)]}


def gathering():
    """Whoever sets foot in the court first has everybody brought there, once in a match.

    The platform appears, and the node above it transfers all players, one to each place below the platform.
    """
    node = "Room/BattleConfigs/Ruins/Gathering"
    def facing(x): return [round(v, 4) for v in turn(0, 90 if x < 0 else -90, 0)]

    places = [{"name": "Place%d" % (i + 1), "position": [x, 0, z], "rotation": facing(x)} for i, (x, z) in enumerate(GATHERED)]
    platform = place("Platform", (-0.7, 0), component("TransferPlatform"), rotation=facing(-1), active=False, children=places)
    return {"name": "Gathering",
            "components": [component("RoomEnableObjectBehavior", objects=[node + "/Transfer/Platform"],
                                     actionsOnActivated=[{"behavoirs": [node + "/Transfer"]}]),
                           component("RbcRadius", activeRadius=COURT)],
            "children": [{"name": "Transfer", "components": [component("RoomTransferBehaviour", triggerAll=True)],
                          "children": [platform]}]}


def camera(first):
    """The first stage's, but steeper, as walls hide who stands behind them."""
    kinds = {"Engine.Camera": {}, "CameraPositioner": {"originEuler": [50, 0, 0]}, "CameraShaker": {}}
    parts = [component(part["type"], **{**part.get("fields", {}), **kinds[part["type"]]})
             for part in first["components"] if part["type"] in kinds]
    return {"name": first["name"], "tag": first["tag"], "components": parts, "children": first["children"]}


def scene():
    lines = (HERE.parent / "scenes" / "fight.json").read_text().splitlines()
    meadow = json.loads("\n".join(line for line in lines if not line.lstrip().startswith("//")))
    # The floor, the camera and the light are those of the first stage.
    room, *rest = meadow["objects"]
    floor = next(child for child in room["children"] if child["name"] == "Floor")
    stage = {
        "name": "Ruins",
        "components": [component("WeaponStoreNPCManager")],
        "children": [
            {"name": "Born", "components": [component("RoomPlayerPlacer")],
             "children": [place("Place%d" % (i + 1), at) for i, at in enumerate(BORN)]},
            *(place("Store%d" % (i + 1), at, component("WeaponStoreNPC", weaponStorePostionID=i + 1)) for i, at in enumerate(STORES)),
            command_point("Wolves", 1, 15, DENS),
            command_point("Cakes", 3, 20, CAKES),
            place("Hill", HILL, component("CaptureCenter", detectionRadius=20000), component("CaptureManager")),
            gathering(),
            {"name": "End", "components": [component("RoomFinishBehavoir"), component("RbcListenEvent", eventID="OnMeadowWon")]},
            # Nobody climbs the rim of the pond, but everybody looks over it.
            {"name": "Walls", "children": [obstacle("Wall%d" % (i + 1), r, 0, 3) for i, r in enumerate(WALLS)] +
                                          [obstacle("Rim%d" % (i + 1), r, 0.05, 0.5) for i, r in enumerate(RIM)]},
        ],
    }
    ground = [component("RecastGraphLoader", recastNavMesh2={"asset": "RuinsPaths"}), component("Room")]
    objects = [{"name": "Room", "components": ground,
                "children": [floor, {"name": "BattleConfigs", "children": [stage]}]}]
    walls = component("Engine.MeshRenderer", sharedMesh={"asset": "RuinsModel/Walls"}, materials=[{"asset": "MapModel/Yellow"}] * 3)
    own = {"Scenery": {"name": "Scenery", "model": "RuinsModel"},
           "SceneCamera": camera(next(child for child in rest if child["name"] == "SceneCamera")),
           "MapHill": {"name": "MapWalls", "layer": "Map", "position": [0, 2, 0], "components": [walls]}}
    objects += [own.get(child["name"], child) for child in rest if child["name"] in SHARED or child["name"] in own]
    return {"settings": meadow["settings"], "objects": objects}


def layout(value, indent=0):
    """JSON with everything on one line that fits."""
    text = json.dumps(value)
    if len(text) + indent <= 118 or not isinstance(value, (dict, list)): return text
    pad = "\n" + " " * (indent + 2)
    if isinstance(value, list):
        return "[" + ",".join(pad + layout(v, indent + 2) for v in value) + "\n" + " " * indent + "]"
    return "{" + ",".join(pad + json.dumps(k) + ": " + layout(v, indent + 2) for k, v in value.items()) + "\n" + " " * indent + "}"


# --- The model ---

def make_model():
    random.seed(11)
    model = Model("RuinsModel")
    for name, color in (("Slab0", (0.66, 0.63, 0.56)), ("Slab1", (0.62, 0.60, 0.54)), ("Slab2", (0.69, 0.66, 0.59)),
                        ("Grass", (0.45, 0.60, 0.31)), ("Wall", (0.57, 0.54, 0.51)), ("Top", (0.71, 0.68, 0.62)),
                        ("Moss", (0.40, 0.53, 0.30)), ("Water", (0.24, 0.52, 0.62)), ("Sand", (0.86, 0.78, 0.56))):
        model.material(name, color)

    def flat(mesh, color, x0, z0, x1, z1, y):
        corners = [([x, y, z], [(None, 1)]) for x, z in ((x0, z0), (x0, z1), (x1, z1), (x1, z0))]
        mesh.triangles(color, corners, [(0, 1, 2), (0, 2, 3)])

    ground = Mesh()
    for x in range(-30, 30, 2):
        for z in range(-30, 30, 2):
            inside = -SIZE <= x < SIZE and -SIZE <= z < SIZE
            if -POND - 1 <= x < POND + 1 and -POND - 1 <= z < POND + 1: continue
            color = "Slab%d" % random.randrange(3) if inside and random.random() < 0.85 else "Grass"
            flat(ground, color, x, z, x + 2, z + 2, 0)
    for x0, z0, x1, z1 in quarter_turns([(-POND - 1, POND, POND + 1, POND + 1)]): flat(ground, "Slab0", x0, z0, x1, z1, 0)
    flat(ground, "Water", -POND, -POND, POND, POND, -0.15)
    ground.ball("Sand", (0, -0.3, 0), (ISLAND * 1.2, 0.32, ISLAND * 1.2), around=12)
    model.node("Ground", mesh=model.mesh("Ground", ground))

    walls = Mesh()
    for x0, z0, x1, z1 in WALLS + RIM:
        height = 0.5 if (x0, z0, x1, z1) in RIM else random.uniform(1.1, 1.7)
        at, size = ((x0 + x1) / 2, (z0 + z1) / 2), (x1 - x0, z1 - z0)
        walls.box("Wall", (at[0], height / 2, at[1]), (size[0], height, size[1]))
        walls.box("Top", (at[0], height + 0.04, at[1]), (size[0] + 0.08, 0.08, size[1] + 0.08))
        for _ in range(int(max(size))):
            spot = (random.uniform(x0, x1), height + 0.07, random.uniform(z0, z1))
            if random.random() < 0.4: walls.ball("Moss", spot, (0.22, 0.06, 0.2), around=6, up=3)
    model.node("Walls", mesh=model.mesh("Walls", walls))

    stone = Mesh()
    stone.ball("Wall", (0, 0.2, 0), (0.7, 0.5, 0.55), tilt=(8, 20, 12), around=7, up=4, flat=True)
    shape = model.mesh("Stone", stone)
    for _ in range(40):
        angle, away = random.uniform(0, 2 * math.pi), random.uniform(26.5, 29.5)
        model.node("Stone", (away * math.sin(angle), 0, away * math.cos(angle)), mesh=shape,
                   rotation=[round(v, 4) for v in turn(0, random.uniform(0, 360), 0)])
    model.write()


make_model()
write_paths()
(HERE.parent / "scenes" / "ruins.json").write_text(layout(scene()) + "\n")
