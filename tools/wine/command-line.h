#include <windows.h>
#include <winternl.h>

// What a process was started with. Returns 0 when it can't be asked: it has ended, or has only just been created.
static int read_command_line(HANDLE process, wchar_t *line, SIZE_T size) {
  PROCESS_BASIC_INFORMATION basic;
  PEB environment;
  RTL_USER_PROCESS_PARAMETERS parameters;
  UNICODE_STRING *text = &parameters.CommandLine;
  memset(line, 0, size);
  return !NtQueryInformationProcess(process, ProcessBasicInformation, &basic, sizeof basic, NULL) &&
         ReadProcessMemory(process, basic.PebBaseAddress, &environment, sizeof environment, NULL) &&
         ReadProcessMemory(process, environment.ProcessParameters, &parameters, sizeof parameters, NULL) &&
         text->Length && text->Length < size && ReadProcessMemory(process, text->Buffer, line, text->Length, NULL);
}
