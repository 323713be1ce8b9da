# The libraries for Windows, which Debian has as source only. Each is built once; an interrupted run goes on from there.

windows_cache=${XDG_CACHE_HOME:-$HOME/.cache}/tessarine/windows
libraries=$windows_cache/libraries
compiler=x86_64-w64-mingw32

# source_apt PROGRAM ARGUMENT...    apt for Debian's sources, which leaves this system's own settings alone
source_apt() {
    local folder=$windows_cache/apt
    "$1" --option Dir::Etc::sourcelist=/dev/null --option Dir::Etc::sourceparts="$folder/sources" \
        --option Dir::State::lists="$folder/lists" --option Dir::Cache="$folder" --option APT::Sandbox::User="$(id -un)" \
        --quiet "${@:2}"
}

# Asks again after a day, since Debian replaces a package's source when it mends something.
update_sources() {
    local folder=$windows_cache/apt file
    [ -z "$(find "$folder/updated" -mtime -1 2>/dev/null)" ] || return 0
    mkdir -p "$folder"/{sources,lists/partial,archives/partial}
    for file in /etc/apt/sources.list /etc/apt/sources.list.d/*; do
        case $file in
            *.sources) sed 's/^Types:.*/Types: deb-src/' "$file" >"$folder/sources/${file##*/}" ;;
            *.list) [ ! -e "$file" ] || sed -n 's/^deb /deb-src /p' "$file" >"$folder/sources/${file##*/}" ;;
        esac
    done
    source_apt apt-get update
    touch "$folder/updated"
}

# fetch PACKAGE FOLDER    unpacks a package's source, in the newest version that can be had
fetch() {
    local package=$1 folder=$2 draft=$2.draft version
    [ ! -d "$folder" ] || return 0
    update_sources
    for version in $(source_apt apt-cache showsrc --only-source "$package" | sed -n 's/^Version: //p' | sort -rVu); do
        rm -rf "$draft"
        mkdir -p "$draft"
        # A mirror can lack Debian's own changes, without which a library builds as well.
        if (cd "$draft" && source_apt apt-get source --only-source "$package=$version") ||
            (cd "$draft" && source_apt apt-get source --only-source --tar-only "$package=$version" && tar -xf ./*.tar.*); then
            mv "$draft"/*/ "$folder"
            rm -rf "$draft"
            return 0
        fi
    done
    echo "The source of $package could not be downloaded." >&2
    return 1
}

# library NAME PACKAGE    builds one library with its function build_NAME, inside the package's source
library() {
    local name=$1
    ! is_built "$name" || return 0
    echo "Building $name for Windows"
    mkdir -p "$windows_cache/sources" "$libraries"/{built,bin,include,lib/pkgconfig}
    {
        # Another clone may be at it, or what an interrupted run has left running.
        flock 9
        is_built "$name" || build_library "$@"
    } 9>"$windows_cache/sources/$name.turn"
}

recipe_of() { declare -f "build_$1" | sha1sum; }
is_built() { [ "$(cat "$libraries/built/$1" 2>/dev/null)" = "$(recipe_of "$1")" ]; }

build_library() {
    local name=$1 package=$2 work=$windows_cache/sources/$1 failed
    # The functions change the sources, mostly in ways that work once. Only Qt takes so long that it is gone on with.
    [[ $name == qt* ]] || rm -rf "$work"
    set +e
    (
        set -e
        if [ -n "$package" ]; then
            exec {turn}>"$windows_cache/turn"
            flock $turn
            fetch "$package" "$work"
            exec {turn}>&-
        fi
        mkdir -p "$work"
        cd "$work"
        "build_$name"
    ) >"$work.log" 2>&1
    failed=$?
    set -e
    if [ $failed -ne 0 ]; then
        tail -n 30 "$work.log" >&2
        echo "Building $name for Windows failed; $work.log tells more. Start this again to go on from there." >&2
        exit 1
    fi
    recipe_of "$name" >"$libraries/built/$name"
    rm -rf "$work" "$work.log"
}

# with_cmake [OPTION...]    builds and installs a static library that has a CMakeLists.txt
with_cmake() {
    cmake -G Ninja -S . -B build-windows -DCMAKE_TOOLCHAIN_FILE="$root/cmake/WindowsToolchain.cmake" \
        -DCMAKE_INSTALL_PREFIX="$libraries" -DCMAKE_INSTALL_LIBDIR:STRING=lib -DCMAKE_BUILD_TYPE=Release \
        -DBUILD_SHARED_LIBS=OFF -DBUILD_TESTING=OFF "$@"
    cmake --build build-windows --parallel "$(nproc)"
    cmake --install build-windows
}

# with_configure [OPTION...]    prepares a static library that has a configure script
with_configure() {
    ./configure --host=$compiler --prefix="$libraries" --disable-shared CFLAGS="-O2 -ffunction-sections" "$@"
}

# by_hand NAME [FLAG...] SOURCE...    compiles a library that has no build for Windows
by_hand() {
    local archive=$libraries/lib/lib$1.a argument flags=() sources=()
    for argument in "${@:2}"; do
        case $argument in
            -*) flags+=("$argument") ;;
            *) sources+=("$argument") ;;
        esac
    done
    printf '%s\0' "${sources[@]}" | xargs -0 -n 4 -P "$(nproc)" "$compiler-gcc-posix" -O2 -ffunction-sections \
        -fdata-sections -I. -I"$libraries/include" "${flags[@]}" -c
    rm -f "$archive"
    "$compiler-ar" rcs "$archive" ./*.o
}

# install_headers FOLDER FILE...
install_headers() {
    mkdir -p "$libraries/include/$1"
    cp "${@:2}" "$libraries/include/$1"
}

# describe NAME LIBRARIES [FOLDER...]    lets pkg-config find a library that brings no file for it
describe() {
    local name=$1 linked=$2 flags=-I$libraries/include
    shift 2
    printf 'Name: %s\nDescription: %s\nVersion: 1\nLibs: -L%s %s\nCflags: %s\n' "$name" "$name" "$libraries/lib" "$linked" \
        "$flags ${*/#/$flags/}" >"$libraries/lib/pkgconfig/$name.pc"
}

build_zlib() {
    cp /usr/$compiler/lib/libz.a "$libraries/lib"
    install_headers . /usr/$compiler/include/{zlib,zconf}.h
    describe zlib -lz
    describe gl -lopengl32
}

build_sdl2() {
    # The table for replacing the library at run time would keep every function.
    sed -i 's/SDL_DYNAMIC_API 1/SDL_DYNAMIC_API 0/' src/dynapi/SDL_dynapi.h
    with_cmake -DSDL_SHARED=OFF -DSDL_TEST=OFF -DSDL_{RENDER,JOYSTICK,HAPTIC,HIDAPI,SENSOR,POWER}=OFF
    # The programs have a main function of their own.
    sed -i 's/-lmingw32\|-mwindows\|-lSDL2main\|-Dmain=SDL_main//g' "$libraries/lib/pkgconfig/sdl2.pc"
}

build_jpeg() { with_cmake -DENABLE_SHARED=OFF -DWITH_TURBOJPEG=OFF; }
build_googletest() {
    # Its own regular expressions for Windows are poor ones.
    sed -i '1i #include <regex>
        s/is_valid_ = ValidateRegex(regex)/is_valid_ = true/
        s/return re.is_valid_ && MatchRegexAnywhere(re.full_pattern_, str)/return std::regex_match(str, std::regex(re.pattern_))/
        s/return re.is_valid_ && MatchRegexAnywhere(re.pattern_, str)/return std::regex_search(str, std::regex(re.pattern_))/' \
        googletest/src/gtest-port.cc
    with_cmake
}

build_cjson() {
    by_hand cjson -DCJSON_HIDE_SYMBOLS cJSON.c
    install_headers cjson cJSON.h
    describe libcjson -lcjson cjson
}

build_jsoncpp() {
    by_hand jsoncpp -Iinclude src/lib_json/*.cpp
    install_headers json include/json/*.h
    describe jsoncpp -ljsoncpp
}

build_png() {
    cp scripts/pnglibconf.h.prebuilt pnglibconf.h
    by_hand png png{,error,get,mem,pread,read,rio,rtran,rutil,set,trans,wio,write,wtran,wutil}.c
    install_headers . png.h pngconf.h pnglibconf.h
    describe libpng "-lpng -lz"
}

build_box2d() {
    by_hand box2d -Iinclude -Isrc src/*/*.cpp
    install_headers box2d include/box2d/*.h
    describe box2d -lbox2d box2d
}

build_harfbuzz() {
    by_hand harfbuzz -fno-exceptions -fno-rtti src/harfbuzz.cc
    install_headers harfbuzz src/hb*.h
    describe harfbuzz -lharfbuzz harfbuzz
}

build_fribidi() {
    with_configure
    make -C lib install
    make install-pkgconfigDATA
}

build_tinyxml() {
    by_hand tinyxml -DTIXML_USE_STL tinyxml{,error,parser}.cpp tinystr.cpp
    install_headers . tinyxml.h tinystr.h
    describe tinyxml -ltinyxml
}

build_md() {
    mkdir -p sys
    touch config.h sys/cdefs.h
    by_hand md -Iinclude src/md5.c
    install_headers . include/md5.h
    describe libmd -lmd
}

build_deflate() {
    by_hand deflate lib/*.c lib/x86/*.c
    install_headers . libdeflate.h
    describe libdeflate -ldeflate
}

build_squish() {
    by_hand squish -DSQUISH_USE_SSE=2 -msse2 *.cpp
    install_headers . squish.h
}

build_stb() {
    by_hand stb stb_rect_pack_truetype.c
    install_headers stb ./*.h
    describe stb -lstb stb
}

build_hunspell() {
    # Otherwise it finds no dictionary in a folder whose name this machine's code page lacks.
    sed -i '1i #include <filesystem>
        s/stream.open(path, mode)/stream.open(std::filesystem::u8path(path), mode)/' src/hunspell/csutil.cxx
    by_hand hunspell -DHUNSPELL_STATIC src/hunspell/*.cxx
    install_headers hunspell src/hunspell/*.{h,hxx}
    describe hunspell -lhunspell hunspell
}

build_sqlite() {
    ./configure
    make sqlite3.c
    by_hand sqlite3 -DSQLITE_THREADSAFE=1 sqlite3.c
    install_headers . sqlite3.h
    describe sqlite3 -lsqlite3
}

build_ogg() { with_cmake -DINSTALL_DOCS=OFF; }
build_vorbis() { with_cmake; }
build_flac() { with_cmake -DBUILD_PROGRAMS=OFF -DBUILD_EXAMPLES=OFF -DBUILD_DOCS=OFF -DINSTALL_MANPAGES=OFF -DBUILD_CXXLIBS=OFF; }
build_opus() {
    with_configure --disable-doc --disable-extra-programs
    make --jobs="$(nproc)" install
}
build_sndfile() {
    # The Viewer writes no sounds, and the encoders are large.
    sed -i 's/psf->file.mode == SFM_\(WRITE\|RDWR\)/0/; /psf->command = /d' src/{flac,ogg*}.c
    with_cmake -DCMAKE_C_FLAGS="-DFLAC__NO_DLL -ffunction-sections -fdata-sections" -DBUILD_PROGRAMS=OFF \
        -DBUILD_EXAMPLES=OFF -DENABLE_MPEG=OFF -DENABLE_CPACK=OFF
}

build_theora() {
    local name sources=()
    for name in apiwrapper bitpack decapiwrapper decinfo decode dequant fragment huffdec idct info internal quant state; do
        sources+=("lib/$name.c")
    done
    by_hand theoradec -Iinclude "${sources[@]}"
    install_headers theora include/theora/*.h
    describe theoradec "-ltheoradec -logg"
}

build_qtbase() {
    # Debian leaves out what the tablet feature needs.
    [ -e Makefile ] || MAKEFLAGS=--jobs=$(nproc) ./configure -opensource -confirm-license -release -static -static-runtime -prefix "$libraries" \
        -xplatform win32-g++ -device-option CROSS_COMPILE=$compiler- -I "$libraries/include" -L "$libraries/lib" \
        -opengl desktop -no-dbus -no-icu -no-openssl -system-zlib -system-libpng -system-libjpeg -system-harfbuzz \
        -qt-pcre -qt-freetype -nomake examples -nomake tests -nomake tools \
        -no-feature-tabletevent -no-feature-direct2d -no-feature-sql
    make --jobs="$(nproc)"
    make install
}

with_qmake() {
    [ -e Makefile ] || "$libraries/bin/qmake"
    make --jobs="$(nproc)"
    make install
}

build_qtsvg() { with_qmake; }
build_qtmultimedia() { with_qmake; }

build_quazip() {
    local name
    cd quazip
    sed -i 's/^#ifdef QUAZIP_STATIC/#if 1/' quazip_global.h
    for name in quagzipfile quaziodevice quazipfile; do
        "$libraries/bin/moc" $name.h -o moc_$name.cpp
    done
    by_hand quazip -I"$libraries/include/QtCore" ./*.c ./*.cpp
    install_headers quazip5 ./*.h
    describe quazip "-lquazip -lz"
}

# The Viewer loads this one at its first request. It trusts the certificates that Windows does.
build_curl() {
    with_cmake -DBUILD_SHARED_LIBS=ON -DBUILD_CURL_EXE=OFF -DHTTP_ONLY=ON -DCURL_USE_SCHANNEL=ON -DENABLE_UNICODE=ON \
        -DCURL_USE_LIBSSH2=OFF
}

build_lame() {
    with_configure --disable-frontend --disable-decoder
    make --jobs="$(nproc)" install
}

# ffmpeg.exe, which makes MP3 files, and ffmpeg.dll, which the Viewer loads for the sounds and videos that it cannot
# read itself.
build_ffmpeg() {
    ./configure --target-os=mingw32 --arch=x86_64 --enable-cross-compile --cross-prefix=$compiler- \
        --prefix="$libraries" --extra-cflags="-I$libraries/include" --extra-ldflags="-L$libraries/lib -static" \
        --disable-everything --disable-autodetect --disable-doc --disable-network --disable-avdevice \
        --disable-ffplay --disable-ffprobe --enable-w32threads --enable-libmp3lame --enable-protocol=file \
        --enable-demuxer=asf,avi,matroska,mov,mp3,mpegps,ogg,wav \
        --enable-decoder=aac,h264,hevc,mp3float,mpeg1video,mpeg2video,mpeg4,msmpeg4v1,msmpeg4v2,msmpeg4v3 \
        --enable-decoder=pcm_s16le,pcm_u8,theora,vc1,vorbis,vp8,vp9,wmapro,wmav1,wmav2,wmv1,wmv2,wmv3 \
        --enable-parser=aac,h264,hevc,mpegaudio,mpeg4video,mpegvideo,vc1,vp8,vp9 \
        --enable-muxer=mp3 --enable-encoder=libmp3lame --enable-filter=aresample,aformat,anull
    make --jobs="$(nproc)"
    make install
    local archives=(lib{avformat,avcodec,swresample,swscale,avutil}/*.a)
    {
        echo EXPORTS
        $compiler-nm --defined-only "${archives[@]}" | sed -nE 's/.* T ((av|avcodec|avformat|swr|sws)_\w+)$/\1/p' | sort -u
    } >ffmpeg.def
    $compiler-gcc -shared -static -s -Wl,--gc-sections -o "$libraries/bin/ffmpeg.dll" ffmpeg.def \
        -L"$libraries/lib" -Wl,--start-group "${archives[@]}" -Wl,--end-group -lmp3lame -lbcrypt -lole32 -luser32
}

# Only the encoder, which Export starts.
build_jxr() {
    sed -i 's/_byteswap_ulong/swapBytes/' image/*/*.c
    rm image/*/*_x86.c
    $compiler-gcc-posix -O2 -s -static -w -UWIN32 -D__LP64__ -D__ANSI__ -DDISABLE_PERF_MEASUREMENT -I. -Icommon/include \
        -Iimage/sys -Ijxrgluelib -Ijxrtestlib image/*/*.c jxrgluelib/*.c jxrtestlib/*.c jxrencoderdecoder/JxrEncApp.c \
        -o "$libraries/bin/JxrEncApp.exe"
}

# libraries NAME=PACKAGE...    builds several side by side
libraries() {
    local one job jobs=() failed=
    for one in "$@"; do
        library "${one%=*}" "${one#*=}" &
        jobs+=($!)
    done
    for job in "${jobs[@]}"; do
        wait "$job" || failed=1
    done
    [ -z "$failed" ] || exit 1
}

build_small_libraries() {
    libraries zlib= ogg=libogg cjson=cjson jsoncpp=libjsoncpp jpeg=libjpeg-turbo sdl2=libsdl2 opus=opus box2d=box2d \
        harfbuzz=harfbuzz fribidi=fribidi tinyxml=tinyxml md=libmd deflate=libdeflate squish=libsquish stb=libstb \
        hunspell=hunspell sqlite=sqlite3 googletest=googletest lame=lame jxr=jxrlib
    libraries ffmpeg=ffmpeg curl=curl png=libpng1.6 vorbis=libvorbis theora=libtheora flac=flac
    library sndfile libsndfile
}

build_qt_libraries() {
    library qtbase qtbase-opensource-src
    libraries qtsvg=qtsvg-opensource-src qtmultimedia=qtmultimedia-opensource-src \
        quazip=libquazip
}

has_qt_libraries() {
    [ -e "$libraries/built/quazip" ]
}
