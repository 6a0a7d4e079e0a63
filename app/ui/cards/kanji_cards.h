#pragma once
#include "core/app_engine.h"
#include "core/router.h"
#include "data/repositories/reference_repositories.h"

class ReportSheets;
class Texts;

/// Opens the card of a kanji beside the text in which it was pressed.
class KanjiCards : public QObject {
    Q_OBJECT
public:
    KanjiCards(QueltaApiClient &api, Router &router, ReportSheets &reports, const Texts &texts)
        : kanjis_(api), router_(router), reports_(reports), texts_(texts) {}
    /// `below` is the point of the window under the pointer where the line ends, `height` that of the line.
    Q_INVOKABLE void show(const QString &kanji, QPointF below, qreal height) { open(kanji, below, height).start(); }

private:
    Task<> open(QString kanji, QPointF below, qreal height);
    KanjiRepository kanjis_;
    Router &router_;
    ReportSheets &reports_;
    const Texts &texts_;
};

REACHED_BY_NAME(KanjiCards, KanjiCards)
