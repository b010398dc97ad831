#!/bin/bash
# Makes the folder $1 a small Debian with Wine, in a mount namespace of its own: the mounts end with that.
# Debian 13 has Wine 10; Wine 8, which Debian 12 has, crashes our Node.
set -euo pipefail
root=/mnt # debootstrap takes no path with spaces
mount --bind "$1" "$root"

tell_fault() {
  [ $? = 0 ] || apt-get -qq -o APT::Update::Error-Mode=any update ||
    { echo "Debian's packages are out of reach"; exit 3; }
}
trap tell_fault EXIT

# unpacked and not installed: this machine's own packages stay as they are
mkdir "$root/tools"
cd "$root/tools"
fetch() { apt-get -qq download debootstrap debian-archive-keyring; }
fetch || { apt-get -qq update && fetch; }
for package in *.deb; do dpkg --extract "$package" .; done
# where this machine gets its own packages
mirror=$(apt-get download --print-uris debootstrap | sed -n "s|^'\(.*/debian\)/pool/.*|\1|p")
DEBOOTSTRAP_DIR=$PWD/usr/share/debootstrap sh usr/sbin/debootstrap --variant=minbase \
  --keyring="$PWD/usr/share/keyrings/debian-archive-keyring.gpg" trixie "$root" "$mirror"
cd /
rm -r "$root/tools"

cp /etc/resolv.conf /etc/hosts "$root/etc/"
apt-config dump Acquire > "$root/etc/apt/apt.conf.d/this-machine" # its proxies
echo force-unsafe-io > "$root/etc/dpkg/dpkg.cfg.d/quick"
mount -t proc proc "$root/proc"
mount --rbind /dev "$root/dev"
run() {
  chroot "$root" env -i HOME=/root PATH=/usr/sbin:/usr/bin LANG=C.UTF-8 DEBIAN_FRONTEND=noninteractive \
    ${http_proxy:+"http_proxy=$http_proxy"} "$@"
}
run apt-get -qq update
run apt-get -qq install -y --no-install-recommends wine wine64 xvfb xauth cups-client ghostscript
run apt-get clean
# Wine claims to have a program that shows PDF files
run env WINEDEBUG=-all xvfb-run -a sh -c 'wineboot --init && wine reg delete "HKCR\\.pdf" /f && wineserver --wait'
ln -s /host "$root/root/.wine/dosdevices/h:"
