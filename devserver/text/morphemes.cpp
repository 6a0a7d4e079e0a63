#include "devserver/text/morphemes.h"
#include "app/core/japanese.h"
#include <mecab.h>

namespace dev {

static std::unique_ptr<MeCab::Tagger> taggerWith(const char *dictionaries) {
    const char *arguments[] = {
        "", "-r", "/dev/null", "-d", "/var/lib/mecab/dic/ipadic-utf8", "-u", dictionaries};
    std::unique_ptr<MeCab::Tagger> tagger(
        MeCab::createTagger(std::size(arguments), const_cast<char **>(arguments)));
    if (!tagger) throw std::runtime_error("Install the package mecab-ipadic-utf8.");
    return tagger;
}

static MeCab::Tagger &tagger() {
    thread_local const auto tagger = taggerWith(SEGMENTATION);
    return *tagger;
}

std::string hiragana(const QString &katakana) { return kataToHira(katakana).toStdString(); }

bool isKana(const QString &text) {
    return std::ranges::all_of(text,
        [](QChar letter) { return letter.unicode() >= 0x3040 && letter.unicode() <= 0x30ff; });
}

bool isUnknown(const QStringList &features) { return features.size() < 8; }

bool isEnding(const QStringList &features) {
    return features.value(0) == "助動詞" ||
        QStringList{"接続助詞", "非自立", "接尾", "副詞化"}.contains(features.value(1));
}

/// Splits phrases such as 汗をかく, which `phrases.py` has added with these additional features.
static std::vector<Morpheme> morphemesFrom(const MeCab::Node *node, const char *read) {
    enum { Noun = 9, NounBase, NounReading, Verb, VerbReading };
    std::vector<Morpheme> morphemes;
    qsizetype start = 0;
    for (; node; node = node->next) {
        if (!node->length) continue;
        start += QString::fromUtf8(read, node->surface - read).size();
        read = node->surface;
        const auto written = QString::fromUtf8(read, node->length);
        const auto features = QString::fromUtf8(node->feature).split(',');
        if (features.size() <= VerbReading) {
            morphemes.push_back({written, start, features});
            continue;
        }
        if (const auto &noun = features[Noun]; !noun.isEmpty())
            morphemes.push_back({noun, start,
                {"名詞", "一般", "*", "*", "*", "*", features[NounBase], features[NounReading]},
                hiragana(features[NounReading])});
        const auto &verb = features[Verb];
        const auto particle = written.sliced(features[Noun].size()).chopped(verb.size());
        if (!particle.isEmpty())
            morphemes.push_back({particle, start + features[Noun].size(),
                {"助詞", "格助詞", "*", "*", "*", "*", particle, hiraToKata(particle)}});
        morphemes.push_back({verb, start + written.size() - verb.size(), features.first(Noun),
            hiragana(features[VerbReading])});
    }
    return morphemes;
}

static MeCab::Lattice &lattice() {
    thread_local const std::unique_ptr<MeCab::Lattice> lattice(MeCab::createLattice());
    return *lattice;
}

int costOf(const QString &text) {
    const QByteArray read = text.toUtf8();
    lattice().set_sentence(read.data(), read.size());
    tagger().parse(&lattice());
    return static_cast<int>(lattice().eos_node()->cost);
}

std::vector<Morpheme> morphemesOf(
    const QString &text, const QList<qsizetype> &breaks, const QList<WholeWord> &whole) {
    const QByteArray read = text.toUtf8();
    const auto bytesUntil = [&](qsizetype place) { return text.first(place).toUtf8().size(); };
    lattice().set_sentence(read.data(), read.size());
    for (const qsizetype place : breaks)
        lattice().set_boundary_constraint(bytesUntil(place), MECAB_TOKEN_BOUNDARY);
    for (const auto &[start, end, features] : whole)
        lattice().set_feature_constraint(bytesUntil(start), bytesUntil(end), features);
    tagger().parse(&lattice());
    return morphemesFrom(lattice().bos_node(), read.data());
}

std::vector<std::vector<Morpheme>> likelyMorphemesOf(const std::string &text, int count) {
    std::vector<std::vector<Morpheme>> likely;
    tagger().parseNBestInit(text.c_str());
    for (int i = 0; i < count; ++i)
        likely.push_back(morphemesFrom(tagger().nextNode(), text.c_str()));
    return likely;
}

}  // namespace dev
