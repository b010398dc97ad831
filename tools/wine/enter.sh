#!/bin/bash
# Runs a command beside a Windows of its own, in mount and process namespaces that end with it. What Windows changes
# stays in memory, above the folder $1 of make-root.sh. Its drive H: is this Linux, so H:\tmp is /tmp, but the project
# has the packages for Windows, $2. The programs $3 stand in for what Wine lacks.
set -euo pipefail
machine=$1 packages=$2 programs=$3 project=$PWD run=${1%/*}/run
shift 3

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
cp "$programs/msedge.exe" "$edge"
cp "$programs"/{run-whole,dialog}.exe "$project/tools/wine/show-window.sh" root

run() { chroot root env -i HOME=/root PATH=/usr/bin LANG=C.UTF-8 WINEDEBUG=-all "DISPLAY=:$display" "$@"; }
# X finds a number that no other run has: they all share one network, and it listens there too
display=
read -r display < <(run Xvfb -displayfd 3 -screen 0 1280x1024x24 -nolisten tcp 3>&1 > /dev/null 2>&1)
echo "$display" > root/display
run wineserver --persistent
# it never ends by itself, and every program of Windows would wait for one that has crashed
{ run wineserver --wait; echo "Wine's server has crashed"; exit 99; } &
server=$!
# now, or they would start with the first program and keep its output open
run wine explorer /desktop=tests > /dev/null 2>&1 < /dev/null &
{ run wine cmd /c exit > /dev/null 2>&1 && cd "$project" && "$@"; } &
wait -n "$server" $! # for what ends first
