#pragma once
#include "domain/text/masked_sentence.h"
#include <QObject>
#include <QtQml/qqmlregistration.h>

/// Sentences with a gap.
class Cloze : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
public:
    Q_INVOKABLE static QString mask(const QString &sentence, const QString &word) {
        return maskSentence(sentence, word);
    }
};
