#pragma once
#include "core/task.h"
#include "native/sound/tts_voice.h"

/// The speech synthesis of the system: Open JTalk for Japanese, eSpeak NG for other languages.
namespace SystemSpeech {
/// Synthesizes a WAV file. `voice` is an identifier from `voices`, or a language such as "ja-JP".
/// See `ReadAloudPlayer` for the rate.
Task<QByteArray> synthesize(const QString &text, const QString &voice, double rate);
/// Replaces kanji by kana where the voice would not pronounce them as in `reading`.
Task<QString> textReadAs(const QString &reading, const QString &text);
/// The voices for a language such as "en-US".
Task<QList<TtsVoice>> voices(const QString &language);
}  // namespace SystemSpeech
