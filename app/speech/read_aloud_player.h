#pragma once
#include "core/task.h"

class NeuralVoice;

/// What is spoken. Each has a voice of its own.
enum class VoiceSurface { Word, Example };

/// Reads texts aloud, one at a time: a newer one takes the place of the one before.
class ReadAloudPlayer : public QObject {
    Q_OBJECT
public:
    /// Goes on as soon as the voice is heard, and gives a task that lasts until it ends. An empty
    /// text changes nothing. `language` is a tag such as "ja-JP". A Japanese text is read as
    /// `reading` shows it.
    virtual Task<Task<>> speak(
        QString text, QString language, VoiceSurface surface, QString reading = {}) = 0;
    /// Lets a downloaded voice say something, whoever is chosen.
    virtual Task<> introduce(std::shared_ptr<NeuralVoice>, QString /*name*/, QString /*text*/) {
        co_return;
    }
    virtual void stop() = 0;
    /// From 0.1 to 1; at 0.5 the voices speak as fast as they are made to.
    virtual void setSpeechRate(double rate) = 0;

    /// Goes on when all is said, or something else has cut it off.
    Task<> speakUntilDone(
        QString text, QString language, VoiceSurface surface, QString reading = {}) {
        co_await co_await speak(text, language, surface, reading);
    }

signals:
    /// The learner is about to hear something they asked for: whoever reads on by itself pauses.
    void needed();
};
