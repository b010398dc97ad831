#!/bin/bash
# Runs a program in the Windows of enter.sh: run.sh [NAME=value …] program [arguments], all as Linux names them.
exec chroot "$KOLVEN_WINDOWS" env -i HOME=/root PATH=/usr/bin WINEDEBUG=-all DISPLAY=":$(cat "$KOLVEN_WINDOWS/display")" "$@"
