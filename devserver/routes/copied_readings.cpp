/*
 * Recognizes readings that were copied into a text, cuts them out, has `wordsIn` split the rest,
 * and maps the words back to the original positions. `kanjiIn` collects candidates, `KanjiReader`
 * tells how much of their kana can be a reading, and `readingsIn` picks the likeliest length and
 * decides whether the text has such readings at all. If not, the text is split as it stands.
 */
#include "devserver/routes/copied_readings.h"
#include "app/core/japanese.h"
#include "devserver/core/edict.h"
#include "devserver/text/morphemes.h"
#include "devserver/text/segments.h"
#include <QRegularExpression>

namespace dev {

namespace {

/// Kanji with the kana behind them, which begin with their reading.
struct Reading {
    // Readings stay sorted by line and position, which the cutting in `wordsOfCopiedText` relies
    // on.
    size_t line;
    qsizetype start;  // of the kana
    QString kanji, kana;
};

/// The kanji of all lines that have kana behind them, and how many have none.
std::pair<QList<Reading>, qsizetype> kanjiIn(const std::vector<std::string> &lines) {
    // The kana run on to the next other character: 学校がっこうへ行いく gives 学校 with がっこうへ and 行 with いく.
    // What isn't reading is cut off later.
    static const QRegularExpression pattern("([一-鿿々]+)([ぁ-ゖ]*)");
    std::pair<QList<Reading>, qsizetype> found;
    for (size_t line = 0; line < lines.size(); ++line)
        for (const auto &match : pattern.globalMatch(QString::fromStdString(lines[line])))
            if (match.capturedLength(2))
                found.first += {line, match.capturedStart(2), match.captured(1), match.captured(2)};
            else ++found.second;
    return found;
}

/// Without what changes in compounds: がっこう is がく and こう.
QString plain(const QString &kana) {
    QString plain;
    // Decomposition splits が into か and its voicing mark, and only the first character is kept.
    for (const QChar c : kana) plain += QString(c).normalized(QString::NormalizationForm_D)[0];
    return plain;
}

// Loads the readings for the whole text with two queries, so that `lengthsOf` needs none.
class KanjiReader {
public:
    KanjiReader(const Call &call, const QList<Reading> &readings) {
        Json letters = Json::array(), words = Json::array();
        for (const Reading &reading : readings) {
            for (const char *end : {"", "さん"})  // 母さん has another reading than 母
                words.push_back(reading.kanji.toStdString() + end);
            for (const QChar kanji : reading.kanji) letters.push_back(QString(kanji).toStdString());
        }
        const Call asked = call.with({{"letters", letters}, {"words", words}});
        for (const Json &row : asked.rows("select character, line from dictionary.kanji where "
                                          "character in (select value from "
                                          "json_each(:letters))"))
            addKanji(QString::fromStdString(row["character"]), kanjiOf(row["line"]));
        for (const Json &row : asked.rows("select term, reading from dictionary.entries where term "
                                          "in (select value from json_each(:words))")) {
            const QString term = QString::fromStdString(row["term"]),
                          kana = QString::fromStdString(row["reading"]);
            // 母さん, read かあさん, adds かあ to the readings of 母.
            const qsizetype suffix = term.endsWith("さん") ? 2 : 0;
            words_[term.chopped(suffix)] += kana.chopped(suffix);
        }
    }

    /// How much of the kana may be the reading of the kanji.
    QSet<qsizetype> lengthsOf(const Reading &reading) const {
        // Holds the positions in the kana where the kanji so far can end. For 学校 with がっこうへ, 学
        // leads from 0 to 2 and 校 from there to 4. If a kanji has no fitting reading, the set
        // becomes empty.
        QSet<qsizetype> ends{0};
        for (qsizetype i = 0; i < reading.kanji.size(); ++i) {
            QSet<qsizetype> next;
            // 々 is read like the kanji before it, as in 人々.
            const QChar kanji =
                reading.kanji[i] == u'々' && i ? reading.kanji[i - 1] : reading.kanji[i];
            for (const qsizetype end : ends)
                for (const QString &kana : letters_[kanji])
                    if (isSaid(kana, reading.kana.mid(end, kana.size()))) next += end + kana.size();
            ends = next;
        }
        // Whole words also cover readings that can't be divided among their kanji, such as きょう for
        // 今日.
        for (const QString &kana : words_[reading.kanji])
            if (reading.kana.startsWith(kana)) ends += kana.size();
        return ends;
    }

private:
    void addKanji(const QString &kanji, const Json &data) {
        for (const char *type : {"on", "kun"})
            for (const std::string text : data[type])
                letters_[kanji[0]] +=
                    kataToHira(QString::fromStdString(text)).remove('-').section('.', 0, 0);
    }
    static bool isSaid(const QString &reading, const QString &kana) {
        // Before another kanji, a final つ, ち, く or き may turn into っ: がく fits がっ in がっこう.
        const bool isShort = kana.endsWith("っ") && QString("つちくき").contains(reading.back());
        return plain(kana) == plain(reading) ||
            (isShort && plain(kana.chopped(1)) == plain(reading.chopped(1)));
    }

    QHash<QChar, QStringList> letters_;
    QHash<QString, QStringList> words_;
};

/// The readings in a text, if nearly all of its kanji have them.
QList<Reading> readingsIn(const Call &call, const std::vector<std::string> &lines) {
    auto [readings, without] = kanjiIn(lines);
    // At most one kanji group without kana per four with them: 8 allow 2, but not 3. This spares
    // most ordinary texts the lookups.
    if (readings.size() < 2 || without * 4 > readings.size()) return {};
    const KanjiReader reader(call, readings);
    QList<Reading> found;
    int cost = 0, costAsWritten = 0;
    for (Reading &reading : readings) {
        const auto costWithout = [&](qsizetype length) {
            return costOf(reading.kanji + reading.kana.sliced(length));
        };
        const auto lengths = reader.lengthsOf(reading);
        // Kana that fit no reading are ordinary text, so this group counts as one without. The
        // minimum below also needs at least one length.
        if (lengths.isEmpty()) {
            ++without;
            continue;
        }
        // 話はなします is 話します rather than 話ます
        const qsizetype length = std::ranges::min(lengths, {}, costWithout);
        cost += costWithout(length);
        // Summed over the same groups as `cost`, so that both totals can be compared.
        costAsWritten += costWithout(0);
        reading.kana.truncate(length);
        found += reading;
    }
    // The share is tested again because `without` may have grown. Cutting must also make the text
    // cheaper as a whole.
    const bool hasReadings = found.size() > 1 && without * 4 <= found.size() &&
        cost < costAsWritten;  // 生き生き has none
    return hasReadings ? found : QList<Reading>();
}

}  // namespace

std::vector<Json> wordsOfCopiedText(const Call &call, const std::vector<std::string> &lines) {
    const auto readings = readingsIn(call, lines);
    if (readings.isEmpty()) return wordsIn(lines);
    std::vector<std::string> plain;
    std::vector<QList<qsizetype>> places;  // of the letters that stay
    for (size_t line = 0; line < lines.size(); ++line) {
        QString text = QString::fromStdString(lines[line]);
        // Maps each position of the shortened text to the original. For 学校がっこうへ行いく, 学校へ行く remains
        // with 0, 1, 6, 7, 9.
        QList<qsizetype> kept(text.size());
        std::iota(kept.begin(), kept.end(), 0);
        // Goes backwards, since a cut would shift the starts of all readings behind it.
        for (const Reading &reading : readings | std::views::reverse) {
            if (reading.line != line) continue;
            text.remove(reading.start, reading.kana.size());
            kept.remove(reading.start, reading.kana.size());
        }
        plain.push_back(text.toStdString());
        places.push_back(kept);
    }
    auto words = wordsIn(plain);
    for (Json &word : words) {
        const auto &kept = places[word["line"]];
        word["start"] = kept[word["start"].get<qsizetype>()];
        // Taken from the last letter, as the end may lie behind the list. 行く ends at 5 in the
        // short text, so 9 + 1 gives 10, and the い inside is included.
        word["end"] = kept[word["end"].get<qsizetype>() - 1] + 1;
        const QString base = QString::fromStdString(word["base"]);
        for (const Reading &reading : readings) {
            // For 行く, く is left and い + く gives the reading. A word with further kanji behind,
            // like 食べ物, keeps the reading from `wordsIn`, as this one covers only its beginning.
            const QString end = base.sliced(std::min(reading.kanji.size(), base.size()));
            if (reading.line == word["line"] &&
                reading.start - reading.kanji.size() == word["start"] &&
                base.startsWith(reading.kanji) && !hasKanji(end))
                word["reading"] = (reading.kana + end).toStdString();
        }
    }
    return words;
}

}  // namespace dev
