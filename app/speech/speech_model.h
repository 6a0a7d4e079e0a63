#pragma once
#include <QByteArray>
#include <QString>

/// A speech synthesis model, implemented by a plugin. Used from a single thread.
class SpeechModel {
public:
    virtual ~SpeechModel() = default;
    /// Synthesizes a WAV file. `voice` is an identifier of the model.
    virtual QByteArray synthesize(const QString &text, const QString &voice) = 0;
};

/// Exported by each plugin. Loads the model from a folder.
using OpenSpeechModel = SpeechModel *(const QString &folder);
