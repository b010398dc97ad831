/* Preloaded into a process, it makes a disk fail: a block that begins with the mark can't be read (EIO), and with
   NO_SECOND_NAMES in the environment no file gets another name, as on FAT. */

#define _GNU_SOURCE
#include <dlfcn.h>
#include <errno.h>
#include <stdlib.h>
#include <string.h>
#include <sys/types.h>
#include <unistd.h>

#define BLOCK 4096
static const char MARK[] = "UNREADABLE BLOCK";

/* Like a disk, it gives what lies before the bad block, and fails at the block itself. */
static ssize_t readable(const char *bytes, ssize_t count, off_t offset) {
  ssize_t at = (BLOCK - offset % BLOCK) % BLOCK;
  for (; at + (ssize_t)sizeof MARK <= count; at += BLOCK) {
    if (memcmp(bytes + at, MARK, sizeof MARK - 1) != 0) continue;
    if (at > 0) return at;
    errno = EIO;
    return -1;
  }
  return count;
}

#define REAL(name) __typeof__(&name) real = (__typeof__(&name))dlsym(RTLD_NEXT, #name)

ssize_t read(int file, void *buffer, size_t size) {
  REAL(read);
  off_t offset = lseek(file, 0, SEEK_CUR);
  ssize_t count = real(file, buffer, size);
  if (offset < 0 || count <= 0) return count;
  ssize_t good = readable(buffer, count, offset);
  if (good != count) lseek(file, offset + (good > 0 ? good : 0), SEEK_SET);
  return good;
}

ssize_t pread(int file, void *buffer, size_t size, off_t offset) {
  REAL(pread);
  ssize_t count = real(file, buffer, size, offset);
  return count <= 0 ? count : readable(buffer, count, offset);
}

ssize_t pread64(int file, void *buffer, size_t size, off_t offset) { return pread(file, buffer, size, offset); }

/* Without these, the system copies a file by reading every part of it with the functions above. */
ssize_t copy_file_range(int from, off_t *at, int to, off_t *into, size_t size, unsigned flags) {
  errno = EINVAL;
  return -1;
}

ssize_t sendfile(int to, int from, off_t *at, size_t size) {
  errno = EINVAL;
  return -1;
}

ssize_t sendfile64(int to, int from, off_t *at, size_t size) { return sendfile(to, from, at, size); }

int link(const char *from, const char *to) {
  REAL(link);
  if (!getenv("NO_SECOND_NAMES")) return real(from, to);
  errno = EPERM;
  return -1;
}
