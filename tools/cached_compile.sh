#!/bin/bash
# Runs one call of the compiler through ccache, so that checkouts in different folders share its result. So nothing in it
# may name a folder of one of them: a failing test says tests/core/cars_test.cpp, as seen from the checkout.
# What the compiler says stays beside the object file, for check_warnings.sh.
for word; do
    [ "${before:-}" = -o ] && object=$word
    before=$word
done
# ccache comes here again to compile. The list of headers becomes relative before it is kept: ccache leaves that out where
# a folder's name has a space, and ninja can't read one with signs such as '.
if [ -n "${CCACHE_PREFIX:-}" ]; then
    "$@" && headers=$(<"$object.d") && echo "${headers//"${CCACHE_BASEDIR// /\\ }"/..}" >"$object.d"
    exit
fi
top=${0%/tools/*}
export PATH=$PATH:../tools CCACHE_PREFIX=cached_compile.sh
export CCACHE_BASEDIR=$top CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1 CCACHE_DEPEND=1 CCACHE_ABSSTDERR=1
export CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
export CCACHE_IGNOREOPTIONS="-ffile-prefix-map=/* -fmacro-prefix-map=/*"
map=file
case " $* " in *" -g "*) unset CCACHE_NOHASHDIR; map=macro ;; esac  # a debugger must find the sources of this checkout
names=("-f$map-prefix-map=../=" "-f$map-prefix-map=$top/=" "-f$map-prefix-map=$PWD=.")
case "$*" in
*-emit-pch*) "$CCACHE_PREFIX" "$@" "${names[@]}" ;;
*)
    set -- "${@/#$PWD\//}"
    set -- ccache "${@/#$top\//../}" "${names[@]}"
    # Older versions have kept lists that name a folder. They are made anew.
    "$@" && { [[ $(<"$object.d") != *" /"[!u]* ]] || CCACHE_RECACHE=1 "$@"; }
    ;;
esac 2>"$object.warnings"
result=$?
cat "$object.warnings" >&2
exit $result
