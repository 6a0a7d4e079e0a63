#pragma once
#include "data/api/wordbooks_api.h"
#include "domain/words/wordbook_search.h"
#include <QObject>
#include <QtQml/qqmlregistration.h>

/// The search in a sheet of wordbooks.
class FoundWordbooks : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
public:
    Q_INVOKABLE static QList<WordbookResponse> among(
        QList<WordbookResponse> wordbooks, const QString &query) {
        wordbooks.removeIf([&](const auto &wordbook) { return !isFound(wordbook, query); });
        return wordbooks;
    }
};
