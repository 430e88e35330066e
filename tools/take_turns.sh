# `. take_turns.sh FOLDER building`, for a script that must not do this twice at once with that folder: the second waits
# here until the first has ended. The lock is the folder itself, and it goes with the script.
exec {turn}<"$1"
if ! flock -w 2 "$turn"; then
    echo "Another ./play or ./check is $2 here. Waiting for it..." >&2
    flock "$turn"
fi
