#!/usr/bin/env bash
# Builds the client for the phones' processor and writes build/arm/client, which runs it in an emulator here.
set -euo pipefail
cd "$(dirname "$0")/.."
source tools/lib.sh
source tools/arm.sh

install_missing
prepare_arm
cmake -G Ninja -S . -B "$arm_folder/build" -DCMAKE_BUILD_TYPE=Release -DCMAKE_UNITY_BUILD=ON "${arm_settings[@]}"
cmake --build "$arm_folder/build" --target client --parallel "${BUILD_JOBS:-$(nproc)}"

cat >"$arm_folder/client" <<END
#!/bin/sh
exec qemu-aarch64 -L "$arm_root" "$arm_folder/build/client" "\$@"
END
chmod +x "$arm_folder/client"
