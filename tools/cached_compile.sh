#!/bin/bash
# Runs one call of the compiler through ccache, so that checkouts in different folders share its result.
case "$*" in *-emit-pch*) exec "$@" ;; esac
export CCACHE_BASEDIR="${0%/tools/*}" CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1 CCACHE_DEPEND=1
export CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
exec ccache "${@/#$PWD\//}"
