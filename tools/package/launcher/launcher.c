// Starts the newest version of this installation that is whole. The service is a console program, and Windows would
// open a console for it; this program has none, and starts it without one.
#include <windows.h>
#include <stdio.h>

#define LONGEST_PATH 32768

static int is_newer(const unsigned a[3], const unsigned b[3]) {
  for (int i = 0; i < 3; i++)
    if (a[i] != b[i]) return a[i] > b[i];
  return 0;
}

// Appends "<name>" of the newest version to the folder of all versions.
static int find_newest(wchar_t *folder) {
  static wchar_t path[LONGEST_PATH];
  unsigned newest[3] = {0, 0, 0}, version[3];
  int found = 0;
  WIN32_FIND_DATAW entry;
  _snwprintf(path, LONGEST_PATH, L"%ls\\*", folder);
  HANDLE search = FindFirstFileW(path, &entry);
  if (search == INVALID_HANDLE_VALUE) return 0;
  do {
    if (swscanf(entry.cFileName, L"%u.%u.%u", &version[0], &version[1], &version[2]) != 3) continue;
    _snwprintf(path, LONGEST_PATH, L"%ls\\%u.%u.%u\\installed.json", folder, version[0], version[1], version[2]);
    if (GetFileAttributesW(path) == INVALID_FILE_ATTRIBUTES || (found && !is_newer(version, newest))) continue;
    memcpy(newest, version, sizeof newest);
    found = 1;
  } while (FindNextFileW(search, &entry));
  FindClose(search);
  if (found) _snwprintf(folder + wcslen(folder), 64, L"\\%u.%u.%u", newest[0], newest[1], newest[2]);
  return found;
}

static int refuse(const wchar_t *text) {
  MessageBoxW(NULL, text, L"KOLVENPOS", MB_ICONERROR | MB_SETFOREGROUND | MB_TOPMOST);
  return 1;
}

// \u200F keeps a mark on the Arabic side of its line; a Latin word would change the order of the sentence.

// When a program is opened inside an archive, Explorer unpacks only that one, into a temporary folder.
static const wchar_t incomplete[] =
  L"The other files of KOLVENPOS are missing here.\n\n"
  L"If you opened it inside the ZIP file, extract everything first: right-click the ZIP file, choose "
  L"\"Extract All\", and start KOLVENPOS from the new folder. Otherwise, download it again.\n\n\n"
  L"بقية ملفات التطبيق غير موجودة هنا.\u200F\n\n"
  L"إذا فتحته من داخل الملف المضغوط فاستخرج محتوياته كلها أولاً:\u200F انقر الملف المضغوط بزر الفأرة الأيمن واختر "
  L"«استخراج الكل»\u200F ثم شغّل التطبيق من المجلد الجديد.\u200F وإلا فنزّله من جديد.\u200F";

static const wchar_t blocked[] =
  L"Windows did not start KOLVENPOS. A virus scanner may have blocked it: allow it there, or restart the computer "
  L"and try again.\n\n\n"
  L"لم يبدأ تشغيل التطبيق.\u200F ربما حظره برنامج مكافحة الفيروسات:\u200F اسمح به هناك أو أعد تشغيل الجهاز ثم حاول "
  L"مرة أخرى.\u200F";

static const wchar_t file_missing[] =
  L"A file of KOLVENPOS is missing. A virus scanner may have removed it: restore it there and allow it, or download "
  L"KOLVENPOS again and extract it over this folder. The data of the shop are kept.\n\n\n"
  L"أحد ملفات التطبيق مفقود،\u200F وربما أزاله برنامج مكافحة الفيروسات:\u200F استعده من هناك واسمح به،\u200F أو نزّل "
  L"التطبيق من جديد واستخرجه فوق هذا المجلد.\u200F تبقى بيانات المحل محفوظة.\u200F\n\n\n%ls";

// Without these the service can't even say what is wrong; for all others it does.
static const wchar_t *const needed[] = {L"node.exe", L"package.json", L"dist\\service\\start.js"};

static int refuse_missing(const wchar_t *folder) {
  static wchar_t path[LONGEST_PATH], text[LONGEST_PATH + 1000];
  for (int i = 0; i < 3; i++) {
    _snwprintf(path, LONGEST_PATH, L"%ls\\%ls", folder, needed[i]);
    if (GetFileAttributesW(path) != INVALID_FILE_ATTRIBUTES) continue;
    _snwprintf(text, LONGEST_PATH + 1000, file_missing, path);
    return refuse(text);
  }
  return 0;
}

int WINAPI wWinMain(HINSTANCE instance, HINSTANCE previous, wchar_t *arguments, int show) {
  static wchar_t folder[LONGEST_PATH], command[LONGEST_PATH], cache[LONGEST_PATH];
  GetModuleFileNameW(NULL, folder, LONGEST_PATH);
  wchar_t *name = wcsrchr(folder, L'\\');
  wcscpy(name, L"\\versions");
  if (!find_newest(folder)) return refuse(incomplete);
  if (refuse_missing(folder)) return 1;

  _snwprintf(cache, LONGEST_PATH, L"%ls\\cache", folder);
  SetEnvironmentVariableW(L"NODE_COMPILE_CACHE", cache);
  SetEnvironmentVariableW(L"NODE_OPTIONS", NULL); // those of other programs on this machine
  _snwprintf(command, LONGEST_PATH, L"\"%ls\\node.exe\" \"%ls\\dist\\service\\start.js\" %ls", folder, folder, arguments);

  // a caller's own input and output, when there are any
  STARTUPINFOW start = {.cb = sizeof start, .dwFlags = STARTF_USESTDHANDLES};
  start.hStdInput = GetStdHandle(STD_INPUT_HANDLE);
  start.hStdOutput = GetStdHandle(STD_OUTPUT_HANDLE);
  start.hStdError = GetStdHandle(STD_ERROR_HANDLE);
  PROCESS_INFORMATION service;
  if (!CreateProcessW(NULL, command, NULL, NULL, TRUE, CREATE_NO_WINDOW, NULL, NULL, &start, &service))
    return refuse(blocked);
  WaitForSingleObject(service.hProcess, INFINITE);
  DWORD code = 1;
  GetExitCodeProcess(service.hProcess, &code);
  return (int)code;
}
