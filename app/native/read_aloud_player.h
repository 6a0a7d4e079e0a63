#pragma once
#include "core/task.h"

/// What is spoken. Each has a voice of its own.
enum class VoiceSurface { Word, Example };

/// Speaks Japanese texts.
class ReadAloudPlayer : public QObject {
public:
    /// Goes on as soon as the voice is heard. An empty text is not spoken.
    virtual Task<> speak(QString text, VoiceSurface surface) = 0;
};

/// Stands in where no voice is installed.
class NoVoice : public ReadAloudPlayer {
public:
    Task<> speak(QString text, VoiceSurface) override {
        if (!text.isEmpty()) throw std::runtime_error("No voice is installed");
        co_return;
    }
};
