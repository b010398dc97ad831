#!/bin/bash
# Fills the folder $1 with the project's packages as they are on Windows.
set -euo pipefail
cp package.json package-lock.json "$1"
cd "$1"
npm ci --os=win32 --cpu=x64 --ignore-scripts --no-audit --no-fund --loglevel=error && exit
npm ping || { echo "npm's packages are out of reach"; exit 3; }
exit 1
