// Stands in Edge's place in Wine, and lends the application the browser of the Linux around: it starts show-window.sh,
// and carries the private pipe (file descriptors 3 and 4) to it through a connection of the loopback.
#include <winsock2.h>
#include <windows.h>
#include <fcntl.h>
#include <io.h>
#include <stdio.h>

static SOCKET browser;

static DWORD WINAPI carry_commands(LPVOID unused) {
  static char buffer[1 << 16];
  for (int length; (length = _read(3, buffer, sizeof buffer)) > 0;)
    for (int at = 0, sent; at < length; at += sent)
      if ((sent = send(browser, buffer + at, length - at, 0)) <= 0) return 0;
  shutdown(browser, SD_SEND);
  return 0;
}

int wmain(int count, wchar_t **arguments) {
  WSADATA data;
  WSAStartup(MAKEWORD(2, 2), &data);
  SOCKET listener = socket(AF_INET, SOCK_STREAM, 0);
  struct sockaddr_in address = {.sin_family = AF_INET, .sin_addr.s_addr = htonl(INADDR_LOOPBACK)};
  int size = sizeof address;
  if (bind(listener, (struct sockaddr *)&address, size) || listen(listener, 1)) return 1;
  getsockname(listener, (struct sockaddr *)&address, &size);

  static wchar_t command[32768];
  int length = swprintf(command, 32768, L"Z:\\show-window.sh %d", ntohs(address.sin_port));
  for (int i = 1; i < count; i++) // the application's arguments hold no quotation marks
    length += swprintf(command + length, 32768 - length, L" \"%ls\"", arguments[i]);
  STARTUPINFOW start = {.cb = sizeof start};
  PROCESS_INFORMATION process;
  if (!CreateProcessW(L"Z:\\show-window.sh", command, NULL, NULL, FALSE, 0, NULL, NULL, &start, &process)) return 2;
  browser = accept(listener, NULL, NULL);
  BOOL at_once = TRUE; // or the system holds small messages back for 40 ms
  setsockopt(browser, IPPROTO_TCP, TCP_NODELAY, (char *)&at_once, sizeof at_once);

  _setmode(3, _O_BINARY);
  _setmode(4, _O_BINARY);
  CreateThread(NULL, 0, carry_commands, NULL, 0, NULL);
  static char buffer[1 << 16];
  for (int length; (length = recv(browser, buffer, sizeof buffer, 0)) > 0;)
    for (int at = 0, written; at < length; at += written)
      if ((written = _write(4, buffer + at, length - at)) <= 0) ExitProcess(3);
  ExitProcess(0);
}
