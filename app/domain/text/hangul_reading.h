#pragma once
#include <QString>

/// Whether the Hangul says how these kana sound, as Korean books have it: 소바, or 쓰쿠에 and
/// 츠쿠에.
bool isHangulReading(const QString &hangul, const QString &kana);
