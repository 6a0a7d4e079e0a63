#pragma once
#include "data/repositories/dictionary_repository.h"
#include "domain/assistant/reading_annotations.h"
#include <QHash>

class Session;

/// Finds out how the Japanese words of a reply are read. Each reply is looked up once.
class ReplyReadings : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the learner's own")
    Q_PROPERTY(bool wanted READ wanted NOTIFY changed FINAL)
public:
    explicit ReplyReadings(Session &session);
    /// Whether the learner wishes to see them.
    bool wanted() const;
    /// In the order of the text. Nothing when they are not wanted; fails when the server does.
    Task<QList<ChatReading>> of(QString text);

signals:
    void changed();

private:
    Task<QList<ChatReading>> lookUp(QString text);
    Session &session_;
    DictionaryRepository dictionary_;
    QHash<QString, QList<ChatReading>> known_;
};
