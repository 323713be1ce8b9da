#!/usr/bin/env bash
# Builds Tessarine for 64-bit Windows on Debian, into one portable folder: build-windows/Tessarine/.
#   windows.sh                         everything. The first time it also builds the libraries, Qt among them
#   windows.sh viewer                  only the Viewer and what else needs no Qt
#   windows.sh test                    tries the Viewer, and how files are handled, in Wine
#   windows.sh journey NAME [FILTER]   has one of tests/journeys drive what has been built, in Wine
set -euo pipefail
source "$(dirname "$0")/common.sh"
source "$root/scripts/windows/libraries.sh"

# The journeys drive the programs for Windows as they drive this system's.
journey() {
    # .ci/run has just built them.
    [ -n "${CI:-}" ] || build release "test_journeys_$1"
    "$root/scripts/windows/wine.sh"
    local run=(env TESSARINE_WINDOWS_PROGRAMS="$root/build-windows/Tessarine" WINEPREFIX="$windows_cache/wine"
        "$root/build/tests/bin/test_journeys_$1" --gtest_filter="${2:-*}")
    # On a busy machine Wine can take too long to start.
    "${run[@]}" || "${run[@]}"
}

install_packages "${windows_packages[@]}"
case ${1:-} in
    viewer)
        build_small_libraries
        qt=OFF build windows programs
        ;;
    journey)
        journey "${@:2}"
        ;;
    test)
        build_small_libraries
        qt=OFF build windows programs test_common_files test_common_formats
        for name in files formats; do
            "$root/scripts/windows/wine.sh" "$root/build-windows/tests/bin/test_common_$name.exe"
        done
        journey viewer 'CoinGame.*'
        ;;
    *)
        build_small_libraries
        build_qt_libraries
        build windows programs
        ;;
esac
