#!/usr/bin/env bash
# Builds Tessarine for 64-bit Windows on Debian, into one portable folder: build-windows/Tessarine/.
#   windows.sh           everything. The first time it also builds the libraries, Qt among them
#   windows.sh viewer    only the Viewer and what else needs no Qt
#   windows.sh test      everything, and runs in Wine what is tested there
set -euo pipefail
source "$(dirname "$0")/common.sh"
source "$root/scripts/windows/libraries.sh"

install_packages "${windows_packages[@]}"
small_libraries
if [ "${1:-}" = viewer ]; then
    build_windows OFF programs
    exit
fi
qt_libraries
build_windows ON programs
