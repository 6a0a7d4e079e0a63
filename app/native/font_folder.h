#pragma once
#include <QString>

/// Adds the fonts of a folder through fontconfig, whose cache avoids parsing all of them at each
/// start.
void addFontFolder(const QString &folder);
