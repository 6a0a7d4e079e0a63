#include "disk.h"
#include <sys/file.h>
#include <unistd.h>

bool lockExclusively(const QFile &file) { return ::flock(file.handle(), LOCK_EX | LOCK_NB) == 0; }
bool syncToDisk(const QFile &file) { return ::fdatasync(file.handle()) == 0; }
