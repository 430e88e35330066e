#!/bin/bash
# Runs one call of the compiler through ccache, so that checkouts in different folders share its result.
# What the compiler says stays beside the object file, for check_warnings.sh.
export CCACHE_BASEDIR="${0%/tools/*}" CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1 CCACHE_DEPEND=1
export CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
case " $* " in *" -g "*) unset CCACHE_NOHASHDIR ;; esac  # a debugger must find the sources of this checkout
for word; do
    [ "${before:-}" = -o ] && warnings=$word.warnings
    before=$word
done
case "$*" in
*-emit-pch*) "$@" ;;
*) ccache "${@/#$PWD\//}" ;;
esac 2>"$warnings"
result=$?
cat "$warnings" >&2
exit $result
