// Runs a program of Windows as Linux runs ours. It lasts through the application's restarts, which are new processes
// on Windows, and whatever was started ends with it. Input and output go through pipes of Windows, since Node can't use
// those that Wine has from Linux.
#include "command-line.h"
#include <stdio.h>
#include <wchar.h>

#define MOST_PROCESSES 4096

static HANDLE processes[MOST_PROCESSES];
static int count;

struct pump {
  HANDLE from, to;
};

static DWORD WINAPI carry(LPVOID argument) {
  struct pump *pump = argument;
  char buffer[1 << 16];
  for (DWORD length, written; ReadFile(pump->from, buffer, sizeof buffer, &length, NULL) && length;)
    if (!WriteFile(pump->to, buffer, length, &written, NULL)) break;
  CloseHandle(pump->to);
  return 0;
}

// Returns the child's end. What is carried ends when either side closes.
static HANDLE join_pipe(DWORD standard, struct pump *pump, HANDLE *thread) {
  SECURITY_ATTRIBUTES inherited = {sizeof inherited, NULL, TRUE};
  HANDLE read, write, own = GetStdHandle(standard);
  CreatePipe(&read, &write, &inherited, 0);
  int is_input = standard == STD_INPUT_HANDLE;
  SetHandleInformation(is_input ? write : read, HANDLE_FLAG_INHERIT, 0);
  *pump = is_input ? (struct pump){own, write} : (struct pump){read, own};
  *thread = CreateThread(NULL, 0, carry, pump, 0, NULL);
  return is_input ? read : write;
}

static int is_running(HANDLE process) { return WaitForSingleObject(process, 0) == WAIT_TIMEOUT; }

static int is_service(HANDLE process) {
  static wchar_t line[32768];
  for (; is_running(process); Sleep(5))
    if (read_command_line(process, line, sizeof line)) return wcsstr(line, L"start.js") || wcsstr(line, L"KOLVENPOS.exe");
  return 0;
}

static HANDLE successor(void) {
  for (int i = 0; i < count; i++)
    if (is_service(processes[i])) return processes[i];
  return NULL;
}

static DWORD WINAPI note_processes(LPVOID port) {
  DWORD message;
  ULONG_PTR key;
  for (LPOVERLAPPED id; GetQueuedCompletionStatus(port, &message, &key, &id, INFINITE);)
    if (message == JOB_OBJECT_MSG_NEW_PROCESS && count < MOST_PROCESSES) {
      HANDLE process = OpenProcess(SYNCHRONIZE | PROCESS_QUERY_INFORMATION | PROCESS_VM_READ, FALSE, (DWORD)(ULONG_PTR)id);
      if (process) processes[count++] = process;
    }
  return 0;
}

// Wine gives each program the folder of its user, whatever the environment says.
static void use_temporary_folder(void) {
  static wchar_t folder[32768];
  if (!GetEnvironmentVariableW(L"TEMPORARY_FOLDER", folder, 32768)) return;
  SetEnvironmentVariableW(L"TEMP", folder);
  SetEnvironmentVariableW(L"TMP", folder);
}

int wmain(void) {
  use_temporary_folder();
  HANDLE job = CreateJobObjectW(NULL, NULL);
  JOBOBJECT_EXTENDED_LIMIT_INFORMATION limits = {.BasicLimitInformation.LimitFlags = JOB_OBJECT_LIMIT_KILL_ON_JOB_CLOSE};
  SetInformationJobObject(job, JobObjectExtendedLimitInformation, &limits, sizeof limits);
  HANDLE port = CreateIoCompletionPort(INVALID_HANDLE_VALUE, NULL, 0, 1);
  JOBOBJECT_ASSOCIATE_COMPLETION_PORT association = {job, port};
  SetInformationJobObject(job, JobObjectAssociateCompletionPortInformation, &association, sizeof association);
  CreateThread(NULL, 0, note_processes, port, 0, NULL);

  struct pump pumps[3];
  HANDLE threads[3];
  STARTUPINFOW start = {.cb = sizeof start, .dwFlags = STARTF_USESTDHANDLES};
  start.hStdInput = join_pipe(STD_INPUT_HANDLE, &pumps[0], &threads[0]);
  start.hStdOutput = join_pipe(STD_OUTPUT_HANDLE, &pumps[1], &threads[1]);
  start.hStdError = join_pipe(STD_ERROR_HANDLE, &pumps[2], &threads[2]);

  wchar_t *command = GetCommandLineW(); // its first word is this program
  command = *command == L'"' ? wcschr(command + 1, L'"') + 1 : wcschr(command, L' ');
  while (*command == L' ') command++;
  PROCESS_INFORMATION first;
  if (!CreateProcessW(NULL, command, NULL, NULL, TRUE, CREATE_SUSPENDED | CREATE_NO_WINDOW, NULL, NULL, &start, &first)) {
    fwprintf(stderr, L"%ls could not be started (%lu)\n", command, GetLastError());
    return 127;
  }
  AssignProcessToJobObject(job, first.hProcess);
  ResumeThread(first.hThread);
  CloseHandle(start.hStdInput);
  CloseHandle(start.hStdOutput);
  CloseHandle(start.hStdError);

  DWORD code;
  for (HANDLE process = first.hProcess; process; process = successor()) {
    WaitForSingleObject(process, INFINITE);
    GetExitCodeProcess(process, &code);
  }
  TerminateJobObject(job, 0);
  WaitForMultipleObjects(2, &threads[1], TRUE, 2000); // the last of the output
  ExitProcess(code);
}
