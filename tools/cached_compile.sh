#!/bin/bash
# Runs one call of the compiler through ccache, so that checkouts in different folders share its result. So nothing in it
# may name a folder of one of them: a failing test says tests/core/cars_test.cpp, as seen from the checkout.
# What the compiler says stays beside the object file, for check_warnings.sh.
top=${0%/tools/*}
export CCACHE_BASEDIR=$top CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1 CCACHE_DEPEND=1 CCACHE_ABSSTDERR=1
export CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
export CCACHE_IGNOREOPTIONS="-ffile-prefix-map=/* -fmacro-prefix-map=/*"
map=file
case " $* " in *" -g "*) unset CCACHE_NOHASHDIR; map=macro ;; esac  # a debugger must find the sources of this checkout
for word; do
    [ "${before:-}" = -o ] && warnings=$word.warnings
    before=$word
done
names=("-f$map-prefix-map=../=" "-f$map-prefix-map=$top/=" "-f$map-prefix-map=$PWD=.")
case "$*" in
*-emit-pch*)  # ninja can't read the list of its headers where $top has signs such as '
    "$@" "${names[@]}" && headers=$(<"${warnings%warnings}d") &&
        echo "${headers//"${top// /\\ }"/..}" >"${warnings%warnings}d"
    ;;
*)
    set -- "${@/#$PWD\//}"
    ccache "${@/#$top\//../}" "${names[@]}"
    ;;
esac 2>"$warnings"
result=$?
cat "$warnings" >&2
exit $result
