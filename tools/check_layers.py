#!/usr/bin/env python3
"""Refuses an #include under src/ that layers.txt does not allow."""
import pathlib
import re
import sys

root = pathlib.Path(__file__).resolve().parent.parent
allowed = {}
for line in (root / "layers.txt").read_text().splitlines():
    if line and not line.startswith("#"):
        layer, below = line.split(":")
        allowed[layer] = set()
        for name in below.split():
            allowed[layer].add(name.rstrip("+"))
            if name.endswith("+"):
                allowed[layer] |= allowed[name[:-1]]


def layer_of(path):
    """The deepest listed folder that holds a file below src/."""
    owners = [layer for layer in allowed if path.startswith(layer + "/")]
    return max(owners, key=len, default=None)


faults = 0
for file in sorted((root / "src").rglob("*")):
    if file.suffix not in (".h", ".cpp", ".inl"):
        continue
    own = layer_of(file.relative_to(root / "src").as_posix())
    for number, line in enumerate(file.read_text().splitlines(), 1):
        include = re.match(r'\s*#\s*include\s+"([^"]+)"', line)
        if not include:
            continue
        target = layer_of(include[1])
        if own is None or target is None or (target != own and target not in allowed[own]):
            print(f"{file.relative_to(root)}:{number}: {own} may not include \"{include[1]}\"")
            faults += 1
sys.exit(1 if faults else 0)
