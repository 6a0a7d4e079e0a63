#pragma once
#include "core/app_engine.h"
#include "core/router.h"
#include "data/repositories/reference_repositories.h"
#include "ui.h"

class ReportSheets;

/// Opens a popover with the details of a kanji.
class KanjiCards : public QObject {
    Q_OBJECT
public:
    KanjiCards(QueltaApiClient &api, ReportSheets &reports, const Ui &ui)
        : kanjis_(api), reports_(reports), ui_(ui) {}
    /// `below` is the bottom of the text line at the pointer, in window coordinates, and `height`
    /// that of the line.
    Q_INVOKABLE void show(const QString &kanji, QPointF below, qreal height) {
        open(kanji, below, height).detach();
    }

private:
    Task<> open(QString kanji, QPointF below, qreal height);
    KanjiRepository kanjis_;
    ReportSheets &reports_;
    const Ui &ui_;
};

REGISTER_QML_SINGLETON(KanjiCards, KanjiCards)
