#pragma once
#include "core/view_model.h"
#include "data/repositories/reference_repositories.h"
#include "l10n/app_locale.h"

/// How far a kanji card has come.
namespace KanjiCardStatus {
Q_NAMESPACE
QML_ELEMENT
enum Value { Loading, Loaded, NoData, Error };
Q_ENUM_NS(Value)
}  // namespace KanjiCardStatus

/// One way to read a kanji, in hiragana, and what it means then.
struct KanjiReading {
    VALUE(KanjiReading)
    QML_VALUE_TYPE(kanjiReading)
    FIELD(QString, reading);
    FIELD(QString, meaning);
};

struct KanjiCardState {
    VALUE(KanjiCardState)
    QML_VALUE_TYPE(kanjiCardState)
    FIELD(QString, kanji);
    FIELD(int, status) = KanjiCardStatus::Loading;
    OPTIONAL(int, jlptLevel);
    OPTIONAL(int, strokeCount);
    FIELD(QList<KanjiReading>, onReadings);
    FIELD(QList<KanjiReading>, kunReadings);
};

KanjiCardState kanjiCardOf(const KanjiResponse &kanji, AppLocale locale);

/// Asks the server about one kanji, once.
class KanjiLookup : public ViewModel {
    VIEW_MODEL(KanjiCardState)
public:
    KanjiLookup(KanjiRepository kanjis, const QString &kanji, AppLocale locale)
        : ViewModel(Ready), kanjis_(kanjis) {
        look(kanji, locale).start();
    }

private:
    Task<> look(QString kanji, AppLocale locale);
    KanjiRepository kanjis_;
};
