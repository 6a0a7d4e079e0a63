#pragma once
#include <QString>

/// Lets this program use the fonts of a folder, looked up in the system's font cache: given one by
/// one, each start would read them all.
void useFontsOf(const QString &folder);
