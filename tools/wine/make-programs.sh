#!/bin/bash
# Fills the folder $1 with the programs of this folder, for Windows.
set -euo pipefail
for program in "${0%/*}"/*.c; do
  x86_64-w64-mingw32-gcc -municode -O1 -s -o "$1/$(basename "$program" .c).exe" "$program" -lws2_32 -lntdll
done
