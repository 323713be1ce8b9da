#!/usr/bin/env bash
# Builds Tessarine for 64-bit Windows on Debian, into one portable folder: build-windows/Tessarine/.
#   windows.sh           everything. The first time it also builds the libraries, Qt among them
#   windows.sh viewer    only the Viewer and what else needs no Qt
set -euo pipefail
source "$(dirname "$0")/common.sh"
source "$root/scripts/windows/libraries.sh"

install_packages "${windows_packages[@]}"
build_small_libraries
if [ "${1:-}" = viewer ]; then
    qt=OFF build windows programs
else
    build_qt_libraries
    build windows programs
fi
echo "Copy $root/build-windows/Tessarine to a Windows machine; each program in it starts by a double click."
