#pragma once
#include "core/task.h"
#include "native/sound/tts_voice.h"

/// The voices of the system, which are programs: Open JTalk speaks Japanese, eSpeak NG everything
/// else.
namespace SystemSpeech {
/// Speaks a text into a WAV file. `voice` is the identifier of one of `voices`, or just a language
/// such as "ja-JP". For the rate see `ReadAloudPlayer`.
Task<QByteArray> synthesize(const QString &text, const QString &voice, double rate);
/// The Japanese text as it must be written for the voice to read it as `reading` shows: with kana
/// where it would read the kanji in another way.
Task<QString> textReadAs(const QString &reading, const QString &text);
/// Those to choose from for a language such as "en-US".
Task<QList<TtsVoice>> voices(const QString &language);
}  // namespace SystemSpeech
