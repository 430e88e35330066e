# `. clang.sh` sets $clang, which ends the names of clang's programs and packages. The game is built with number 19, or
# where Debian has that no more, with the newer one of Debian's own choice, whose names have no number.
clang=-19
[[ -e /usr/bin/clang++$clang || $(readlink -f /usr/bin/clang++) < /usr/lib/llvm$clang ]] || clang=
