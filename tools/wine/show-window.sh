#!/bin/bash
# Started by msedge.c within Wine's root: becomes the browser of the Linux around, with the connection as its pipe.
exec 3<> "/dev/tcp/127.0.0.1/$1" 4>&3
perl -MSocket=:all -e 'open S, "+<&=", 3; setsockopt S, IPPROTO_TCP, TCP_NODELAY, 1' # as in msedge.c
shift
# any port, unless the application names one after it: further windows need it, see below
arguments=(--headless --no-sandbox --test-type '--screen-info={1920x1080}' --remote-debugging-port=0)
for argument; do
  case $argument in
    *=[CcHh]:\\*) argument=${argument/=[Hh]:/=} argument=${argument/=[Cc]:/=$LINUX_DRIVE_C} argument=${argument//\\//} ;;
  esac
  case $argument in
    --user-data-dir=*) home=${argument#*=} ;; # crash reports go there too
    --app=*) address=${argument#*=} ;;
  esac
  arguments+=("$argument")
done

# A start without the pipe asks the running browser for one more window, which an unseen one opens only on its port.
if [[ " $* " != *" --remote-debugging-pipe "* ]]; then
  read -r port < "/host$home/DevToolsActivePort"
  exec 5<> "/dev/tcp/127.0.0.1/$port"
  printf 'PUT /json/new?%s HTTP/1.1\r\nHost: 127.0.0.1\r\nConnection: close\r\n\r\n' "${address//%/%25}" >&5
  exec head -n 1 <&5 > /dev/null
fi
exec /usr/sbin/chroot /host /usr/bin/env -i PATH=/usr/bin:/bin HOME="${LINUX_HOME:-$home}" LANG=C.UTF-8 "$LINUX_BROWSER" "${arguments[@]}"
