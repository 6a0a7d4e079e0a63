#include "devserver/text/lexicon.h"
#include "app/core/japanese.h"
#include <QFile>

namespace dev {

namespace {
struct Entry {
    QString term, reading, usual;  // the last as it is usually written
};
}  // namespace

/// The words by the lemmas of their morphemes, the most usual of each first.
static const QHash<QString, std::vector<Entry>> &lexicon() {
    static const auto lexicon = [] {
        QHash<QString, std::vector<Entry>> lexicon;
        QFile file(LEXICON);
        if (!file.open(QFile::ReadOnly)) throw std::runtime_error("No lexicon");
        while (!file.atEnd()) {
            const QStringList row = QString::fromUtf8(file.readLine()).chopped(1).split('\t');
            lexicon[row[0]].push_back({row[1], row[2], row[3]});
        }
        return lexicon;
    }();
    return lexicon;
}

/// Some morphemes, the last of which may inflect: 気を|つけ.
struct Run {
    QString written, base, reading;
};

/// Whether an entry is written or spoken like the morphemes. 何をやる has no 何やら.
static bool isSame(const Entry &entry, const Run &run) {
    return entry.term == run.base || soundKey(entry.reading) == soundKey(run.reading);
}

/// How well an entry fits: whether it is written, inflected and spoken like the morphemes.
static int likeness(const Entry &entry, const Run &run) {
    const bool isForm = run.written != run.base && entry.term.size() == run.base.size() &&
        entry.term.back() == run.base.back() && run.written.startsWith(entry.term.chopped(1));
    return 4 * (entry.term == run.base) + 3 * isForm + (entry.reading == run.reading);
}

Term termAt(std::span<const Morpheme> morphemes) {
    static const size_t longest = 8;
    static const QStringList marks{"補助記号", "空白", "記号"};
    Term found;
    QString key, written, reading;  // of those before the last
    for (size_t size = 1; size <= std::min(morphemes.size(), longest); ++size) {
        const Morpheme &last = morphemes[size - 1];
        if (marks.contains(last.part) || last.isUnknown()) break;
        key += (key.isEmpty() ? "" : " ") + last.lemma;
        const auto entries = lexicon().find(size == 1 ? key + '/' + last.lemmaReading : key);
        const Run run{written + last.written, written + last.base, reading + last.baseReading};
        written += last.written;
        reading += last.reading;
        if (entries == lexicon().end()) continue;
        const Entry &entry = *std::ranges::max_element(
            *entries, {}, [&](const Entry &entry) { return likeness(entry, run); });
        if (size > 1 && !isSame(entry, run)) continue;
        found = {hasKanji(run.written) && !entry.usual.isEmpty() ? entry.term : entry.usual,
            entry.reading, size};
    }
    const auto taught = lexicon().find('=' + found.term);
    if (found.size == 1 && morphemes[0].part == "名詞" && taught != lexicon().end() &&
        taught->size() == 1)
        found.reading = taught->front().reading;
    return found;
}

Term saidOf(const QString &thing, const QString &reading) {
    const auto entries = lexicon().find(thing + '>' + reading);
    if (entries == lexicon().end()) return {};
    return {entries->front().term, entries->front().reading, 1};
}

}  // namespace dev
