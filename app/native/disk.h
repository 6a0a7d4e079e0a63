#pragma once
#include <QFile>

/// Locks an open file, unless somebody else has. Closing it, or the end of the process, releases
/// the lock.
bool lockExclusively(const QFile &file);
/// Flushes the file to the disk, so that it survives a power failure.
bool syncToDisk(const QFile &file);

/// SQLite parameters for exclusive access. This needs no shared-memory file, which couldn't be
/// created on a full disk.
inline constexpr auto sqliteForThisProgram = "vfs=unix-excl";
/// SQLite parameters for reading a file that another process has locked, without creating any
/// files.
inline constexpr auto sqliteWithoutLocks = "mode=ro&vfs=unix-none";
