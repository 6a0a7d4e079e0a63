#pragma once
#include "core/app_engine.h"
#include "core/router.h"
#include "data/repositories/reference_repositories.h"
#include "ui.h"

class ReportSheets;

/// Opens the card of a kanji beside the text in which it was pressed.
class KanjiCards : public QObject {
    Q_OBJECT
public:
    KanjiCards(QueltaApiClient &api, ReportSheets &reports, const Ui &ui)
        : kanjis_(api), reports_(reports), ui_(ui) {}
    /// `below` is the point of the window under the pointer where the line ends, `height` that of
    /// the line.
    Q_INVOKABLE void show(const QString &kanji, QPointF below, qreal height) {
        open(kanji, below, height).start();
    }

private:
    Task<> open(QString kanji, QPointF below, qreal height);
    KanjiRepository kanjis_;
    ReportSheets &reports_;
    const Ui &ui_;
};

REGISTER_QML_SINGLETON(KanjiCards, KanjiCards)
