#include "devserver/routes/dictionary.h"
#include <QStringList>
#include <mecab.h>

namespace dev {

static MeCab::Tagger &tagger() {
    static const char *arguments[] = {
        "", "-r", "/dev/null", "-d", "/var/lib/mecab/dic/ipadic-utf8", "-u", SEGMENTATION};
    thread_local const std::unique_ptr<MeCab::Tagger> tagger(
        MeCab::createTagger(std::size(arguments), const_cast<char **>(arguments)));
    if (!tagger) throw std::runtime_error("Install the package mecab-ipadic-utf8.");
    return *tagger;
}

std::string hiragana(QString katakana) {
    for (auto &letter : katakana)
        if (letter.unicode() >= 0x30a1 && letter.unicode() <= 0x30f6)
            letter = QChar(letter.unicode() - 0x60);
    return katakana.toStdString();
}

/// Features of a morpheme: part of speech with three subtypes, inflection type and form, base form,
/// reading, pronunciation.
static QStringList featuresOf(const MeCab::Node &node) {
    return QString::fromUtf8(node.feature).split(',');
}

static std::string readingOf(const std::string &text) {
    QString reading;
    for (const auto *node = tagger().parseToNode(text.c_str()); node; node = node->next)
        if (const auto features = featuresOf(*node); features.size() > 7 && node->length)
            reading += features[7];
    return hiragana(reading);
}

static bool isKana(const QString &text) {
    return std::ranges::all_of(text,
        [](QChar letter) { return letter.unicode() >= 0x3040 && letter.unicode() <= 0x30ff; });
}

/// Unknown words have no base form and reading.
static bool isUnknown(const QStringList &features) { return features.size() < 8; }

/// Excludes particles, endings, punctuation and numbers. Dependent words only count if they are
/// written in kanji, such as 中 and 円. A single kana is a segmentation error or the stem of a
/// verb, as in みた, and たれ without an ending isn't 垂れる. And 二十分 doesn't contain 十分, nor
/// 40分の a fraction.
static bool isWord(const MeCab::Node &node, const QString &written) {
    static const QStringList parts = {"名詞", "動詞", "形容詞", "副詞", "連体詞", "接続詞",
                                 "感動詞"},
                             notAlone = {"非自立", "接尾", "特殊"};
    const auto features = featuresOf(node);
    if (!parts.contains(features[0]) || features[1] == "数" || features[4] == "サ変・スル")
        return false;
    if (isUnknown(features))
        return std::ranges::all_of(written,
            [](QChar letter) { return letter.unicode() >= 0x4e00 && letter.unicode() <= 0x9fff; });
    if (features[2] == "助数詞" && isKana(written.right(1))) return false;
    if (!isKana(written))
        return !QString("一二三四五六七八九十").contains(written[0]) ||
            featuresOf(*node.prev)[1] != "数";
    const auto next = featuresOf(*node.next);
    const bool hasEnding = features[0] == "動詞" &&
        (next[0] == "助動詞" || next[1] == "接続助詞" || next[1] == "非自立" || next[1] == "接尾");
    const auto shortest = features[5] == "連用形" ? 3 : 2;
    return !notAlone.contains(features[1]) && (written.size() >= shortest || hasEnding);
}

/// The more specific part of speech where it distinguishes words.
static QString partOfSpeech(const QStringList &features) {
    if (features[1] == "副詞可能") return "副詞";
    if (features[1] == "接尾") return features[2] == "助数詞" ? features[2] : features[1];
    return features[0];
}

/// Converts ASCII to full width, which MeCab expects.
static std::string inFullWidth(QString text) {
    for (auto &letter : text) {
        if (letter == ' ') letter = u'　';
        else if (letter > ' ' && letter <= '~') letter = QChar(letter.unicode() + 0xfee0);
    }
    return text.toStdString();
}

/// The words of a row of text that begins at this position of a line.
static std::vector<Json> wordsOfRow(const QString &row, size_t line, qsizetype begin) {
    std::vector<Json> words;
    const auto text = inFullWidth(row);
    for (const auto *node = tagger().parseToNode(text.c_str()); node; node = node->next) {
        const auto features = featuresOf(*node);
        const auto written = QString::fromUtf8(node->surface, node->length);
        if (!isWord(*node, written)) continue;
        const auto start =
            begin + QString::fromUtf8(text.c_str(), node->surface - text.c_str()).size();
        const auto base = isUnknown(features) ? written : features[6];
        const auto covered = hiragana(features.value(7));
        words.push_back(
            {{"base", base.toStdString()}, {"pos", partOfSpeech(features).toStdString()},
                {"line", line}, {"start", start}, {"end", start + written.size()},
                {"covered", covered}, {"reading", base == written ? Json(covered) : Json()}});
    }
    for (auto &word : words)  // MeCab's nodes are only valid until the next call
        if (word["reading"].is_null()) word["reading"] = readingOf(word["base"]);
    return words;
}

/// A line may have several rows, such as a list of words.
std::vector<Json> wordsIn(const std::vector<std::string> &lines) {
    std::vector<Json> words;
    for (size_t line = 0; line < lines.size(); ++line) {
        qsizetype begin = 0;
        for (const QString &row : QString::fromStdString(lines[line]).split('\n')) {
            for (auto &word : wordsOfRow(row, line, begin)) words.push_back(std::move(word));
            begin += row.size() + 1;
        }
    }
    return words;
}

}  // namespace dev
