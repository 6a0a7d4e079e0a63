#include "incomplete_markdown.h"
#include <QRegularExpression>

QString openFence(const QString &text) {
    if (!text.contains("```") && !text.contains("~~~")) return {};
    static const QRegularExpression fence(
        "^[ \\t>]*(`{3,}|~{3,})", QRegularExpression::MultilineOption);
    QString open;
    for (const auto &match : fence.globalMatch(text)) {
        if (open.isEmpty()) open = match.captured(1);
        else if (match.captured(1).startsWith(open)) open.clear();
    }
    return open;
}

QString headOfTable(const QString &text) {
    static const QRegularExpression head(
        "^.+\\n[ \\t>]*\\|?(?:[ \\t]*:?-+:?[ \\t]*\\|)+[-: \\t]*\\n",
        QRegularExpression::MultilineOption);
    const qsizetype paragraph = text.lastIndexOf("\n\n");
    return head.match(text, paragraph < 0 ? 0 : paragraph + 2).captured();
}

namespace {

QString withoutLastLine(const QString &text) { return text.left(text.lastIndexOf('\n') + 1); }

/// Tracks unclosed inline markup: emphasis, code, links, formulas.
class Inline {
public:
    explicit Inline(QString text) : text_(std::move(text)) {}

    QString closed() {
        while (at_ < text_.size()) read();
        qsizetype end = text_.size();
        while (end && text_[end - 1].isSpace()) --end;
        for (auto mark = open_.rbegin(); mark != open_.rend(); ++mark) {
            text_.insert(end, *mark);
            end += mark->size();
        }
        return text_;
    }

private:
    void read() {
        const QChar now = text_[at_];
        if (now == '\\') return escaped();
        if (now == '`') return code();
        if (now == '$') return formula(run() > 1 ? "$$" : "$", run() > 1 ? "$$" : "$");
        if (now == '[') return link();
        if (now == '!' && at_ + 1 == text_.size()) return cut(at_);
        if (now == '*' || now == '_' || now == '~') return emphasis();
        ++at_;
    }
    void cut(qsizetype from) { text_.truncate(at_ = from); }
    /// The number of consecutive equal characters.
    qsizetype run() const {
        qsizetype end = at_;
        while (end < text_.size() && text_[end] == text_[at_]) ++end;
        return end - at_;
    }
    void escaped() {
        if (at_ + 1 == text_.size()) return cut(at_);
        if (text_[at_ + 1] == '(') return formula("\\(", "\\)");
        if (text_[at_ + 1] == '[') return formula("\\[", "\\]");
        at_ += 2;
    }
    void code() {
        const qsizetype length = run(), begin = at_ + length;
        const QString mark(length, '`');
        qsizetype end = text_.indexOf(mark, begin);
        if (end >= 0) {
            at_ = end + length;
            return;
        }
        if (text_.mid(begin).trimmed().isEmpty()) return cut(at_);
        while (text_.endsWith('`')) text_.chop(1);
        text_ += mark;
        at_ = text_.size();
    }
    /// Hides a formula until it is complete. Amounts of money and very long text aren't formulas.
    void formula(const QString &begin, const QString &end) {
        static const QRegularExpression money(
            "\\A\\$(?:\\d[\\d.,]*(?=[^\\w.,\\\\^+=<>*/-])|\\s|.{80})");
        const qsizetype close = text_.indexOf(end, at_ + begin.size());
        if (close >= 0) at_ = close + end.size();
        else if (money.match(text_.mid(at_)).hasMatch()) ++at_;
        else cut(at_);
    }
    void link() {
        const qsizetype close = text_.indexOf(']', at_);
        const bool picture = at_ && text_[at_ - 1] == '!';
        const qsizetype begin = at_ - picture;
        if (close < 0) {
            text_.remove(begin, 1 + picture);
            at_ = begin;
        } else if (close + 1 == text_.size()) {
            text_.chop(1);
            text_.remove(begin, 1 + picture);
            at_ = begin;
        } else if (text_[close + 1] == '(' && text_.indexOf(')', close) < 0) {
            text_.truncate(close);
            text_.remove(begin, 1 + picture);
            at_ = begin;
        } else {
            at_ = text_[close + 1] == '(' ? text_.indexOf(')', close) + 1 : at_ + 1;
        }
    }
    void emphasis() {
        const QChar mark = text_[at_];
        qsizetype length = run();
        const qsizetype end = at_ + length;
        if (end == text_.size()) return cut(at_);  // the next character decides about its meaning
        const QChar before = at_ ? text_[at_ - 1] : ' ', after = text_[end];
        at_ = end;
        if (mark == '_' && before.isLetterOrNumber() && after.isLetterOrNumber()) return;
        if (mark == '~' && length < 2) return;
        if (before.isDigit() && after.isDigit()) return;
        if (!before.isSpace())
            while (length && !open_.isEmpty() && open_.last()[0] == mark &&
                open_.last().size() <= length)
                length -= open_.takeLast().size();
        if (length && !after.isSpace()) open_ += QString(length, mark);
    }

    QString text_;
    qsizetype at_ = 0;
    QStringList open_;
};

/// Displays a table from its first cell on, by adding the delimiter row.
QString tableOf(QStringList lines) {
    const bool inHead = lines.size() == 1;
    QString &last = lines.last();
    const qsizetype cell = last.lastIndexOf('|') + 1;
    static const QRegularExpression rule("\\A[\\s|:-]*\\z");
    if (inHead || lines.size() > 2 || !rule.match(last).hasMatch()) {
        last = last.left(cell) + Inline(last.mid(cell)).closed();
        if (last.trimmed() == "|") lines.removeLast();
    }
    if (lines.isEmpty()) return {};
    const qsizetype columns =
        lines[0].trimmed().count('|') - (lines[0].trimmed().endsWith('|') ? 1 : 0);
    if (lines.size() == 1) lines += "|";
    if (lines.size() == 2 && rule.match(lines[1]).hasMatch()) {
        const QStringList given = lines[1].trimmed().split('|');
        lines[1] = "|";
        for (qsizetype i = 1; i <= columns; ++i)
            lines[1] +=
                (i < given.size() - 1 && given[i].contains('-') ? given[i] : QString("---")) + '|';
    }
    return lines.join('\n');
}

}  // namespace

/// Drops final lines of only markup characters, whose meaning is still open.
static QString withoutLastMarks(QString markdown) {
    static const QRegularExpression onlyMarks(
        "\\A[\\s>]*(?:[-+*_=~`]+|#{1,6}|\\d{1,9}[.)]?)?\\s*\\z");
    while (!markdown.isEmpty()) {
        const qsizetype lastLine = markdown.lastIndexOf('\n') + 1;
        const QString line = markdown.mid(lastLine);
        if (!onlyMarks.match(line).hasMatch()) break;
        markdown.truncate(std::max<qsizetype>(0, lastLine - 1));
        // the line closed a code block, which is now open again
        if (line.contains("```") || line.contains("~~~")) break;
    }
    return markdown;
}

QString closeOpenMarkdown(const QString &markdown) {
    if (const QString fence = openFence(markdown); !fence.isEmpty()) {
        const QString end = markdown.mid(markdown.lastIndexOf('\n') + 1).trimmed();
        return !end.isEmpty() && end == QString(end.size(), fence[0]) && end.size() < fence.size()
            ? withoutLastLine(markdown)
            : markdown;
    }
    if (const QString before = withoutLastMarks(markdown); before.size() < markdown.size())
        return closeOpenMarkdown(before);
    static const QRegularExpression blank("\\n[ \\t]*\\n"),
        begins("^\\s*(?:[-*+]|\\d{1,9}[.)]|#{1,6}|>)\\s", QRegularExpression::MultilineOption);
    qsizetype block = 0;
    for (const auto &match : blank.globalMatch(markdown)) block = match.capturedEnd();
    const QString tail = markdown.mid(block);
    if (tail.startsWith('|')) return markdown.left(block) + tableOf(tail.split('\n'));
    qsizetype from = 0;
    for (const auto &match : begins.globalMatch(tail)) from = match.capturedEnd();
    return markdown.left(block + from) + Inline(tail.mid(from)).closed();
}
