/*
 * Proposes other spellings for kana and swaps one in where the dictionary supports it.
 * correctedKana collects the candidates, and withCorrectedKana takes the first that is taught or a
 * polite verb, so their order decides. `entries` has to cover the candidates as well as the items,
 * since both are looked up there.
 */
#include "misspelt_kana.h"
#include "entry_texts.h"
#include <QRegularExpression>

static QString correctedSpelling(QString kana) {
    // as in きよう, がつこう, おとおさん and せんせえ
    static const QRegularExpression small("(?<=[きしちにひみりぎじびぴ])[やゆよ]"),
        doubling("(?<=.)つ(?=[かきくけこさしすせそたちつてとぱぴぷぺぽ])"),
        longO("(?<=[おこそとのほもよろごぞどぼぽょ])お"),
        longE("(?<=[けせてねへめれげぜでべぺ])え");
    // In Unicode, each small kana comes right before its full-sized one: よ is U+3088 and ょ U+3087.
    // A changed letter no longer matches, so the search gets on without advancing `at`.
    for (qsizetype at = 0; (at = kana.indexOf(small, at)) >= 0;)
        kana[at] = QChar(kana[at].unicode() - 1);
    return kana.replace(doubling, "っ").replace(longO, "う").replace(longE, "い");
}

/// か for が, and よ for ょ.
static QChar plainKana(QChar kana) {
    static const QString small = "ぁぃぅぇぉっゃゅょゎ";
    // Decomposition splits が into か and its voicing mark; only the first is kept.
    const QChar plain = QString(kana).normalized(QString::NormalizationForm_D)[0];
    return small.contains(plain) ? QChar(plain.unicode() + 1) : plain;
}

/// Romaji doesn't tell ん before a vowel, as in "honya" and "tenin".
static QStringList withSeparateN(const QString &kana) {
    static const QRegularExpression syllable("(?<=.)(?:に[ゃゅょ]|[なにぬねの])");
    QStringList all;
    for (const auto &match : syllable.globalMatch(kana)) {
        const QChar last = match.captured().back();
        // In てにん, に becomes ん and its vowel: てんいん.
        const QChar next = match.capturedLength() > 1 ? plainKana(last) : vowelOf(last);
        all += QString(kana).replace(
            match.capturedStart(), match.capturedLength(), QString("ん") + next);
    }
    return all;
}

QStringList correctedKana(const QString &kana) {
    QStringList all{correctedSpelling(kana)};
    all += withSeparateN(kana);
    // Of two neighbours that differ only in size or voicing, either may be the extra one. Equal
    // ones, as in いい, are left alone.
    for (qsizetype i = 1; i < kana.size(); ++i)
        if (kana[i] != kana[i - 1] && plainKana(kana[i]) == plainKana(kana[i - 1]))
            all << QString(kana).remove(i, 1) << QString(kana).remove(i - 1, 1);
    all.removeAll(kana);
    return all;
}

ItemRows withCorrectedKana(ItemRows rows, const EntriesByItem &entries) {
    const auto isKnown = [&](const QString &item) {
        return std::ranges::any_of(entries.value(item), isUsual) || isPoliteVerb(item, entries);
    };
    // みよう is from 見る rather than 妙
    const auto isMeant = [&](const QString &item) {
        return std::ranges::any_of(entries.value(item), isTaught) || isPoliteVerb(item, entries);
    };
    for (TermSpan &item : rows | std::views::join) {
        const QStringList others = correctedKana(item.term);
        const auto meant = std::ranges::find_if(others, isMeant);
        // Only the term changes; its place still refers to the text as written.
        if (meant != others.end() && !isKnown(item.term)) item.term = *meant;
    }
    return rows;
}
