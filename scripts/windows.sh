#!/usr/bin/env bash
# Builds Tessarine for 64-bit Windows on Debian, into one portable folder: build-windows/Tessarine/.
#   windows.sh                     everything. The first time it also builds the libraries, Qt among them
#   windows.sh viewer              only the Viewer and what else needs no Qt
#   windows.sh test [JOURNEY...]   everything, and tries it in Wine; with names of tests/journeys, only these
set -euo pipefail
source "$(dirname "$0")/common.sh"
source "$root/scripts/windows/libraries.sh"

# The journeys drive the programs for Windows as they drive this system's.
run_journeys() {
    local journey
    build release "${@/#/test_journeys_}"
    "$root/scripts/windows/wine.sh"
    for journey in "$@"; do
        TESSARINE_WINDOWS_PROGRAMS=$root/build-windows/Tessarine WINEPREFIX=$windows_cache/wine \
            "$root/build/tests/bin/test_journeys_$journey"
    done
}

install_packages "${windows_packages[@]}"
build_small_libraries
case ${1:-} in
    viewer)
        qt=OFF build windows programs
        ;;
    test)
        build_qt_libraries
        build windows
        if [ $# -gt 1 ]; then
            run_journeys "${@:2}"
        else
            xvfb-run --auto-servernum ctest --preset windows --parallel "$(nproc)"
            run_journeys playing arcade levelcomposer sample
        fi
        ;;
    *)
        build_qt_libraries
        build windows programs
        echo "Copy $root/build-windows/Tessarine to Windows. Each program in it starts by a double click."
        ;;
esac
