#pragma once
#include <QString>

/// Whether the Hangul says how these kana sound, as Korean books have it: 소바, or 쓰쿠에 and
/// 츠쿠에.
bool isHangulReading(const QString &hangul, const QString &kana);

/// Whether Koreans mix up these kana, as in がっこ for がっこう and たいがく for だいがく.
bool soundAlikeInKorean(const QString &kana, const QString &other);
