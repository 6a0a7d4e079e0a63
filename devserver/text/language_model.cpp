#include "devserver/text/language_model.h"
#include "app/core/japanese.h"
#include <QFile>
#undef signals  // a name in GLib
#include <libkkc/libkkc.h>

namespace dev {

/// How much likelier or less likely learners read a word than its texts suggest. These few numbers
/// hardly matter: the words found are about the same with half or twice as much.
constexpr double perLevel = 0.5, ofName = -3.5, inKana = -0.5, ofMissingWord = -6,
                 ofKanaWord = 0.25;

using Rows = std::vector<QByteArrayView>;

/// The words of the dictionary by their sound, and those in kanji also by their spelling. Few are
/// ever looked for, so each row is only read then.
static const std::unordered_map<std::string_view, Rows> &spellings() {
    static const QByteArray text = [] {
        QFile file(SPELLINGS);
        if (!file.open(QFile::ReadOnly)) throw std::runtime_error("Can't read " SPELLINGS);
        return file.readAll();
    }();
    static const auto all = [] {
        std::unordered_map<std::string_view, Rows> words;
        for (qsizetype start = 0, end = 0; start < text.size(); start = end + 1) {
            end = text.indexOf('\n', start);
            const qsizetype kana = text.indexOf('\t', start),
                            written = text.indexOf('\t', kana + 1);
            const auto row = QByteArrayView(text).sliced(start, end - start),
                       spelling = QByteArrayView(text).sliced(kana + 1, written - kana - 1);
            words[{row.data(), size_t(kana - start)}].push_back(row);
            if (hasKanji(QString::fromUtf8(spelling)))
                words[{spelling.data(), size_t(spelling.size())}].push_back(row);
        }
        return words;
    }();
    return all;
}

static ModelWord wordOf(QByteArrayView line) {
    const auto row = line.toByteArray().split('\t');
    const QByteArray &kind = row[4];
    const bool isName = kind == "name";
    const double usual = isName || kind == "place" ? ofName : perLevel * (row[2].toInt() - 5);
    const auto endings = QString::fromUtf8(row[3]).split(' ', Qt::SkipEmptyParts);
    std::set<std::string> company;
    for (const QByteArray &word : row[6].split(' '))
        if (!word.isEmpty()) company.insert(word.toStdString());
    return {row[0].toStdString(), row[1].toStdString(), 0, usual, endings, isName,
        kind == "particle", kind == "number", kind.endsWith("counter"),
        kind == "stem" || !endings.isEmpty(), kind.startsWith("changed"), row[5].toStdString(),
        row[7] == "kana", company};
}

static KkcLanguageModelEntry entryOf(const ModelWord &word) {
    return {const_cast<char *>(word.kana.data()), const_cast<char *>(word.written.data()), word.id};
}

LanguageModel::LanguageModel() : model_(kkc_language_model_load("sorted3", nullptr)) {
    if (!model_) throw std::runtime_error("Install the package libkkc-data.");
    KkcLanguageModelEntry start, end;
    kkc_language_model_get_bos(model_, &start);
    kkc_language_model_get_eos(model_, &end);
    start_ = {"", "<s>", start.id, 0};
    end_ = {"", "</s>", end.id, 0};
    digits_ = {.id = idOf("さん", "三"), .isNumber = true};
}

LanguageModel::~LanguageModel() { g_object_unref(model_); }

unsigned LanguageModel::idOf(const std::string &kana, const std::string &written) const {
    auto *entry = kkc_language_model_get(model_, kana.c_str(), written.c_str());
    if (!entry) return 0;
    const unsigned id = entry->id;
    kkc_language_model_entry_free(entry);
    return id;
}

std::vector<ModelWord> LanguageModel::wordsOf(
    const QString &kana, const std::vector<QByteArrayView> &rows) const {
    std::vector<ModelWord> words;
    for (const QByteArrayView row : rows) {
        words.push_back(wordOf(row));
        if (hasKanji(kana)) words.back().usual = 0;
    }
    const std::string text = kana.toStdString();
    if (std::ranges::find(words, text, &ModelWord::written) == words.end())
        words.push_back({kataToHira(kana).toStdString(), text, 0, inKana});
    for (ModelWord &word : words) {
        if (word.written == text && word.usual <= inKana) word = {word.kana, text, 0, inKana};
        else if (word.written == text && kana.size() > 1 && word.endings.isEmpty())
            word.usual += ofKanaWord;
        const size_t blank = word.known.find(' ');
        word.id = blank == std::string::npos
            ? idOf(word.kana, word.written)
            : idOf(word.known.substr(0, blank), word.known.substr(blank + 1));
    }
    std::erase_if(words, [&](const ModelWord &word) {
        const bool isRare = word.usual <= (word.written == text ? inKana : -5 * perLevel);
        return !word.id && (isRare || word.isParticle || (word.written == text && kana.size() < 3));
    });
    for (ModelWord &word : words)
        if (!word.id) word.usual += ofMissingWord;
    return words;
}

const std::vector<ModelWord> &LanguageModel::words(const QString &kana) {
    static const std::vector<ModelWord> none;
    const std::string text = kana.toStdString();
    const auto known = spellings().find(text);
    if (known == spellings().end() && kana.size() > 3) return none;
    const auto [place, isNew] = words_.try_emplace(text);
    if (isNew) place->second = wordsOf(kana, known == spellings().end() ? Rows() : known->second);
    return place->second;
}

double LanguageModel::likelihood(
    const ModelWord *beforeLast, const ModelWord *last, const ModelWord &word) const {
    if (!word.id) return 0;
    KkcLanguageModelEntry third = entryOf(word);
    if (!last->id)
        return kkc_unigram_language_model_unigram_cost(KKC_UNIGRAM_LANGUAGE_MODEL(model_), &third);
    KkcLanguageModelEntry second = entryOf(*last);
    if (!beforeLast || !beforeLast->id)
        return kkc_bigram_language_model_bigram_backoff_cost(
            KKC_BIGRAM_LANGUAGE_MODEL(model_), &second, &third);
    KkcLanguageModelEntry first = entryOf(*beforeLast);
    return kkc_trigram_language_model_trigram_backoff_cost(
        KKC_TRIGRAM_LANGUAGE_MODEL(model_), &first, &second, &third);
}

}  // namespace dev
