#!/usr/bin/env bash
# Builds Tessarine for 64-bit Windows on Debian, into one portable folder: build-windows/Tessarine/. What 32-bit games
# load goes into its folder 32-bit/.
#   windows.sh                         everything. The first time it also builds the libraries, Qt among them
#   windows.sh viewer                  only the Viewer and what else needs no Qt
#   windows.sh test                    everything, and runs the tests for Windows in Wine, which takes long
#   windows.sh journey NAME [FILTER]   has one of tests/journeys drive what has been built, in Wine
set -euo pipefail
source "$(dirname "$0")/common.sh"
source "$root/scripts/windows/libraries.sh"

# exports LIBRARY    its functions with their numbers
exports() {
    "$compiler-objdump" --private-headers "$root/build-windows/Tessarine/$1" |
        sed -n '/^\[Ordinal\/Name Pointer\]/,/^$/s/^[[:space:]]*\[ *\([0-9]*\)\].* /\1 /p'
}

# Debian's Wine for 64 bits starts no program that could load these, so they are compared with those that it tries.
build_for_32_bits() {
    local library
    build windows32 programs
    for library in RVPPlugin.dll extensions/desktop/extTvmSystem.dll; do
        [ -n "$(exports "$library")" ]
        diff <(exports "$library") <(exports "32-bit/$library")
    done
}

# The journeys drive the programs for Windows as they drive this system's.
prepare_journeys() {
    # .ci/run has just built them.
    [ -n "${CI:-}" ] || build release "${@/#/test_journeys_}"
    export TESSARINE_WINDOWS_PROGRAMS=$root/build-windows/Tessarine WINEPREFIX=$windows_cache/wine
    "$root/scripts/windows/wine.sh"
}

journey() {
    prepare_journeys "$1"
    local run=("$root/build/tests/bin/test_journeys_$1" --gtest_filter="${2:-*}")
    # On a busy machine Wine can take too long to start.
    "${run[@]}" || "${run[@]}"
}

# Gives the names of those that have failed, and why others were skipped.
run_tests() {
    local failed=0 colleague journeys
    # Without a screen, so that no window takes the keyboard from another test's.
    export WINEPREFIX=$windows_cache/wine-tests
    "$root/scripts/windows/wine.sh" reg add 'HKCU\Software\Wine\Drivers' /v Graphics /d null /f
    # On a busy machine Wine can take too long to start. Files are slow there, so each random test has one run.
    env -u DISPLAY TESSARINE_RUNS="${TESSARINE_RUNS:-1}" ctest --preset windows --parallel "$(nproc)" \
        --repeat until-pass:2 || failed=1

    # One colleague works on Linux, the other on Windows.
    [ -n "${CI:-}" ] || build release test_project_storage
    printf -v colleague '"%s" ' "$root"/{scripts/windows/wine.sh,build-windows/tests/bin/test_project_storage.exe}
    TESSARINE_OTHER_PROGRAM=$colleague "$root/build/tests/bin/test_project_storage" --gtest_filter='SharedProject.Two*' || failed=1

    # The others click where this system's fonts put a button, or put something between a program and Linux.
    journeys=(assetcomposer debugger export hostile levelcomposer textcomposer viewer)
    prepare_journeys "${journeys[@]}"
    ctest --preset release --tests-regex "^journeys_($(IFS='|'; echo "${journeys[*]}"))/" \
        --parallel "$(($(nproc) / 2 + 1))" --repeat until-pass:2 || failed=1
    grep --no-filename --after-context=1 ': Skipped$' "$root"/build{,-windows}/Testing/Temporary/LastTest.log | sort -u || true
    return $failed
}

case $* in
    "" | viewer | test | "journey "*) ;;
    *)
        sed -n 's/^#   //p' "$0" >&2
        exit 2
        ;;
esac
install_packages "${windows_packages[@]}"
case ${1:-} in
    viewer)
        build_small_libraries
        qt=OFF build windows programs
        build_for_32_bits
        ;;
    journey)
        journey "${@:2}"
        ;;
    test)
        build_small_libraries
        build_qt_libraries
        build windows
        build_for_32_bits
        run_tests
        ;;
    *)
        build_small_libraries
        build_qt_libraries
        build windows programs
        build_for_32_bits
        ;;
esac
