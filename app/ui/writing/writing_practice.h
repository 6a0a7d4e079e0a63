#pragma once
#include "core/app_engine.h"
#include "core/japanese.h"
#include "core/router.h"
#include "data/api/quelta_api_client.h"
#include "ui.h"

/// Handwriting practice for a word, which counts in the statistics.
class WritingPractice : public QObject {
    Q_OBJECT
public:
    WritingPractice(QueltaApiClient &api, const Ui &ui) : api_(api), ui_(ui) {}
    /// Only words with kanji are worth practising.
    Q_INVOKABLE static bool suits(const QString &term) { return hasKanjiToLearn(term); }
    Q_INVOKABLE void open(const QString &term, const QString &reading) {
        practise(term, reading).detach();
    }

private:
    Task<> practise(QString term, QString reading);
    QueltaApiClient &api_;
    const Ui &ui_;
};

REGISTER_QML_SINGLETON(WritingPractice, WritingPractice)
