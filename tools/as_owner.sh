# `. as_owner.sh` in the script $self: who starts it as root, by sudo or su, in a folder of his own builds and plays as
# himself all the same. Else the build and the saved game would be root's, and the next start could use neither.
top=${self%/*}
owner=$(stat -c %u "$top")
if [ "$(id -u)" -ne 0 ]; then
    # Older starts as root did leave them to root.
    if [ -O "$top" ] && [ -n "$(find "$top"/build* ! -user "$owner" -print -quit 2>/dev/null)" ]; then
        echo "Taking over what an earlier start has built as root"
        exec sudo "$self" "$@"
    fi
elif [ "$owner" -ne 0 ] && IFS=: read -r _ _ _ group _ home _ < <(getent passwd "$owner"); then
    as_owner=(setpriv --reuid "$owner" --regid "$group" --init-groups)
    as_owner+=(env HOME="$home" XDG_RUNTIME_DIR="/run/user/$owner")  # the latter leads to the desktop's sound
    # In a container or a chroot, the owner may be nobody who can live there.
    if "${as_owner[@]}" test -w "$home" -a -w "$top" 2>/dev/null; then
        saves=.local/share/lower-gasket-motors
        for left in "$top"/build* "$home/.cache/ccache" "$home/$saves"; do
            [ ! -e "$left" ] || chown -Rh "$owner:$group" "$left"
        done
        [ -e "$home/$saves" ] || [ ! -e ~/"$saves" ] || tar -cC ~ "$saves" | "${as_owner[@]}" tar -xC "$home"
        exec "${as_owner[@]}" "$self" "$@"
    fi
fi
