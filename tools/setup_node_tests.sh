#!/usr/bin/env bash
# Installs the node servers that some tests connect to, each in its own folder below build/node. Does
# nothing without node.
set -euo pipefail
cd "$(dirname "$0")/.."

if ! command -v npm >/dev/null; then
  echo "npm is absent: tests against node servers will be skipped"
  exit 0
fi

for manifest in tests/*/*/package.json; do
  source=$(dirname "$manifest")
  target=build/node/$(basename "$source")
  # The lock file is copied when an installation is complete.
  if cmp -s "$source/package-lock.json" "$target/installed"; then continue; fi
  mkdir -p "$target"
  cp "$source"/package*.json "$target"
  (cd "$target" && npm ci --ignore-scripts --no-audit --no-fund --loglevel=error)
  cp "$source/package-lock.json" "$target/installed"
done
