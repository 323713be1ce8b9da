#!/usr/bin/env bash
# Installs what is missing, builds the programs and starts them on a working copy of the sample game.
#   scripts/run.sh         opens it in LevelComposer, where F5 plays it
#   scripts/run.sh play    plays it at once
# Without a display it exports the game into a playable folder.
set -euo pipefail
source "$(dirname "$0")/common.sh"

if [ $# -gt 1 ] || [ "${1:-play}" != play ]; then
    echo "Usage: scripts/run.sh [play]" >&2
    exit 2
fi

bin=$root/build/bin
workspace=$root/workspace
project=$workspace/Fireflies

export_playable() {
    local builds playable=$workspace/Fireflies-playable
    builds=$(mktemp -d)
    "$bin/Export" project_path "$project/Fireflies.ridova" path "$builds" platformTypeId 8

    # Of the two folders that an export makes, the build is the one with the platform's name in front.
    local build=("$builds"/*_Fireflies_*)
    rm -rf "$playable"
    mkdir "$playable"
    cp -R "${build[0]}"/common/. "${build[0]}"/platforms/*/. "$project"/{app.icf,viewer.xml} \
        "$bin"/{viewer,res,shaders} "$playable"
    rm -rf "$builds"
    echo "There is no display, so the sample game was exported to $playable"
    echo "On a desktop, start it with: cd '$playable' && ./viewer"
}

install_packages
build release programs

# Made once, so that what you change in it stays.
if [ ! -d "$project" ]; then
    mkdir -p "$workspace"
    cp -R "$root/samples/Fireflies" "$project"
fi

if [ -z "${DISPLAY:-}${WAYLAND_DISPLAY:-}" ]; then
    export_playable
elif [ $# -eq 1 ]; then
    cd "$project"
    exec "$bin/viewer"
else
    exec "$bin/LevelComposer" "$project/Fireflies.ridova"
fi
