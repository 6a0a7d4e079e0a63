#pragma once
#include <QByteArray>

/// Fingerprint of the program and its libraries.
QByteArray buildFingerprint();
/// Deletes Qt's disk cache of compiled QML if it comes from another build. Qt doesn't notice that
/// the base type of a cached page has changed, and would crash.
void clearStaleQmlCache(const QByteArray &build);
