#!/usr/bin/env python3
"""Shows the benchmark results of a folder as one table: bench_table.py FOLDER [MERGED_JSON]"""
import json
import pathlib
import re
import sys

# The values that Google Benchmark writes for every result. All others are counters of the benchmark itself.
STANDARD = {
    "name", "family_index", "per_family_instance_index", "run_name", "run_type", "repetitions",
    "repetition_index", "threads", "iterations", "real_time", "cpu_time", "time_unit", "label",
    "aggregate_name", "aggregate_unit", "error_occurred", "error_message", "big_o", "rms",
}


def amount(value):
    for limit, unit in ((1e9, "G"), (1e6, "M"), (1e3, "k")):
        if abs(value) >= limit:
            return f"{value / limit:.4g} {unit}"
    return f"{value:.4g}"


def row(result):
    if result.get("error_occurred"):
        return result["name"], "failed", "", result["error_message"]
    counters = [f"{key} {amount(value)}" for key, value in result.items()
                if key not in STANDARD and isinstance(value, (int, float))]
    # Google Benchmark adds this to the names of benchmarks that measure real time. The others measure
    # processor time.
    real = re.search("/(real_time|manual_time)(/|$)", result["name"])
    time = f"{result.get('real_time' if real else 'cpu_time', 0):.4g} {result.get('time_unit', '')}"
    return result["name"], time, str(result.get("iterations", "")), ", ".join([*counters, result.get("label", "")]).strip(", ")


merged = {"context": {}, "benchmarks": []}
for file in sorted(pathlib.Path(sys.argv[1]).glob("*.json")):
    if not file.stat().st_size:  # no benchmark of this program matched the filter
        continue
    results = json.loads(file.read_text())
    merged["context"] = results["context"]
    merged["benchmarks"] += results["benchmarks"]

if len(sys.argv) > 2:
    pathlib.Path(sys.argv[2]).write_text(json.dumps(merged, indent=2) + "\n")
if not merged["benchmarks"]:
    sys.exit("No benchmark matches.")

rows = [("benchmark", "time", "iterations", "counters"), *map(row, merged["benchmarks"])]
widths = [max(len(line[column]) for line in rows) for column in range(3)]
for name, time, iterations, counters in rows:
    print(f"{name:<{widths[0]}}  {time:>{widths[1]}}  {iterations:>{widths[2]}}  {counters}".rstrip())
sys.exit(any(result.get("error_occurred") for result in merged["benchmarks"]))
