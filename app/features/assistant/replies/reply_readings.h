#pragma once
#include "data/repositories/dictionary_repository.h"
#include "domain/assistant/reading_annotations.h"
#include <QCache>

class Session;

/// Looks up the readings of Japanese words in replies. Caches the results.
class ReplyReadings : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the learner's own")
    Q_PROPERTY(bool wanted READ wanted NOTIFY changed FINAL)
public:
    explicit ReplyReadings(Session &session);
    /// Whether furigana is enabled.
    bool wanted() const;
    /// Returns the readings in text order, or none if they are disabled. Throws if the server
    /// fails.
    Task<QList<ChatReading>> of(QString text);

signals:
    void changed();

private:
    Task<QList<ChatReading>> lookUp(QString text);
    Session &session_;
    DictionaryRepository dictionary_;
    QCache<QString, QList<ChatReading>> known_{500};
};
