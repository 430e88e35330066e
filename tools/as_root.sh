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
        echo "Only the administrator may do that. If you know root's password, start it once with: su -c ./play" >&2
        exit 1
    fi
}

# hand_over FOLDER WHAT...: the folder's owner gets what `find WHAT...` finds of root's, if he or root starts it.
hand_over() {
    [[ $EUID -eq 0 && ! -O $1 || $EUID -ne 0 && -O $1 ]] || return 0
    local left
    mapfile -d '' left < <(find "${@:2}" -user root -prune -print0 2>/dev/null)
    [ ${#left[@]} -gt 0 ] || return 0
    [ $EUID -eq 0 ] || echo "Taking over ${left[0]}, which an earlier start has left to root."
    as_root chown -R --from=root --reference="$1" "${left[@]}" || true
}
