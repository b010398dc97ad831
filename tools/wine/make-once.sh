#!/bin/bash
# Has the script $2 make the folder $1, unless it is there. One that was interrupted begins anew. The exit code 3 says
# that this machine is at fault, and the last line of the output why.
set -euo pipefail
exec 9> "$1.lock"
flock 9
[ -e "$1" ] && exit
rm -rf "$1.part"
mkdir "$1.part"
if (($(df --output=avail "$1.part" | tail -n 1) < $3 * 1024)); then
  echo "${1%/*} needs $3 MB of free disk"
  exit 3
fi
"$2" "$1.part" 9>&-
mv "$1.part" "$1"
