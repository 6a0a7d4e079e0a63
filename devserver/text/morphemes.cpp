/*
 * Splits Japanese text into morphemes with MeCab and turns its nodes into values with readings in
 * hiragana. Each thread has one tagger and one lattice. A new sentence in the lattice replaces the
 * last one, so results are copied out of its nodes before a function returns. MeCab counts in
 * UTF-8 bytes and the callers in QString units, so places are converted in both directions.
 */
#include "devserver/text/morphemes.h"
#include "app/core/japanese.h"
#include "devserver/core/edict.h"
#include "devserver/text/tagger.h"
#include <QRegularExpression>

namespace dev {

static MeCab::Tagger &tagger() {
    thread_local const auto tagger =
        createTagger({"-d", "/var/lib/mecab/dic/unidic", "-u", dictionaryFile("everyday.dic")});
    if (!tagger) throw std::runtime_error("Install the package unidic-mecab.");
    return *tagger;
}

static MeCab::Lattice &lattice() {
    thread_local const std::unique_ptr<MeCab::Lattice> lattice(MeCab::createLattice());
    return *lattice;
}

std::string hiragana(const QString &katakana) { return kataToHira(katakana).toStdString(); }

// Also true of an empty text.
bool isKana(const QString &text) {
    return std::ranges::all_of(
        text, [](QChar letter) { return isHiragana(letter) || isKatakana(letter); });
}

// Tells 動かせる with the lemma 動かす by its ending せる and the shared 動か. The readings are compared as
// well, since うごかせる in kana doesn't begin with 動か.
bool isAbleTo(const Morpheme &verb) {
    static const QRegularExpression ending("[えけげせてねべめれ]る$");
    return verb.part == "動詞" && verb.baseReading != verb.lemmaReading &&
        verb.baseReading.contains(ending) &&
        (verb.base.startsWith(verb.lemma.chopped(1)) ||
            verb.baseReading.startsWith(verb.lemmaReading.chopped(1)));
}

static Morpheme morphemeOf(const MeCab::Node &node, qsizetype start) {
    // Columns of the dictionary's comma-separated features, counted from 0: Form is 5, Lemma 7 and
    // BaseReading 21.
    enum {
        Part,
        Kind,
        Detail,
        Inflection = 4,
        Form,
        LemmaReading,
        Lemma,
        Base = 10,
        Reading = 20,
        BaseReading
    };
    const QString written = QString::fromUtf8(node.surface, node.length);
    // Must go before the split, or a comma in quotes would shift the columns behind it. Without
    // its asterisk, an unset column is empty, which valueOr relies on.
    static const QRegularExpression quoted("\"[^\"]*\"");  // which has commas
    const QStringList features =
        QString::fromUtf8(node.feature).remove(quoted).remove('*').split(',');
    static const QRegularExpression older("ずる$");  // 信じる
    const auto valueOr = [&](qsizetype i, const QString &other) {
        // Rows of unknown words may be shorter, and value() then gives an empty string where []
        // would fail.
        const QString value = features.value(i);
        return value.isEmpty() ? other : value;
    };
    const bool isSpoken = isKana(written) && features[Part] != "補助記号";
    const auto kana = [&](qsizetype i) {
        return kataToHira(valueOr(i, isSpoken ? written : QString()));  // MeCab lacks new words
    };
    return {.written = written,
        .start = start,
        .part = features[Part],
        .kind = features.value(Kind),
        .detail = features.value(Detail),
        .inflection = features.value(Inflection),
        .form = features.value(Form),
        .base = valueOr(Base, written).replace(older, "じる"),
        .baseReading = kana(BaseReading).replace(older, "じる"),
        .reading = kana(Reading),
        .lemma = features.value(Lemma).section('-', 0, 0),  // バス-bus
        .lemmaReading = kataToHira(features.value(LemmaReading))};
}

static std::vector<Morpheme> morphemesFrom(const MeCab::Node *node, const char *read) {
    std::vector<Morpheme> morphemes;
    qsizetype start = 0;
    for (; node; node = node->next) {
        if (!node->length) continue;
        // The bytes since the last morpheme's surface include blanks that MeCab skipped. In 木 が, が
        // begins at byte 4, which gives start 2.
        start += QString::fromUtf8(read, node->surface - read).size();
        read = node->surface;
        morphemes.push_back(morphemeOf(*node, start));
    }
    return morphemes;
}

// The cost of the best path through the whole text, summed up at its end; lower is likelier.
int costOf(const QString &text) {
    const QByteArray read = text.toUtf8();
    lattice().set_sentence(read.data(), read.size());
    tagger().parse(&lattice());
    return static_cast<int>(lattice().eos_node()->cost);
}

std::vector<Morpheme> morphemesOf(
    const QString &text, const QList<qsizetype> &breaks, const QList<qsizetype> &joins) {
    const QByteArray read = text.toUtf8();
    lattice().set_sentence(read.data(), read.size());
    const auto constrain = [&](const QList<qsizetype> &places, int kind) {
        for (const qsizetype place : places)
            lattice().set_boundary_constraint(text.first(place).toUtf8().size(), kind);
    };
    constrain(breaks, MECAB_TOKEN_BOUNDARY);
    constrain(joins, MECAB_INSIDE_TOKEN);
    tagger().parse(&lattice());
    return morphemesFrom(lattice().bos_node(), read.data());
}

// Looks for the reading among all dictionary words that span the whole text, not just those on the
// best path. The word comes back unchanged if none has it.
Morpheme readAs(const Morpheme &word, const QString &reading) {
    if (word.reading == reading) return word;
    const QByteArray read = word.written.toUtf8();
    lattice().set_sentence(read.data(), read.size());
    tagger().parse(&lattice());
    Morpheme best = word;
    // Pairs compare their first part first, so a proper noun loses to any other word, however
    // cheap it is.
    std::pair least{true, std::numeric_limits<long>::max()};  // names come last
    for (const auto *node = lattice().begin_nodes(0); node; node = node->bnext) {
        if (node->length != read.size()) continue;
        const Morpheme other = morphemeOf(*node, word.start);
        const std::pair cost{other.kind == "固有名詞", node->cost};
        if (other.reading != reading || cost >= least) continue;
        best = other;
        least = cost;
    }
    return best;
}

// Gives fewer than count when MeCab runs out of analyses. Each one is copied before the next is
// asked for, and the bytes must live until the last.
std::vector<std::vector<Morpheme>> likelyMorphemesOf(const QString &text, int count) {
    const QByteArray read = text.toUtf8();
    std::vector<std::vector<Morpheme>> likely;
    tagger().parseNBestInit(read.data(), read.size());
    while (int(likely.size()) < count)
        if (const auto *node = tagger().nextNode())
            likely.push_back(morphemesFrom(node, read.data()));
        else break;
    return likely;
}

// False for an empty text, and for an adjective with anything behind it that is a morpheme of its
// own.
bool isAdjective(const QString &text) {
    const auto words = morphemesOf(text);
    return words.size() == 1 && words[0].part == "形容詞";
}

}  // namespace dev
