# Read by ./start, ./test and .ci/run: what the system must have, and how the program is built.
# This is the one list of Debian packages. CMakeLists.txt names the same libraries.

# To build the program and to use it: compiler, libraries, a font, what opens files and web pages, time zones.
PAKKETTEN=(
    g++ cmake ninja-build ccache lld pkg-config
    qt6-base-dev qt6-svg-dev qt6-webengine-dev libqt6webenginecore6-bin libicu-dev libzip-dev zlib1g-dev libmd-dev
    libqscintilla2-qt6-dev qt6-image-formats-plugins qt6-translations-l10n fonts-dejavu-core xdg-utils ca-certificates tzdata
)
# To test it as well: libraries, a screen with a window manager, and the hands and eyes of .ci/rondgang.
TESTPAKKETTEN=(clang-format libgtest-dev libbenchmark-dev xvfb openbox wmctrl xdotool xclip unzip)

BRON=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

# installeer PAKKET...: asks apt only for what is missing, so that a second run costs nothing.
installeer() {
    local aanwezig pakket ontbreekt=()
    aanwezig=$(dpkg-query -W -f='${db:Status-Status} ${Package}\n' "$@" 2>/dev/null || true)
    for pakket in "$@"; do
        grep -qxF "installed $pakket" <<<"$aanwezig" || ontbreekt+=("$pakket")
    done
    [ ${#ontbreekt[@]} -gt 0 ] || return 0
    echo "Installing: ${ontbreekt[*]}"
    local beheerder=()
    if [ "$(id -u)" -ne 0 ]; then
        command -v sudo >/dev/null || { echo "Installing packages needs root or sudo." >&2; return 1; }
        beheerder=(sudo)
    fi
    "${beheerder[@]}" apt-get update -q
    "${beheerder[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -yq --no-install-recommends "${ontbreekt[@]}"
}

# bouw SOORT OPTIE...: configures build/SOORT once and builds what changed.
bouw() {
    local map="$BRON/build/$1"
    shift
    [ -f "$map/build.ninja" ] || cmake -S "$BRON" -B "$map" -G Ninja "$@"
    # A compiler takes up to a gigabyte: no more of them than fit in memory.
    local kernen plaatsen
    kernen=$(nproc)
    plaatsen=$(awk '/^MemAvailable/ { print int($2 / 1000000) + 1 }' /proc/meminfo)
    cmake --build "$map" -j $((kernen < plaatsen ? kernen : plaatsen))
}
