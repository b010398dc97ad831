#!/bin/bash
# Runs a command beside a Windows of its own, in mount and process namespaces that end with it. What Windows changes
# stays in memory, above the folder $1 of make-root.sh. Its drive H: is this Linux, so H:\tmp is /tmp, but the project
# has the packages for Windows, $2.
set -euo pipefail
machine=$1 packages=$2 project=$PWD run=${1%/*}/run
shift 2

mount -t tmpfs -o mode=755 windows "$run"
cd "$run"
mkdir changes work root
mount -t overlay -o "lowerdir=$machine,upperdir=changes,workdir=work" windows root
mkdir -p root/host
mount --rbind / root/host
mount --bind "$packages/node_modules" "root/host$project/node_modules"
mount -t proc proc root/proc
mount --rbind /dev root/dev

export KOLVEN_WINDOWS=$PWD/root
edge="$KOLVEN_WINDOWS/root/.wine/drive_c/Program Files (x86)/Microsoft/Edge/Application"
mkdir -p "$edge"
compile() { x86_64-w64-mingw32-gcc -municode -O1 -s -o "$2" "$project/tools/wine/$1.c" "-l$3"; }
compile msedge "$edge/msedge.exe" ws2_32
compile run-whole root/run-whole.exe ntdll
compile dialog root/dialog.exe ntdll
cp "$project/tools/wine/show-window.sh" root

run() { chroot root env -i HOME=/root PATH=/usr/bin LANG=C.UTF-8 WINEDEBUG=-all "DISPLAY=:$display" "$@"; }
# any number that no other run has: they all share one network, and X listens there too
display=$((1000 + RANDOM))
echo "$display" > root/display
run Xvfb ":$display" -screen 0 1280x1024x24 -nolisten tcp 2> /dev/null &
until [ -e "root/tmp/.X11-unix/X$display" ]; do sleep 0.02; done
run wineserver --persistent
# now, or they would start with the first program and keep its output open
run wine explorer /desktop=tests > /dev/null 2>&1 < /dev/null &
run wine cmd /c exit > /dev/null 2>&1
cd "$project"
"$@"
