#include "disk.h"
#include <sys/file.h>
#include <unistd.h>

bool holdAlone(const QFile &file) { return ::flock(file.handle(), LOCK_EX | LOCK_NB) == 0; }
bool isSafeOnDisk(const QFile &file) { return ::fdatasync(file.handle()) == 0; }
