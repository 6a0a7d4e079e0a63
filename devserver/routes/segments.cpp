#include "devserver/routes/dictionary.h"
#include <QStringList>
#include <mecab.h>

namespace dev {

static MeCab::Tagger &tagger() {
    thread_local const std::unique_ptr<MeCab::Tagger> tagger(MeCab::createTagger("-r /dev/null -d /var/lib/mecab/dic/ipadic-utf8"));
    if (!tagger) throw std::runtime_error("Install the package mecab-ipadic-utf8.");
    return *tagger;
}

static std::string hiragana(QString katakana) {
    for (auto &letter : katakana)
        if (letter.unicode() >= 0x30a1 && letter.unicode() <= 0x30f6) letter = QChar(letter.unicode() - 0x60);
    return katakana.toStdString();
}

/// The features of a word: part of speech, three finer parts, inflection type and form, base form, reading, pronunciation.
static QStringList featuresOf(const MeCab::Node &node) {
    return QString::fromUtf8(node.feature).split(',');
}

static std::string readingOf(const std::string &text) {
    QString reading;
    for (const auto *node = tagger().parseToNode(text.c_str()); node; node = node->next)
        if (const auto features = featuresOf(*node); features.size() > 7 && node->length) reading += features[7];
    return hiragana(reading);
}

/// Particles, endings, signs, numbers and the like are no words to learn.
static bool isWord(const QStringList &features) {
    static const QStringList parts = {"名詞", "動詞", "形容詞", "副詞", "連体詞", "接続詞", "感動詞"}, notAlone = {"非自立", "接尾", "数"};
    return features.size() > 7 && parts.contains(features[0]) && !notAlone.contains(features[1]) && features[4] != "サ変・スル";
}

std::vector<Json> wordsIn(const std::vector<std::string> &lines) {
    std::vector<Json> words;
    for (size_t line = 0; line < lines.size(); ++line) {
        const auto *text = lines[line].c_str();
        for (const auto *node = tagger().parseToNode(text); node; node = node->next) {
            const auto features = featuresOf(*node);
            if (!isWord(features)) continue;
            const auto start = QString::fromUtf8(text, node->surface - text).size();
            const auto length = QString::fromUtf8(node->surface, node->length).size();
            words.push_back({{"base", features[6].toStdString()}, {"pos", features[0].toStdString()}, {"line", line},
                             {"start", start}, {"end", start + length}, {"covered", hiragana(features[7])}});
        }
    }
    for (auto &word : words) word["reading"] = readingOf(word["base"]);
    return words;
}

}
