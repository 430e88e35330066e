# Read by scripts that must not run twice at once in a checkout, such as the build of a second ./play: it waits here until
# the first has ended. The lock is this folder, and it goes with the script.
exec {turn}<"$(dirname "${BASH_SOURCE[0]}")"
if ! flock -w 2 "$turn"; then
    echo "Another ./play or ./check is building here. Waiting for it..." >&2
    flock "$turn"
fi
