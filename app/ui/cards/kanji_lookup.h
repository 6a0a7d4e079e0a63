#pragma once
#include "core/view_model.h"
#include "data/repositories/reference_repositories.h"
#include "l10n/app_locale.h"

/// Loading state of a kanji card.
namespace KanjiCardStatus {
Q_NAMESPACE
QML_ELEMENT
enum Value { Loading, Loaded, NoData, Error };
Q_ENUM_NS(Value)
}  // namespace KanjiCardStatus

/// A reading in hiragana, with its meaning.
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

/// Loads the details of a kanji.
class KanjiLookup : public ViewModel {
    VIEW_MODEL(KanjiCardState)
public:
    KanjiLookup(KanjiRepository kanjis, const QString &kanji, AppLocale locale)
        : ViewModel(Ready), kanjis_(kanjis) {
        fetch(kanji, locale).detach();
    }

private:
    Task<> fetch(QString kanji, AppLocale locale);
    KanjiRepository kanjis_;
};
