# `. as_player.sh` sets $as_player, the words before the game: who comes by sudo or su plays as himself, in his own home.
# Only a game that root has saved goes on as root, since it may be anybody's.
home=~ saved=.local/share/lower-gasket-motors
if [ $EUID -eq 0 ]; then
    IFS=: read -r _ _ player group _ home _ < <(getent passwd "${SUDO_UID:-$(cat /proc/self/loginuid 2>/dev/null)}" root)
fi
[[ $EUID -ne 0 && -w ~/$saved ]] || hand_over "$home" "$home"/{.local,.local/share,"$saved"{,/*}} -maxdepth 0
if [ $EUID -ne 0 ]; then
    # The file is of a version that saved in root's home whatever was played with sudo. New players needn't hear of it.
    if [ $# -eq 0 ] && [ -e "$build/packages.txt" ] && [ ! -e ~/"$saved" ]; then
        echo "A new game begins. If you used to play with sudo, your old one goes on with: sudo ./play"
    fi
elif [ "$player" -ne 0 ] && [ -e ~/"$saved" ]; then
    echo "This game is saved in root's home, and goes on only with sudo. Without, you play one of your own."
elif [ "$player" -ne 0 ]; then
    as_player=(setpriv --reuid "$player" --regid "$group" --init-groups env HOME="$home")
    if [ -d "/run/user/$player" ]; then as_player+=(XDG_RUNTIME_DIR="/run/user/$player"); fi  # there is the sound
    "${as_player[@]}" test -x "$top/play" || as_player=()  # below root's home, for example
fi
