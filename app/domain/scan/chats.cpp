#include "chats.h"
#include "blank_out.h"
#include <QRegularExpression>
#include <QSet>

/// Rows of a chat, in which TIME is that of a message, and DAY the heading above those of a day, as
/// phones write them in each language. TOP has the clock, the battery and the arrow that leads
/// back, which looks like く.
static QRegularExpression rowsOfChat(QString pattern) {
    pattern.replace(
        "TIME", "(?:(?:午[前後]|오[전후])[ \\t]*)?[0-9]{1,2}:\\t?[0-9]{2}(?:[ \\t]*[AP]M)?$");
    pattern.replace("DAY",
        "(?:今日|昨日|오늘|어제|[A-Z][a-z]+day|[A-Z][a-z]+[., ]+[^ぁ-鿿\\n]*[0-9]|"
        "[月火水木金土日]曜日|[월화수목금토일]요일|(?:[0-9]{4} ?[年년]|[0-9]+ ?[/月월]) ?[0-9])"
        "[0-9年月日火水木金土曜년월일화수목금토요/()., ]*$");
    pattern.replace("TOP", "(?:[^ぁ-鿿가-힣\\n]*[0-9]%?\\n){0,2}(?:[く<〈‹]\\s)?");
    return QRegularExpression(pattern, QRegularExpression::MultilineOption);
}

/// The names that the pattern finds more than once. None if most differ, as in a timetable or a
/// list of words.
static QStringList repeatedNames(const QStringList &lines, const QRegularExpression &pattern) {
    QStringList once, repeated;
    for (const QString &line : lines)
        for (const auto &match : pattern.globalMatch(line))
            (once.contains(match.captured()) ? repeated : once) += match.captured();
    return QSet(repeated.begin(), repeated.end()).size() * 2 > once.size() ? repeated
                                                                           : QStringList();
}

/// Without who wrote each message of a chat, "21:05 田中 着いたよ" or "田中 — 21:05", and its
/// dates.
static QStringList withoutSenders(QStringList lines) {
    static const auto sender = rowsOfChat(
        "^[^\\p{L}\\n]*[0-9]{1,2}:[0-9]{2}\\]?( ?(午[前後]|[AP]\\.?M\\.?))?+[ "
        "\\t]+\\K([^\\t\\n:]+(?=[\\t:])|\\S+(?= ))"
        "|^\\[\\K[^\\]\\n]+(?=\\] \\[[^\\]\\n]*[0-9]:[0-9]{2}\\])"  // [ゆき] [오후 8:01] 着いたよ
        "|^[\\p{L}ー・]+(?=(?: [—–-] |  )[^ぁ-鿿\\n]*TIME)");
    static const QRegularExpression date(
        "^[0-9]{4}[年/.-][0-9]{1,2}[月/.-][0-9]{1,2}日? ?\\(?[月火水木金土日](曜日)?\\)?$",
        QRegularExpression::MultilineOption);
    if (!repeatedNames(lines, sender).isEmpty()) {
        blankOut(lines, sender);
        blankOut(lines, date);
    }
    return lines;
}

static qsizetype timesIn(const QString &text) {
    static const auto row = rowsOfChat("^[^\\p{L}\\n]*TIME");
    return text.count(row);
}

/// Below the last time is only the hint where one writes. That of a timetable has more below it.
bool isChat(const QString &text) {
    static const auto end = rowsOfChat("TIME\\n*(?:メッセージ.*|[^ぁ-鿿\\n]*)\\n*\\z");
    return timesIn(text.section('\n', 1)) > 1 && text.contains(end);
}

/// Blanks out what stands at a place of all lines together.
static void blankOutAt(QStringList &lines, qsizetype start, qsizetype length) {
    for (QString &line : lines) {
        if (start >= 0 && start < line.size()) line.replace(start, length, QString(length, ' '));
        start -= line.size() + 1;
    }
}

/// Without the name of the other person, which a screenshot of a chat has between the clock, if
/// that isn't cut off, and the first day or message. A message would have its time beside it, and a
/// poster has one below the day.
static QStringList withoutContact(QStringList lines) {
    static const auto
        read = rowsOfChat("^(既読|읽음|Read)"),
        contact = rowsOfChat(
            "\\A(?<top>TOP)[^\\p{L}\\n]*\\K[^\\t\\n]{1,12}"
            "(?=\\s(?:(?<day>DAY)(?!\\n[^\\p{L}\\n]*TIME)|(?!既読|[^\\p{L}\\n]*TIME)))");
    const QString text = lines.join('\n');
    const auto name = contact.match(text);
    const bool hasClock = name.captured("top").contains(':'),
               hasDay = !name.captured("day").isEmpty();
    if (!name.hasMatch() ||
        !(hasDay ? hasClock || timesIn(text) : hasClock && text.count(read) > 1))
        return lines;
    blankOutAt(lines, name.capturedStart(), name.capturedLength());
    return lines;
}

/// Without the names above messages. One's own messages have none, which may be half of them.
static QStringList withoutNamesAbove(QStringList lines) {
    static const auto
        above = rowsOfChat(
            "(?:\\ATOP(?:[^\\n]{1,12}\\n(?!DAY))?|^[^\\p{L}\\n]*TIME\\n|(?:^|\\t)DAY\\n)"
            "[^\\p{L}\\n]*\\K[\\p{L}ー・]{1,8}"
            "(?=\\tDAY|\\n(?![^\\p{L}\\n]*TIME))"),
        row = rowsOfChat("^[\\p{L}ー・]{1,8}(?=$|\\tDAY)");
    const QString text = lines.join('\n');
    if (!isChat(text)) return lines;
    QStringList names;
    for (const auto &name : above.globalMatch(text)) names += name.captured();
    const bool isGroup = names.size() > 1 && names.size() * 2 >= timesIn(text.section('\n', 1));
    if (names.removeDuplicates() || isGroup) blankOut(lines, row, names);
    return lines;
}

/// Without the headings above the messages of a day. A message such as 金曜日 has its time below.
static QStringList withoutDays(QStringList lines) {
    static const auto day = rowsOfChat("(?:^|\\t)\\KDAY(?!\\n(?:既読\\n)?[^\\p{L}\\n]*TIME)");
    const QString text = lines.join('\n');
    if (isChat(text))
        for (const auto &heading : day.globalMatch(text))
            blankOutAt(lines, heading.capturedStart(), heading.capturedLength());
    return lines;
}

/// Without the marks of messages that were read, and the hint where one writes the next.
static QStringList withoutReceipts(QStringList lines) {
    static const auto mark = rowsOfChat(
        "^((既読|읽음|Read)(?=[ 0-9:]*$)|メッセージを入力$|午[前後](?=[0-9]{1,2}:[0-9]{2}$))");
    if (timesIn(lines.join('\n'))) blankOut(lines, mark);
    return lines;
}

QStringList withoutMarksOfChat(QStringList lines) {
    lines = withoutContact(withoutNamesAbove(withoutSenders(std::move(lines))));
    return withoutReceipts(withoutDays(std::move(lines)));
}

/// Those in Korean are no meanings: 오후 2:19 beside こんにちは.
QStringList withoutTimes(QStringList lines) {
    static const QRegularExpression korean("(?<![\\p{L}\\[])(오전|오후)[ \\t]*[0-9]{1,2}:[0-9]{2}");
    blankOut(lines, korean);
    return lines;
}
