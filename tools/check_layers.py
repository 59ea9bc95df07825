#!/usr/bin/env python3
"""Fails if a file has an #include that layers.txt does not allow. Tests and benchmarks belong to the layer of their
folder. Fixtures that they share may include whatever the tests and benchmarks that use them may. Only tests, benchmarks
and digests may include files of a folder named `unused`."""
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

# Tests may also use these layers. Those of the program need the packer to make content.
for_tests = {"app": {"packer"}}


def layer_of(path):
    """The deepest listed folder that holds a file below src/."""
    owners = [layer for layer in allowed if path.startswith(layer + "/")]
    return max(owners, key=len, default=None)


def includes(file, fixtures):
    """Yields the place and the name of each included header of this project. A fixture is replaced by its own includes."""
    seen = {file}
    files = [file]
    while files:
        file = files.pop()
        for number, line in enumerate(file.read_text().splitlines(), 1):
            include = re.match(r'\s*#\s*include\s+"([^"]+)"', line)
            if not include:
                continue
            header = root / ("src" if include[1].startswith("digest/") else "") / include[1]
            if re.match(fixtures, include[1]) and header.exists():
                if header not in seen:
                    seen.add(header)
                    files.append(header)
            else:
                yield f"{file.relative_to(root)}:{number}", include[1]


faults = set()
for folder in ("src", "tests", "bench", "fuzz"):
    for file in (root / folder).rglob("*"):
        if file.suffix not in (".h", ".cpp", ".inl"):
            continue
        is_test = folder != "src"
        own = layer_of(file.relative_to(root / folder).as_posix())
        if own is None and is_test:
            continue
        usable = {own, *allowed.get(own, ()), *(for_tests.get(own, ()) if is_test else ())}
        for place, name in includes(file, "(tests|bench|digest)/" if is_test else "$"):
            if (own is None or layer_of(name) not in usable) and not (is_test and not (root / "src" / name).exists()):
                faults.add(f"{place}: {own} may not include \"{name}\"")
            if "/unused/" in name and not (is_test or own == "digest" or "unused" in file.parts):
                faults.add(f"{place}: no program may use \"{name}\"")
print("\n".join(sorted(faults)), end="\n" if faults else "")
sys.exit(1 if faults else 0)
