# `. common.sh`: what ./play, ./check and the scripts beside this one share.
# What ends one of them unforeseen may have said nothing, so it is named. On a full disk, programs say much, but seldom
# why.
trap 'echo "$0 has failed at: $BASH_COMMAND" >&2
    ! df --output=avail -m . | grep -qxE " *[0-9]{1,2}" || echo "The disk of $PWD is full. Building needs 1000 MB." >&2' ERR
trap 'exit 130' INT  # Ctrl+C needs no words

# $clang ends the names of clang's programs and packages. The game is built with number 19, or where Debian has that no
# more, with the newer one of Debian's own choice, whose names have no number.
clang=-19
[[ -e /usr/bin/clang++$clang || $(dpkg-query -W -f '${Version}' clang 2>/dev/null) < 1:19 ]] || clang=

# What the game is compiled from. When one of these changes, the build begins afresh.
libraries=(
    libc6-dev linux-libc-dev libsdl2-dev libpulse-dev libx11-dev libxi-dev libvorbis-dev libgles-dev libegl-dev libglm-dev
    libbullet-dev librecast-dev libfreetype-dev libharfbuzz-dev libpugixml-dev nlohmann-json3-dev libpng-dev
    libturbojpeg0-dev libcurl4-openssl-dev libgtest-dev libgmock-dev
)

# $player is who has come to root by sudo or su. In a container nobody has: root plays, in the home that he was given.
player=$EUID home=~
if [ $EUID -eq 0 ]; then
    IFS=: read -r _ _ player group _ home _ <<<"$(getent passwd "${SUDO_UID:-$(cat /proc/self/loginuid 2>/dev/null)}" root)"
    if [ "$player" -eq 0 ]; then home=~; else export HOME=~root; fi  # `sudo -E` keeps the player's home,
    export PATH=$PATH:/usr/sbin:/sbin                                # and su his path
fi

as_root() {
    if [ $EUID -eq 0 ]; then
        "$@"
    elif command -v sudo >/dev/null && sudo true; then
        sudo "$@"
    else
        echo "This step needs sudo. Without it, start the same once as root, for example with: su -c ./play" >&2
        exit 1
    fi
}

# hand_over FOLDER WHAT...: the folder's owner gets what `find WHAT...` finds of root's, if he or root starts it. So what
# root builds or saves for somebody is his afterwards, and his next start can do without root.
hand_over() {
    [[ $EUID -eq 0 && ! -O $1 || $EUID -ne 0 && -O $1 ]] || return 0
    local left
    mapfile -d '' left < <(find "${@:2}" -user root -prune -print0 2>/dev/null)
    [ ${#left[@]} -gt 0 ] || return 0
    [ $EUID -eq 0 ] || echo "Taking over ${left[0]}, which an earlier start has left to root."
    as_root chown -R --from=root --reference="$1" "${left[@]}" || true
}

# take_turns FOLDER building: does this only once at a time with that folder. Another ./play waits here until this script
# has ended, since the lock is the folder itself.
take_turns() {
    exec {turn}<"$1"
    flock -w 2 "$turn" && return
    echo "Another ./play or ./check is $2 here. Waiting for it..." >&2
    flock "$turn"
}
