#include "answer_choices.h"
#include "core/japanese.h"
#include <QRegularExpression>

/// A row with the three or four choices below it: 1 2 3 4, a. b. c. or ア イ ウ.
static QRegularExpression questionWithChoices() {
    QString choices[4];
    for (int i = 0; i < 4; ++i)
        choices[i] = QString("\\s*\\(?(?:%1[\\t .)]*|[%2][\\t .)]+)([%3]+)")
                         .arg(QString::number(i + 1), QStringList{"aア", "bイ", "cウ", "dエ"}[i],
                             readableRange);
    return QRegularExpression("^(?=.*[ぁ-鿿])(.*)\\n" + choices[0] + choices[1] + choices[2] +
            "(?:" + choices[3] + ")?$(?!\\s*[45])",
        QRegularExpression::MultilineOption);
}

QList<TermSpan> answerChoices(const SegmentResponse &found, const QStringList &lines) {
    static const QRegularExpression exam = questionWithChoices();
    QHash<QString, QString> readings;
    for (const SegmentedTerm &term : found.terms) readings[term.base] = term.reading;
    QList<qsizetype> starts{0};
    for (const QString &line : lines) starts += starts.last() + line.size() + 1;
    const auto placeOf = [&](qsizetype start, qsizetype end) {
        const qsizetype line = std::ranges::upper_bound(starts, start) - starts.begin() - 1;
        return TermSpan{
            .end = int(end - starts[line]), .line = int(line), .start = int(start - starts[line])};
    };
    const auto readIn = [&](const TermSpan &part) {
        QStringList read;
        for (const TermSpan &place : found.spans)
            if (isIn(part, place)) read += readings.value(place.term);
        return read;
    };
    QList<TermSpan> all;
    for (const auto &match : exam.globalMatch(lines.join('\n'))) {
        const QStringList asked = readIn(placeOf(match.capturedStart(1), match.capturedEnd(1)));
        QList<TermSpan> choices;
        QStringList answers;
        for (int i = 2; i <= match.lastCapturedIndex(); ++i) {
            choices += placeOf(match.capturedStart(i), match.capturedEnd(i));
            answers += readIn(choices.last()) << match.captured(i);
        }
        const auto isAsked = [&](const QString &answer) {  // あるい or ある for 歩いて
            return std::ranges::any_of(
                asked, [&](const QString &reading) { return reading.startsWith(answer); });
        };
        if (std::ranges::any_of(answers, isAsked)) all += choices;
    }
    return all;
}

bool isOnlyIn(const QList<TermSpan> &choices, const QString &term, const QList<TermSpan> &places) {
    return standsOnly(term, places, [&](const TermSpan &place) {
        return std::ranges::any_of(
            choices, [&](const TermSpan &choice) { return isIn(choice, place); });
    });
}
