#!/bin/bash
# Makes the folder $1 a small Debian with Wine, in a mount namespace of its own: the mounts end with that.
# Debian 13 has Wine 10; Wine 8, which Debian 12 has, crashes our Node.
set -euo pipefail
root=$1 tools=$(mktemp -d)
trap 'rm -rf "$tools"' EXIT
cd "$tools"

# unpacked and not installed: this machine's own packages stay as they are
fetch() { apt-get -qq download debootstrap debian-archive-keyring; }
fetch || { apt-get -qq update && fetch; } || exit 3
for package in *.deb; do dpkg --extract "$package" .; done
mirror=$(apt-get download --print-uris debootstrap | sed -n "s|^'\(.*/debian\)/pool/.*|\1|p")
DEBOOTSTRAP_DIR=$tools/usr/share/debootstrap sh usr/sbin/debootstrap --variant=minbase \
  --keyring="$tools/usr/share/keyrings/debian-archive-keyring.gpg" \
  trixie "$root" "${mirror:-http://deb.debian.org/debian}"

cp /etc/resolv.conf /etc/hosts "$root/etc/"
apt-config dump Acquire > "$root/etc/apt/apt.conf.d/this-machine" # its proxies
echo force-unsafe-io > "$root/etc/dpkg/dpkg.cfg.d/quick"
mount -t proc proc "$root/proc"
mount --rbind /dev "$root/dev"
run() { chroot "$root" env -i HOME=/root PATH=/usr/sbin:/usr/bin LANG=C.UTF-8 DEBIAN_FRONTEND=noninteractive "$@"; }
run apt-get -qq update
run apt-get -qq install -y --no-install-recommends wine wine64 xvfb xauth cups-client ghostscript
run apt-get clean
run env WINEDEBUG=-all xvfb-run -a sh -c 'wineboot --init && wineserver --wait'
ln -s /host "$root/root/.wine/dosdevices/h:"
