#pragma once
#include <QFile>

/// Whether nobody else holds the file. It is held as long as it is open, however the program ends.
bool lockExclusively(const QFile &file);
/// Whether all that was written would survive a power cut.
bool syncToDisk(const QFile &file);

/// How SQLite opens a file that only this program uses. It needs no second file then, for talking
/// to others, which a full disk would refuse.
inline constexpr auto sqliteForThisProgram = "vfs=unix-excl";
/// How SQLite reads a file that another program holds. An exclusive connection writes nothing
/// beside it.
inline constexpr auto sqliteWithoutLocks = "mode=ro&vfs=unix-none";
