#!/usr/bin/env bash
# Installs what is missing, builds the programs and starts them on a working copy of a sample game.
#   scripts/run.sh [SAMPLE]         opens it in LevelComposer, where F5 plays it
#   scripts/run.sh play [SAMPLE]    plays it at once
# SAMPLE is a folder of samples/, and Fireflies unless it is given. Without a display it is exported into a playable folder.
set -euo pipefail
source "$(dirname "$0")/common.sh"

play=
if [ "${1:-}" = play ]; then
    play=1
    shift
fi
sample=${1:-Fireflies}
# Beside it lies the Viewer's copy, project.ridova.
files=("$root/samples/$sample"/[[:upper:]]*.ridova)
if [ $# -gt 1 ] || [ ! -f "${files[0]}" ]; then
    echo "Usage: scripts/run.sh [play] [SAMPLE], where SAMPLE is one of: $(cd "$root/samples" && echo *)" >&2
    exit 2
fi
file=${files[0]##*/}

bin=$root/build/bin
workspace=$root/workspace
project=$workspace/$sample

export_playable() {
    local builds playable=$project-playable
    builds=$(mktemp -d)
    "$bin/Export" project_path "$project/$file" path "$builds" platformTypeId 8

    # Of the two folders that an export makes, the build is the one with the platform's name in front.
    local build=("$builds"/*_"${file%.ridova}"_*)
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

# Made once, so that what you change in it stays. An interrupted copy is begun anew.
if [ ! -d "$project" ]; then
    mkdir -p "$workspace"
    rm -rf "$project.draft"
    cp -R "$root/samples/$sample" "$project.draft"
    mv "$project.draft" "$project"
fi

if [ -z "${DISPLAY:-}${WAYLAND_DISPLAY:-}" ]; then
    export_playable
elif [ -n "$play" ]; then
    cd "$project"
    exec "$bin/viewer"
else
    exec "$bin/LevelComposer" "$project/$file"
fi
