# Read by .ci/rondgang: a screen, a user who has never started the program, and that user's hands and eyes.
# Nothing here counts on the speed of the machine. Every wait is for a condition, and GEDULD only ends a hopeless one.

GEDULD=${GEDULD:-120} # seconds

werkmap=$(mktemp -d)
stapnaam="prepare the screen"
programma= # the process id, while it runs
scherm=()  # those of the X server and the window manager

ruimOp() {
    [ -z "$programma" ] || kill -KILL "$programma" 2>/dev/null || true
    [ ${#scherm[@]} -eq 0 ] || kill "${scherm[@]}" 2>/dev/null || true
    wait 2>/dev/null
    if [ -n "${BEWAAR:-}" ]; then echo "The files are kept in $werkmap."; else rm -rf "$werkmap" || true; fi
}
trap ruimOp EXIT
set -E
trap '[ "$BASH_SUBSHELL" -gt 0 ] || faal "this command failed: $BASH_COMMAND"' ERR

stap() {
    stapnaam=$1
    printf '%4d s  %s\n' "$SECONDS" "$stapnaam"
}

faal() {
    trap - ERR
    set +e
    echo "FAILED in the step \"$stapnaam\" (line ${BASH_LINENO[-2]} of $0): $1"
    [ ! -s "$werkmap/scherm" ] || {
        echo "--- The windows; the keys go to \"$(titel)\":"
        wmctrl -l
        echo "--- The clipboard:"
        klembord | head -n 40
    }
    echo "--- The last output of the program:"
    tail -n 20 "$werkmap/uitvoer"
    [ -z "${SCHERMAFDRUK:-}" ] || import -window root "$SCHERMAFDRUK"
    exit 1
}

# wacht WHAT COMMAND...: repeats the command until it succeeds.
wacht() {
    local wat=$1 einde=$((SECONDS + GEDULD))
    shift
    until "$@"; do
        [ -z "$programma" ] || [ -d "/proc/$programma" ] || "$@" || faal "the program ended during the wait for $wat"
        [ $SECONDS -lt $einde ] || faal "waited $GEDULD s for $wat"
        sleep 0.05
    done
}

# ---- the screen and the program

maakScherm() {
    export HOME="$werkmap/thuis" KWISTEL_MAP="$werkmap/programma" XDG_RUNTIME_DIR="$werkmap/looptijd" LC_ALL=C.UTF-8
    unset "${!QT_@}" XDG_{CONFIG,DATA,CACHE}_HOME WAYLAND_DISPLAY SESSION_MANAGER XMODIFIERS
    export XDG_CURRENT_DESKTOP=GNOME # there some keys do other things than on a bare screen
    mkdir -m 700 "$HOME" "$XDG_RUNTIME_DIR"
    touch "$werkmap/uitvoer"
    # Without -r a key repeats when the machine is slow to release it. Without -noreset the server starts anew
    # whenever its last client leaves, and turns away who comes just then.
    Xvfb -displayfd 3 -screen 0 1280x1024x24 -nolisten tcp -noreset -r 3>"$werkmap/scherm" 2>>"$werkmap/uitvoer" &
    scherm+=($!)
    wacht "the X server" test -s "$werkmap/scherm"
    export DISPLAY=":$(<"$werkmap/scherm")"
    openbox --sm-disable --startup "touch '$werkmap/beheerd'" >>"$werkmap/uitvoer" 2>&1 &
    scherm+=($!)
    wacht "the window manager" test -e "$werkmap/beheerd"
}

start() {
    "$@" >>"$werkmap/uitvoer" 2>&1 &
    programma=$!
}

# True when no thread of the program or of the screen runs or waits for a processor or the disk, several times in a
# row. A busy machine can't make this true too early, as it can a pause.
inRust() {
    local proces
    for _ in 1 2 3; do
        for proces in "${scherm[@]}" $programma; do
            [[ $(cat /proc/"$proces"/task/*/stat 2>/dev/null) != *') '[RD]' '* ]] || return 1
        done
        sleep 0.02
    done
}
rust() { wacht "the program to finish its work" inRust; }

# ---- hands

toets() {
    local naam
    for naam in "$@"; do
        xdotool key "$naam"
        rust
    done
}

tik() {
    xdotool type -- "$1"
    rust
}

# ---- windows, which are named by a shell pattern for their caption

titel() { xdotool getwindowfocus getwindowname 2>/dev/null; }

# Sets vensterId.
isOpen() {
    local bijschrift
    while read -r vensterId _ _ bijschrift; do
        [[ $bijschrift != $1 ]] || return 0
    done < <(wmctrl -l 2>/dev/null)
    return 1
}
isDicht() { wmctrl -l >/dev/null 2>&1 && ! isOpen "$1"; }

krijgtToetsen() {
    isOpen "$1" && inRust || return 1
    [[ $(titel) != $1 ]] || return 0
    wmctrl -i -a "$vensterId" 2>/dev/null
    return 1
}

# Waits for the window and brings it to the front.
venster() { wacht "the window \"$1\"" krijgtToetsen "$1"; }

# Presses a key that ends the window.
beantwoord() {
    venster "$1"
    toets "$2"
    wacht "the window \"$1\" to go" isDicht "$1"
}

# With the close button, which a window that is still at work may refuse.
gaatDicht() {
    ! isOpen "$1" || wmctrl -i -c "$vensterId" 2>/dev/null
    inRust && isDicht "$1"
}
sluit() { wacht "the window \"$1\" to close" gaatDicht "$1"; }

isGeeindigd() {
    [ -d "/proc/$programma" ] || return 0
    ! krijgtToetsen Vraag || toets Return
    return 1
}

# Presses the close button of the active window, which is the main one, and says yes to every question.
beeindig() {
    local uitgang=0
    wmctrl -c :ACTIVE:
    wacht "the end of the program" isGeeindigd
    wait "$programma" || uitgang=$?
    programma=
    [ $uitgang -eq 0 ] || faal "the program ended with exit code $uitgang"
}

# ---- eyes

klembord() { timeout 10 xclip -selection clipboard -o 2>/dev/null; }

# Presses Tab until the cursor is in the field with this text, which is then selected.
heeftVeld() {
    toets Tab ctrl+a ctrl+c
    [ "$(klembord)" = "$1" ]
}
naarVeld() { wacht "a field with \"$1\"" heeftVeld "$1"; }

# Waits until the page in the preview, as the browser engine copies it, holds all these texts.
PAGINA='/*.htm*'
paginaToont() {
    local pagina tekst
    krijgtToetsen "$PAGINA" || return 1
    toets ctrl+a ctrl+c
    pagina=$(klembord)
    for tekst in "$@"; do
        [[ $pagina == *"$tekst"* ]] || return 1
    done
}
pagina() { wacht "a page with: $*" paginaToont "$@"; }

# bevat FILE PATTERN...
bevat() {
    local patroon
    for patroon in "${@:2}"; do
        grep -aq -- "$patroon" "$1" || faal "$1 has no line with \"$patroon\":"$'\n'"$(head -n 150 "$1")"
    done
}
