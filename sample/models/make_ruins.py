#!/usr/bin/env python3
"""Makes the sample's second stage, the ruins, from one plan: the model, the scene with its obstacles, and the mesh on
which bots find their paths.

Run it after a change, and commit the files that it writes. Lengths are in units; x points right and z up.
"""
import json
import math
import random
import textwrap

import paths
from make import HERE, Mesh, Model, turn

SIZE = 18  # distance of the outer walls from the centre
DOOR = 1.4
THICK = 0.5
COURT = 7
POND = 3
ISLAND = 1.2
CELL = 13  # distance of the closed corner from the centre


# --- The plan ---

def wall(start, end, doors=()):
    """Returns the parts of a straight wall with doors, as rectangles (x0, z0, x1, z1)."""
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
    """Repeats the given parts on all four sides."""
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

STORES = [(-12.5, 12.5), (12.5, -12.5), (0, 0), (15.5, 15.5)]  # places where weapons appear; players can't reach the last two
# No side has an advantage: the places where players begin, the dens, the hill and the stone are symmetric about x = 0.
BORN = [(side * x, z) for x, z in ((16, 3), (16, -1), (13, 3), (13, -1), (10, 1), (10, 5)) for side in (-1, 1)]
DENS = [(-4.8, -4.8), (4.8, -4.8)]
CAKES = [(15, -15), (-15, 15)]
HILL = (0, 5)
STONE = (0, -4.5)  # the stone that brings players across the water
BROUGHT = [(side * (6 - back), 5 + aside) for back in (0, 1.2, 2.4) for aside in (-0.8, 0.8) for side in (-1, 1)]  # where it brings them: beside the hill


# --- The mesh ---

def free_cells():
    area, pond = (-SIZE, -SIZE, SIZE, SIZE), (-POND, -POND, POND, POND)
    for cell in paths.free_cells(area, WALLS + [pond]):
        if (cell[0] + cell[2]) / 2 < CELL or (cell[1] + cell[3]) / 2 < CELL: yield cell
    yield -ISLAND, -ISLAND, ISLAND, ISLAND


# --- The scene ---

SHARED = ("MapGround", "ToHill", "CameraInitPos", "Fog", "Sun")  # objects that are copied from the first stage


def fixed(value): return round(value * 10000)


def component(kind, **fields):
    return {"type": kind, "fields": fields} if fields else {"type": kind}


def place(name, at, *components, y=0, **more):
    return {"name": name, "position": [at[0], y, at[1]],
            "components": [component("Lockstep.Collision.VTTransform"), *components], **more}


def obstacle(name, rectangle, low, high):
    """A block that stops people. It is a scaled cube: shots that bounce off it tell its long side by its scale."""
    x0, z0, x1, z1 = rectangle
    cube = component("Lockstep.Collision.VTColliderProxy", allColliderInfos=[{"colType": "AABB", "size": [fixed(1)] * 3}], IsStatic=True)
    return place(name, (round((x0 + x1) / 2, 3), round((z0 + z1) / 2, 3)), cube, y=round((low + high) / 2, 3),
                 scale=[round(x1 - x0, 3), round(high - low, 3), round(z1 - z0, 3)], layer="Wall")


def command_point(name, command, seconds, places, **fields):
    return {"name": name,
            "components": [component("RoomCommandBehavoir", **fields), component("RbcBossValue"),
                           component("RoomCommandHandler", commandID=command, repeatMode="RepeatOnFinishAndCooldown",
                                     repeatCooldownTime=fixed(seconds))],
            "children": [place("Place%d" % (i + 1), at) for i, at in enumerate(places)]}


def crossing():
    """The stone, and the platform that brings everybody across the water."""
    node = "Room/BattleConfigs/Ruins/Crossing"
    def facing(x): return [round(v, 4) for v in turn(0, 90 if x < 0 else -90, 0)]

    places = [{"name": "Place%d" % (i + 1), "position": [round(x - STONE[0], 3), 0, round(z - STONE[1], 3)], "rotation": facing(x)}
              for i, (x, z) in enumerate(BROUGHT)]
    platform = {"//": "Moves each player to one of its children while the screen is dark.",
                "name": "Platform", "active": False,
                "components": [component("Lockstep.Collision.VTTransform"), component("TransferPlatform")], "children": places}
    transfer = {"//": "Starts the first active platform among its children.", "name": "Transfer",
                "components": [component("RoomTransferBehaviour", triggerAll=True)], "children": [platform]}
    enable = component("RoomEnableObjectBehavior", objects=[node + "/Transfer/Platform"],
                       actionsOnActivated=[{"behavoirs": [node + "/Transfer", node + "/Used"]}])
    board = {"//": "Says above the stone what it does.", "name": "Board",
             "components": [component("GuideBoardLoader", guideBoardID="crossing", tipHeightOffset=1.2, openCondition="OnEnable", closeCondition="OnDisable"),
                            component("Engine.SphereCollider", isTrigger=True, radius=0.4)]}
    used = {"//": "Hides the board, as the stone works only once.", "name": "Used",
            "components": [component("RoomEnableObjectBehavior", mode="Disable", objects=[node + "/Board"])]}
    return place("Crossing", STONE, enable, component("RbcRadius", activeRadius=1.2),
                 children=[{"name": "Look", "rotation": [round(v, 4) for v in turn(0, -90, 0)], "model": "StoneModel"}, board, used, transfer],
                 **{"//": "A stone at the southern bank. The first player who steps on it brings everybody across the water to the hill, "
                          "once in a match. This object makes the platform appear, and then starts the transfer."})


def hill():
    """The same hill as on the meadow, but smaller."""
    scale = [0.667, 1, 0.667]
    center = component("CaptureCenter", detectionRadius=20000, selfCapturedFX={"stateFXName": "fx_hill_ours", "scale": scale},
                       otherCapturedFX={"stateFXName": "fx_hill_theirs", "scale": scale})
    return place("Hill", HILL, center, component("CaptureManager"), children=[{"name": "Mark", "scale": scale, "model": "HillFree"}])


def wall_look(number, rectangle, height):
    """The model of a wall, which fades while it hides the player from the camera."""
    x0, z0, x1, z1 = rectangle
    return {"name": "Look%d" % number, "layer": "SceneOBJ", "position": [round((x0 + x1) / 2, 3), 0, round((z0 + z1) / 2, 3)],
            "components": [component("Engine.BoxCollider", center=[0, round(height / 2, 3), 0], size=[round(x1 - x0, 3), round(height, 3), round(z1 - z0, 3)]),
                           component("Engine.MeshRenderer", sharedMesh={"asset": "RuinsModel/Wall%d" % number},
                                     materials=[{"asset": "RuinsModel/" + name} for name in WALL_COLORS[number]])]}


def camera(first):
    """The camera of the first stage, but looking down more steeply, because walls hide people behind them."""
    kinds = {"Engine.Camera": {}, "CameraPositioner": {"originEuler": [50, 0, 0]}, "CameraShaker": {},
             "CameraOcclusionHandler": {"heightOffset": 0.2, "destAlpha": 0.3}}
    parts = [component(part["type"], **{**part.get("fields", {}), **kinds[part["type"]]})
             for part in first["components"] if part["type"] in kinds]
    return {"name": first["name"], "tag": first["tag"], "components": parts, "children": first["children"]}


def scene():
    lines = (HERE.parent / "scenes" / "fight.json").read_text().splitlines()
    meadow = json.loads("\n".join(line for line in lines if not line.lstrip().startswith("//")))
    # Copy the floor, the camera and the light from the first stage.
    room, *rest = meadow["objects"]
    floor = next(child for child in room["children"] if child["name"] == "Floor")
    stage = {
        "name": "Ruins",
        "components": [component("WeaponStoreNPCManager")],
        "children": [
            {"name": "Born", "components": [component("RoomPlayerPlacer")],
             "children": [place("Place%d" % (i + 1), at) for i, at in enumerate(BORN)]},
            *(place("Store%d" % (i + 1), at, component("WeaponStoreNPC", weaponStorePostionID=i + 1)) for i, at in enumerate(STORES)),
            # Wolves attack whoever is nearest. At the very beginning, that would be the same players in each match.
            command_point("Wolves", 6, 15, DENS, activeDelay=fixed(10)),
            command_point("Cakes", 3, 20, CAKES),
            hill(),
            crossing(),
            {"name": "End", "components": [component("RoomFinishBehavoir"), component("RbcListenEvent", eventID="OnMeadowWon")]},
            # The rim of the pond stops people, but is low enough to look over.
            {"name": "Walls", "children": [obstacle("Wall%d" % (i + 1), r, 0, 3) for i, r in enumerate(WALLS)] +
                                          [wall_look(i + 1, r, HEIGHTS[i]) for i, r in enumerate(WALLS)] +
                                          [obstacle("Rim%d" % (i + 1), r, 0.05, 0.5) for i, r in enumerate(RIM)]},
        ],
    }
    ground = [component("RecastGraphLoader", recastNavMesh2={"asset": "RuinsPaths"}), component("Room")]
    objects = [{"name": "Room", "components": ground,
                "children": [floor, {"name": "BattleConfigs", "children": [stage]}]}]
    def on_map(name, at, mesh, color, **more):
        look = component("Engine.MeshRenderer", sharedMesh={"asset": mesh}, materials=[{"asset": "MapModel/" + color}])
        return {"name": name, "layer": "Map", "position": [at[0], 2, at[1]], "components": [look], **more}

    eye = next(child for child in rest if child["name"] == "MapCamera")
    settings = {**eye["components"][0]["fields"]["settings"], "orthographicSize": SIZE + 1}
    own = {"Scenery": {"name": "Scenery", "model": "RuinsModel"},
           "SceneCamera": camera(next(child for child in rest if child["name"] == "SceneCamera")),
           "MapCamera": {**eye, "components": [component("Engine.Camera", settings=settings)]},
           "MapPond": on_map("MapWalls", (0, 0), "RuinsPlan/Plan", "Dark"),
           "MapHill": on_map("MapHill", HILL, "MapModel/Hill", "Yellow", scale=[0.667, 1, 0.667])}
    objects += [own.get(child["name"], child) for child in rest if child["name"] in SHARED or child["name"] in own]
    return {"settings": meadow["settings"], "objects": objects}


def layout(value, indent=0):
    """Writes JSON with as much on one line as fits. The member "//" of an object becomes a comment above it."""
    text = json.dumps(value)
    if len(text) + indent <= 118 and '"//"' not in text or not isinstance(value, (dict, list)): return text
    pad = "\n" + " " * (indent + 2)
    def item(v):
        note = v.get("//", "") if isinstance(v, dict) else ""
        return "".join(pad + "// " + line for line in textwrap.wrap(note, 115 - indent)) + pad + layout(v, indent + 2)
    if isinstance(value, list): return "[" + ",".join(item(v) for v in value) + "\n" + " " * indent + "]"
    fields = {k: v for k, v in value.items() if k != "//"}
    if len(fields) < len(value): return layout(fields, indent)
    return "{" + ",".join(pad + json.dumps(k) + ": " + layout(v, indent + 2) for k, v in value.items()) + "\n" + " " * indent + "}"


# --- The model ---

def make_model():
    random.seed(11)
    model = Model("RuinsModel")
    for name, color in (("Slab0", (0.66, 0.63, 0.56)), ("Slab1", (0.62, 0.60, 0.54)), ("Slab2", (0.69, 0.66, 0.59)),
                        ("Grass", (0.45, 0.60, 0.31)), ("Wall", (0.57, 0.54, 0.51)), ("Top", (0.71, 0.68, 0.62)),
                        ("Moss", (0.40, 0.53, 0.30)), ("Water", (0.24, 0.52, 0.62)), ("Rock", (0.42, 0.44, 0.42))):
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
    ground.ball("Rock", (0, -0.3, 0), (ISLAND * 1.2, 0.32, ISLAND * 1.2), around=12)
    model.node("Ground", mesh=model.mesh("Ground", ground))

    # Each wall needs its own model, because walls fade separately.
    for number, (x0, z0, x1, z1) in enumerate(WALLS + RIM, 1):
        wall, height = Mesh(), 0.5 if number > len(WALLS) else random.uniform(1.1, 1.7)
        at, size = ((x0 + x1) / 2, (z0 + z1) / 2), (x1 - x0, z1 - z0)
        wall.box("Wall", (0, height / 2, 0), (size[0], height, size[1]))
        wall.box("Top", (0, height + 0.04, 0), (size[0] + 0.08, 0.08, size[1] + 0.08))
        for _ in range(int(max(size))):
            spot = (random.uniform(x0, x1) - at[0], height + 0.07, random.uniform(z0, z1) - at[1])
            if random.random() < 0.4: wall.ball("Moss", spot, (0.22, 0.06, 0.2), around=6, up=3)
        mesh = model.mesh("Wall%d" % number, wall)
        HEIGHTS.append(height)
        WALL_COLORS[number] = list(wall.parts)
        # The scene contains the other walls, together with their colliders.
        if number > len(WALLS): model.node("Rim", (at[0], 0, at[1]), mesh=mesh)

    stone = Mesh()
    stone.ball("Wall", (0, 0.2, 0), (0.7, 0.5, 0.55), tilt=(8, 20, 12), around=7, up=4, flat=True)
    shape = model.mesh("Stone", stone)
    for _ in range(40):
        angle, away = random.uniform(0, 2 * math.pi), random.uniform(26.5, 29.5)
        model.node("Stone", (away * math.sin(angle), 0, away * math.cos(angle)), mesh=shape,
                   rotation=[round(v, 4) for v in turn(0, random.uniform(0, 360), 0)])
    model.write()

    plan, mesh = Model("RuinsPlan"), Mesh()
    plan.material("Dark", (0, 0, 0))
    for x0, z0, x1, z1 in WALLS + RIM: flat(mesh, "Dark", -x1, z0, -x0, z1, 0)
    plan.node("Plan", mesh=plan.mesh("Plan", mesh))
    plan.write()

    slab, mesh = Model("StoneModel"), Mesh()
    for name, color in (("Stone", (0.42, 0.46, 0.52)), ("Light", (0.45, 0.85, 1.0))): slab.material(name, color)
    mesh.tube("Stone", [((0, 0, 0), 1.2, None), ((0, 0.05, 0), 1.15, None)], 12, flat=True)
    for side in (-0.3, 0.3):
        mesh.triangles("Light", [([x + side, 0.06, z], [(None, 1)]) for x, z in ((0.2, -0.4), (0.2, 0.4), (-0.3, 0))], [(0, 2, 1)])
    slab.node("Slab", mesh=slab.mesh("Slab", mesh))
    slab.write()


HEIGHTS, WALL_COLORS = [], {}  # heights and colours of the walls; filled when the model is made
make_model()
paths.write("RuinsPaths", free_cells())
(HERE.parent / "scenes" / "ruins.json").write_text(layout(scene()) + "\n")
