# `. clang.sh` sets $clang, which ends the names of clang's programs and packages. The game is built with number 19, or
# where Debian has that no more, with the newer one of Debian's own choice, whose names have no number.
clang=-19
[[ -e /usr/bin/clang++$clang || $(dpkg-query -W -f '${Version}' clang 2>/dev/null) < 1:19 ]] || clang=
