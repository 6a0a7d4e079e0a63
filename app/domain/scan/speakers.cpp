#include "speakers.h"
#include "blank_out.h"
#include <QRegularExpression>

/// What may be somebody's name at the beginning of a row, and the Japanese beside or below it.
struct Label {
    QString name, speech;
    qsizetype sentences() const {
        static const QRegularExpression end("[。!?！？]+");
        return speech.count(end);
    }
    /// はな: はなが きれいです。
    bool hasExample() const { return speech.contains(name) && sentences() < 2; }
    /// Whether somebody asks, or introduces themselves: はな: はじめまして。はなです。
    bool awaitsAnswer() const {
        static const QRegularExpression question("[?？]|か。");
        return speech.contains(question) || (speech.contains(name) && sentences() > 1);
    }
};

static QList<Label> labelsIn(const QString &text, const QString &separator) {
    const QRegularExpression label("^[^\\p{L}\\n]*(?<name>[\\p{L}ー・]{1,8})(" + separator +
            ")(?=[^\\p{L}\\n]*[ぁ-鿿])(?=(?<speech>.*?)([ \\t/(（]+[A-Za-z가-힣]|$))",
        QRegularExpression::MultilineOption);
    QList<Label> labels;
    for (const auto &match : label.globalMatch(text))
        labels += {match.captured("name"), match.captured("speech")};
    return labels;
}

/// Those who speak again after somebody else.
static QSet<QString> speakingAgain(const QList<Label> &labels) {
    QSet<QString> before, again;
    for (qsizetype i = 1; i < labels.size(); ++i) {
        before += labels[i - 1].name;
        if (labels[i].name != labels[i - 1].name && before.contains(labels[i].name))
            again += labels[i].name;
    }
    return again;
}

/// Two of three things tell a dialogue from a list with examples: marks after the names, people who
/// speak again, and questions.
static QSet<QString> speakersAmong(const QList<Label> &labels, bool areMarked) {
    if (labels.size() < 2) return {};
    QSet<QString> speakers = speakingAgain(labels);
    const bool isAnswered =
        std::ranges::any_of(labels.first(labels.size() - 1), &Label::awaitsAnswer);
    const auto examples = std::ranges::count_if(labels, &Label::hasExample);
    if (areMarked + speakers.size() + isAnswered < 2 || examples * 2 > labels.size()) return {};
    const bool isSaid = std::ranges::any_of(labels, &Label::sentences);
    for (const Label &label : labels)
        if (label.sentences()) speakers += label.name;
    return isSaid && speakers.size() > 1 ? speakers : QSet<QString>();
}

QSet<QString> speakersIn(const QStringList &lines) {
    const QString text = lines.join('\n');
    return speakersAmong(
               labelsIn(text, "[ \\t]*([:：「\\]】)）]|[-–—] )[:： \\t]*(\\n\\s*)?"), true) +
        speakersAmong(labelsIn(text, "\\t| {2,}| *\\n\\s*"), false);
}

/// Speakers in kanji may be words, such as 客, unless somebody calls them 林さん. The server knows
/// most others, such as 健太.
static bool isNoWord(const QString &speaker, const QString &text) {
    static const QRegularExpression kana("^[ぁ-ゖァ-ヺー・]{2,}$");
    return speaker.contains(kana) ||
        text.contains(QRegularExpression(speaker + "(さん|くん|君|ちゃん)"));
}

QStringList withoutSpeakers(QStringList lines) {
    const QString text = lines.join('\n');
    QSet<QString> speakers = speakersIn(lines);
    speakers.removeIf([&](const QString &speaker) { return !isNoWord(speaker, text); });
    if (speakers.isEmpty()) return lines;
    // also where they are called or introduce themselves
    const QRegularExpression name(
        "(?<!\\p{L})(" + speakers.values().join('|') + ")(?=です| ?[^\\p{L} ]|  |$)",
        QRegularExpression::MultilineOption);
    blankOut(lines, name);
    return lines;
}
