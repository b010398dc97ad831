// Finds the dialogs of an application for a story, and answers them as a user does:
//   dialog.exe find <part of the application's command line> <number of the last dialog>
//   dialog.exe press <number> <button> [file name]
//   dialog.exe crash <number>
#include "command-line.h"
#include <stdio.h>
#include <tlhelp32.h>
#include <wchar.h>

#define FILE_NAME 1148 // the number of that field in Windows' dialogs

static const wchar_t *application;
static HWND last, found;

static DWORD parent_of(DWORD id) {
  PROCESSENTRY32W entry = {.dwSize = sizeof entry};
  HANDLE processes = CreateToolhelp32Snapshot(TH32CS_SNAPPROCESS, 0);
  DWORD parent = 0;
  for (BOOL more = Process32FirstW(processes, &entry); more; more = Process32NextW(processes, &entry))
    if (entry.th32ProcessID == id) parent = entry.th32ParentProcessID;
  CloseHandle(processes);
  return parent;
}

// The dialog's process was started by the application.
static int is_ours(HWND dialog) {
  static wchar_t line[32768];
  DWORD id;
  GetWindowThreadProcessId(dialog, &id);
  HANDLE process = OpenProcess(PROCESS_QUERY_INFORMATION | PROCESS_VM_READ, FALSE, parent_of(id));
  int ours = process && read_command_line(process, line, sizeof line) && wcsstr(line, application);
  CloseHandle(process);
  return ours;
}

static BOOL CALLBACK look_at(HWND window, LPARAM unused) {
  wchar_t class[32];
  GetClassNameW(window, class, 32);
  if (window != last && IsWindowVisible(window) && !wcscmp(class, L"#32770") && is_ours(window)) found = window;
  return !found;
}

static int is_in_front(HWND dialog) {
  return (GetWindowLongW(dialog, GWL_EXSTYLE) & WS_EX_TOPMOST) != 0;
}

static void print(const wchar_t *wide) {
  char text[8192];
  WideCharToMultiByte(CP_UTF8, 0, wide, -1, text, sizeof text, NULL, NULL);
  puts(text);
}

static BOOL CALLBACK print_text(HWND part, LPARAM unused) {
  wchar_t text[2048];
  GetWindowTextW(part, text, 2048);
  print(text);
  return TRUE;
}

// Prints the dialog's number, whether it stays in front of the till's window, the proposed file name and all texts.
static void find(void) {
  for (; !found; Sleep(50)) EnumWindows(look_at, 0);
  Sleep(300); // its fields are being filled
  // a driver's dialog is brought in front once it is there
  for (int tries = 0; tries < 100 && !is_in_front(found); tries++) Sleep(50);
  wchar_t name[1024] = L"";
  GetDlgItemTextW(found, FILE_NAME, name, 1024);
  printf("%llu\n", (unsigned long long)(ULONG_PTR)found);
  puts(is_in_front(found) ? "in front" : "behind");
  print(name);
  EnumChildWindows(found, print_text, 0);
}

int wmain(int count, wchar_t **arguments) {
  HWND dialog = (HWND)(ULONG_PTR)wcstoull(arguments[2], NULL, 10);
  if (!wcscmp(arguments[1], L"find")) {
    application = arguments[2];
    last = (HWND)(ULONG_PTR)wcstoull(arguments[3], NULL, 10);
    find();
  } else if (!wcscmp(arguments[1], L"press")) {
    // what is pressed while it is being built is lost, and a question of its own disables it
    for (; IsWindowVisible(dialog) && IsWindowEnabled(dialog); Sleep(500)) {
      if (count > 4) SendDlgItemMessageW(dialog, FILE_NAME, WM_SETTEXT, 0, (LPARAM)arguments[4]);
      PostMessageW(dialog, WM_COMMAND, _wtoi(arguments[3]), 0);
    }
  } else {
    DWORD id;
    GetWindowThreadProcessId(dialog, &id);
    TerminateProcess(OpenProcess(PROCESS_TERMINATE, FALSE, id), 3);
  }
  return 0;
}
