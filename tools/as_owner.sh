# `. as_owner.sh` sets $as_owner, the words before all that root should leave alone: who comes by sudo or su, in a
# folder of his own, builds and plays as himself. Else the next start could use neither the build nor the saved game.
as_owner=()
owner=$(stat -c %u "$top")
if [ "$owner" -eq 0 ]; then
    return
elif [ "$owner" -eq "$(id -u)" ]; then
    if [ -n "$(find "$top"/build*/ -user root -print -quit 2>/dev/null)" ]; then
        echo "Taking over what an earlier start has built as root. If it saved a game, that goes on with: sudo ./play"
        sudo chown -R "$owner" "$top"/build*/
    fi
elif [ "$(id -u)" -eq 0 ] && [ "$owner" = "${SUDO_UID:-$(cat /proc/self/loginuid 2>/dev/null)}" ]; then
    as_owner=(setpriv --reuid "$owner" --regid "$(id -g "$owner")" --init-groups env
        HOME="$(getent passwd "$owner" | cut -d: -f6)" XDG_RUNTIME_DIR="/run/user/$owner")  # there is the sound
    mkdir -p "$top/build"
    chown -R "$owner" "$top"/build*/
fi
