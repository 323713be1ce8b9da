# Shared by the scripts of this folder: installing what is missing, and building.

root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

# install_packages [PACKAGE...]    those of packages.txt, and these too
install_packages() {
    if ! command -v dpkg-query >/dev/null; then
        echo "This is not a Debian system: install the equivalents of scripts/packages.txt yourself." >&2
        return
    fi
    local known package missing=()
    known=$(dpkg-query --show --showformat='${Package} ${db:Status-Status}\n')
    for package in $(sed 's/#.*//' "$root/scripts/packages.txt") "$@"; do
        grep -qxF "$package installed" <<<"$known" || missing+=("$package")
    done
    [ ${#missing[@]} -gt 0 ] || return 0

    echo "Installing: ${missing[*]}"
    local apt=(env DEBIAN_FRONTEND=noninteractive apt-get)
    [ "$(id -u)" -eq 0 ] || apt=(sudo "${apt[@]}")
    "${apt[@]}" update
    "${apt[@]}" install --yes --no-install-recommends "${missing[@]}"
}

# What only the mobile extensions need. The JDK is large, so packages.txt leaves it to those who build them.
extension_packages=(openjdk-17-jdk-headless rapidjson-dev)

# What only the build for Windows needs, and Wine to try it.
windows_packages=(dpkg-dev g++-mingw-w64-i686-posix g++-mingw-w64-x86-64-posix libz-mingw-w64-dev make nasm tcl wine
    wine64 xz-utils)

# build PRESET [TARGET...]    with extensions=ON in its environment, the mobile extensions too; with qt=OFF, no editors
build() {
    local preset=$1 werror=OFF
    shift
    [ -z "${CI:-}" ] || werror=ON
    cd "$root"
    cmake --preset "$preset" -DTESSARINE_WERROR=$werror -DTESSARINE_EXTENSIONS="${extensions:-OFF}" \
        -DTESSARINE_QT="${qt:-ON}" --log-level=WARNING
    # Lets several clones share one compiler cache.
    CCACHE_BASEDIR=$root CCACHE_NOHASHDIR=1 cmake --build --preset "$preset" --parallel "$(nproc)" --target "${@:-all}"
}
