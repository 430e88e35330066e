# `. as_root.sh` offers what only root may do. What root builds or saves for somebody belongs to him afterwards, so that
# his next start can do without root.
if [ $EUID -eq 0 ]; then
    export PATH=$PATH:/usr/sbin:/sbin  # su keeps the player's path,
    [ -O ~ ] || export HOME=~root      # and `sudo -E` his home
fi

as_root() {
    if [ $EUID -eq 0 ]; then
        "$@"
    elif command -v sudo >/dev/null && sudo true; then
        sudo "$@"
    else
        echo "This needs root, and sudo does not help. Start it once with su, as in: su -c ./play" >&2
        exit 1
    fi
}

# hand_over FOLDER WHAT...: the folder's owner gets what `find WHAT...` finds of root's.
hand_over() {
    if [ $EUID -eq 0 ] && [ -O "$1" ]; then return; fi
    local owner left
    owner=$(stat -c %u:%g "$1") || return 0
    mapfile -t left < <(find "${@:2}" -user root -prune 2>/dev/null)
    if [[ $owner == 0:* || ${#left[@]} -eq 0 ]]; then return; fi
    [ $EUID -eq 0 ] || echo "Taking over ${left[0]}, which an earlier start has left to root."
    as_root chown -R --from=root "$owner" "${left[@]}" || true
}
