#include "kanji_cards.h"
#include "kanji_lookup.h"
#include "l10n/texts.h"

Task<> KanjiCards::open(QString kanji, QPointF below, qreal height) {
    auto lookup = std::make_unique<KanjiLookup>(kanjis_, kanji, texts_.currentLocale());
    co_await router_.ask("Cards/KanjiCardPage", {{"anchor", below}, {"spared", height}}, std::move(lookup));
}
