#include "misspelt_kana.h"
#include "entry_texts.h"
#include <QRegularExpression>

QString correctedKana(QString kana) {
    // as in きよう, がつこう, おとおさん and せんせえ
    static const QRegularExpression small("(?<=[きしちにひみりぎじびぴ])[やゆよ]"),
        doubling("(?<=.)つ(?=[かきくけこさしすせそたちつてとぱぴぷぺぽ])"),
        longO("(?<=[おこそとのほもよろごぞどぼぽょ])お"),
        longE("(?<=[けせてねへめれげぜでべぺ])え");
    for (qsizetype at = 0; (at = kana.indexOf(small, at)) >= 0;)
        kana[at] = QChar(kana[at].unicode() - 1);
    return kana.replace(doubling, "っ").replace(longO, "う").replace(longE, "い");
}

ItemRows withCorrectedKana(ItemRows rows, const EntriesByItem &entries) {
    const auto isKnown = [&](const QString &item) {
        return std::ranges::any_of(entries.value(item), isUsual) || isPoliteVerb(item, entries);
    };
    for (TermSpan &item : rows | std::views::join)
        if (const QString other = correctedKana(item.term);
            other != item.term && !isKnown(item.term) && isKnown(other))
            item.term = other;
    return rows;
}
