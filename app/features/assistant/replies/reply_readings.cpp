#include "reply_readings.h"
#include "core/japanese.h"
#include "core/sentence_readings.h"
#include "domain/scan/entry_texts.h"
#include "features/ai/choices/ai_chat_settings.h"
#include "features/ai/choices/ai_preferences.h"
#include <QMap>
#include <QRegularExpression>

namespace {

constexpr qsizetype longestRun = 160, mostRuns = 100, longestWord = 12;

bool holdsKanji(QStringView text) { return std::ranges::any_of(text, needsReading); }

struct JapaneseRun {
    int start;
    QString text;
    bool holds(const ChatReading &reading) const {
        return start <= reading.start && reading.end <= start + text.size();
    }
};

/// Japanese text outside of code and link targets. Numbers decide how the character after them is
/// read (3時, 1月), and so does what stands for any number (〜人).
QList<JapaneseRun> japaneseIn(const QString &text) {
    static const QRegularExpression either(
        "(```[\\s\\S]*?```|`[^`]*`|\\]\\([^)]*\\))|[" + QString(readableRange) + "0-9０-９〜～]+");
    QList<JapaneseRun> found;
    for (const auto &match : either.globalMatch(text))
        if (match.capturedStart(1) < 0 && match.capturedLength() <= longestRun &&
            holdsKanji(match.capturedView()))
            found += {int(match.capturedStart()), match.captured()};
    return found;
}

/// A word with its position and reading.
struct Word {
    QString text;
    TermSpan span;
};

/// Readings that the reply itself gives in brackets, 明日（あす）, or in the next cell of a table,
/// by word. Empty if they differ.
QHash<QString, QString> writtenReadings(const QString &text) {
    static const QRegularExpression written(
        "(?<!\\p{sc:Han})(\\p{sc:Han}+)[*」』]*(?|\\s?[（(]([ぁ-ゖァ-ヺー]+)[)）]| *\\| "
        "*([ぁ-ゖァ-ヺー]+) *\\|)");
    QHash<QString, QString> readings;
    for (const auto &match : written.globalMatch(text)) {
        const QString word = match.captured(1), reading = kataToHira(match.captured(2));
        readings[word] = readings.value(word, reading) == reading ? reading : QString();
    }
    return readings;
}

/// The reading that the reply gives, or that of the segmentation, which knows the sentence, unless
/// the dictionary has a usual word that is read otherwise: 上野 is no こうずけ.
std::optional<QString> readingOf(
    const Word &word, const QString &written, const Keyed<QList<DictionaryResult>> &entries) {
    const std::optional<QString> heard = word.span.reading;
    QStringList known;
    for (const DictionaryResult &entry : entries[word.text])
        for (const JapaneseForm &form : entry.japanese)
            if (form.word == word.text) known += kataToHira(form.reading);
    if (!written.isEmpty() && (known.isEmpty() || known.contains(written))) return written;
    if (word.text != word.span.term) return heard;
    const bool isRare = std::ranges::none_of(entries[word.text], isUsual);
    const bool isHeard = heard && (isRare || known.contains(kataToHira(*heard)));
    return known.isEmpty() || isHeard ? heard : known.first();
}

QList<Word> wordsIn(const QStringList &lines, const QList<TermSpan> &spans) {
    QList<Word> words;
    for (const TermSpan &span : spans) {
        const bool isValid = span.line >= 0 && span.line < lines.size() && span.start >= 0 &&
            span.start < span.end && span.end <= lines[span.line].size();
        if (isValid) words += {lines[span.line].mid(span.start, span.end - span.start), span};
    }
    return words;
}

/// None if the dictionary fails: the readings are those of the segmentation then, as those of names
/// always are.
Task<Keyed<QList<DictionaryResult>>> entriesOf(
    QObject &, DictionaryRepository &dictionary, QList<Word> words, QList<SegmentedTerm> known) {
    QStringList terms;
    for (const SegmentedTerm &term : known)
        if (std::ranges::find(words, term.base, &Word::text) != words.end()) terms += term.base;
    terms.removeDuplicates();
    if (terms.isEmpty()) co_return {};
    try {
        co_return (co_await dictionary.batchLookup(terms)).found;
    } catch (const std::exception &) { co_return {}; }
}

/// The readings of single words.
Task<QList<ChatReading>> readingsIn(QObject &owner, DictionaryRepository &dictionary,
    QList<JapaneseRun> runs, QHash<QString, QString> written) {
    static const QRegularExpression kana("\\A[ぁ-ゖァ-ヺー]+\\z");
    QStringList lines;
    for (const JapaneseRun &run : runs) lines += run.text;
    const SegmentResponse found = co_await dictionary.segment(lines);
    const QList<Word> words = wordsIn(lines, found.spans);
    const auto entries = co_await entriesOf(owner, dictionary, words, found.terms);
    QList<ChatReading> readings;
    for (const Word &word : words) {
        const auto reading = readingOf(word, written[word.text], entries);
        if (!holdsKanji(word.text) || word.text.size() > longestWord || !reading ||
            !kana.match(*reading).hasMatch())
            continue;
        const int start = runs[word.span.line].start;
        readings +=
            {start + word.span.start, start + word.span.end, word.text, kataToHira(*reading)};
    }
    co_return readings;
}

/// Replaces readings by those that depend on the sentence.
void correct(
    QMap<int, ChatReading> &readings, const QString &text, const QList<JapaneseRun> &runs) {
    for (const auto &[start, said] : sentenceReadings(text).asKeyValueRange()) {
        const auto &[word, sound] = said;
        const ChatReading reading{int(start), int(start + word.size()), word, sound};
        const ChatReading whole = readings.value(reading.start);
        if (!sound.isEmpty() && whole.term.startsWith(word) && whole.reading.startsWith(sound))
            continue;  // the same, with its ending
        if (std::ranges::any_of(runs, [&](const JapaneseRun &run) { return run.holds(reading); }))
            readings[reading.start] = reading;
    }
}

/// Of overlapping words, only the first one counts, even if its reading is unknown.
QList<ChatReading> shown(const QMap<int, ChatReading> &readings) {
    QList<ChatReading> shown;
    int end = 0;
    for (const ChatReading &reading : readings) {
        if (reading.start < end) continue;
        end = reading.end;
        if (!reading.reading.isEmpty()) shown += reading;
    }
    return shown;
}

}  // namespace

ReplyReadings::ReplyReadings(Session &session) : session_(session), dictionary_(session.api) {
    connect(&session.service<AiPreferences>().furigana, &AnySetting::changed, this,
        &ReplyReadings::changed);
    connect(&session.service<AiChatSettings>(), &AiChatSettings::changed, this,
        &ReplyReadings::changed);
}

bool ReplyReadings::wanted() const {
    return session_.service<AiPreferences>().furigana.value() &&
        session_.service<AiChatSettings>().useAi();
}

Task<QList<ChatReading>> ReplyReadings::of(QString text) {
    if (!wanted()) co_return QList<ChatReading>();
    if (const auto *known = known_[text]) co_return *known;
    const auto found = co_await lookUp(text);
    known_.insert(text, new QList(found));
    co_return found;
}

Task<QList<ChatReading>> ReplyReadings::lookUp(QString text) {
    const QList<JapaneseRun> runs = japaneseIn(text);
    const QHash<QString, QString> written = writtenReadings(text);
    QMap<int, ChatReading> readings;  // by position
    for (qsizetype first = 0; first < runs.size(); first += mostRuns) {
        const auto found =
            co_await readingsIn(*this, dictionary_, runs.mid(first, mostRuns), written);
        for (const ChatReading &reading : found) readings[reading.start] = reading;
    }
    correct(readings, text, runs);
    co_return shown(readings);
}
