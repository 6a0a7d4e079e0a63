/*
 * Runs a quiz on two parallel lists, the questions and their answers, with a current place in
 * them. Each step ends in show(), which computes the whole state anew, so the score always matches
 * the answers.
 */
#include "kana_drill.h"
#include "core/japanese.h"
#include "domain/text/romaji_kana.h"

/// Ignores blanks, which are invisible, and converts full-width letters.
static QString kanaOf(const QString &typed) {
    // Normalization comes first, since it turns a full-width blank into the plain one that is
    // removed.
    return flushPendingKana(typedToKana(nfkc(typed).remove(' ')));
}

void KanaDrill::answer(const QString &text) {
    const QString kana = kanaOf(text);
    if (!asking() || kana.isEmpty()) return;
    answers_[place_] = kana;
    show(place_);
}

void KanaDrill::type(const QString &text) {
    if (asking() && kanaOf(text) == questions_[place_].kana.text) answer(text);
}

void KanaDrill::next() {
    // From the last question this moves one past the end, where value() yields an empty question.
    if (place_ < questions_.size() && !asking()) show(place_ + 1);
}

void KanaDrill::previous() {
    if (place_ > 0) show(place_ - 1);
}

void KanaDrill::retry() {
    questions_ = ask_(random_);
    answers_ = QStringList(questions_.size());
    show(0);
}

void KanaDrill::show(qsizetype place) {
    place_ = place;
    KanaDrillState next{.question = questions_.value(place),
        .number = int(place) + 1,
        .total = int(questions_.size()),
        .answer = answers_.value(place)};
    next.right = next.answer == next.question.kana.text;
    // Only wrong answers cost a point: with 10 questions, 3 answered and 1 of them wrong, it is 9.
    next.score = next.total;
    for (qsizetype i = 0; i < questions_.size(); ++i) {
        const QString kana = questions_[i].kana.text;
        if (answers_[i].isEmpty() || answers_[i] == kana) continue;
        --next.score;
        if (!next.missed.contains(kana)) next.missed += kana;
    }
    publish(next);
}
