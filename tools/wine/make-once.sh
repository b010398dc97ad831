#!/bin/bash
# Has the script $2 make the folder $1, unless it is there. One that was interrupted begins anew.
set -euo pipefail
exec 9> "$1.lock"
flock 9
[ -e "$1" ] && exit
rm -rf "$1.part"
mkdir "$1.part"
"$2" "$1.part" 9>&-
mv "$1.part" "$1"
