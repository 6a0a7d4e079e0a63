#pragma once
#include <QByteArray>
#include <QString>

/// A downloaded model that speaks. Each lives in a library of its own and is used on one thread.
class SpeechModel {
public:
    virtual ~SpeechModel() = default;
    /// Speaks a text into a WAV file. `voice` is one of those that the model knows.
    virtual QByteArray synthesize(const QString &text, const QString &voice) = 0;
};

/// The function of such a library that opens the model with the files of a folder.
using OpenSpeechModel = SpeechModel *(const QString &folder);
