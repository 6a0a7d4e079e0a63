#include "kanji_cards.h"
#include "kanji_lookup.h"
#include "l10n/texts.h"
#include "report_sheets.h"

Task<> KanjiCards::open(QString kanji, QPointF below, qreal height) {
    auto lookup = std::make_unique<KanjiLookup>(kanjis_, kanji, ui_.texts.currentLocale());
    const QVariant wrong = co_await ui_.router.ask(
        "Cards/KanjiCardPage", {{"anchor", below}, {"spared", height}}, std::move(lookup));
    using Detail = SubmitErrorReportRequestDetail;
    if (wrong.toBool())
        reports_
            .showDictionaryErrorSheet({Detail::meaning, Detail::kanjiReading}, std::nullopt, kanji)
            .detach();
}
