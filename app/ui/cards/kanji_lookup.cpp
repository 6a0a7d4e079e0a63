#include "kanji_lookup.h"
#include "core/japanese.h"
#include "data/http/api_failure.h"

KanjiCardState kanjiCardOf(const KanjiResponse &kanji, AppLocale locale) {
    KanjiCardState card{.kanji = kanji.character,
        .status = KanjiCardStatus::Loaded,
        .jlptLevel = kanji.jlptLevel,
        .strokeCount = kanji.strokeCount};
    for (const KanjiReadingResponse &each : kanji.readings) {
        const bool korean = locale == AppLocale::ko && !each.meaningsKo.isEmpty();
        const QString meaning = (korean ? each.meaningsKo : each.meanings).join(", ");
        if (each.readingType == "on")
            card.onReadings += {.reading = kataToHira(each.reading), .meaning = meaning};
        if (each.readingType == "kun")
            card.kunReadings += {.reading = each.reading, .meaning = meaning};
    }
    return card;
}

Task<> KanjiLookup::fetch(QString kanji, AppLocale locale) {
    publish({.kanji = kanji});
    try {
        const KanjiResponse found = co_await kanjis_.lookup(kanji, languageCode(locale));
        publish(kanjiCardOf(found, locale));
    } catch (const std::exception &) {
        publish({.kanji = kanji,
            .status = answered(std::current_exception(), 404) ? KanjiCardStatus::NoData
                                                              : KanjiCardStatus::Error});
    }
}
