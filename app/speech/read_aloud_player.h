#pragma once
#include "core/task.h"

class NeuralVoice;

/// The kind of text. Each has its own voice.
enum class VoiceSurface { Word, Example };

/// Reads texts aloud. A new text stops the previous one.
class ReadAloudPlayer : public QObject {
    Q_OBJECT
public:
    /// Continues when the playback starts. The inner task completes when it ends. Ignores empty
    /// text. `language` is a tag such as "ja-JP". `reading` determines the pronunciation of
    /// Japanese text. `stop` ends this playback only. `rate` is from 0.1 to 1; 0.5 is the normal
    /// speed.
    virtual Task<Task<>> speak(QString text, QString language, VoiceSurface surface,
        QString reading = {}, std::stop_token stop = {}, double rate = 0.45) = 0;
    /// Plays a sample of a downloaded voice, regardless of the settings.
    virtual Task<> playSample(std::shared_ptr<NeuralVoice>, QString /*name*/, QString /*text*/,
        std::stop_token /*stop*/) {
        co_return;
    }
    virtual void stop() = 0;

    /// Completes when the playback has ended or was stopped.
    Task<> speakUntilDone(QString text, QString language, VoiceSurface surface,
        QString reading = {}, std::stop_token stop = {}) {
        co_await co_await speak(text, language, surface, reading, stop);
    }

signals:
    /// The learner requested playback: continuous playback such as a listening session must pause.
    void needed();
};
