#pragma once
#include <QStringList>
#include <set>
#include <unordered_map>

typedef struct _KkcLanguageModel KkcLanguageModel;

namespace dev {

/// A word or the stem of one, such as 食べ [たべ].
struct ModelWord {
    std::string kana, written;
    unsigned id = 0;   // 0 if the model lacks it
    double usual = 0;  // how much likelier it is in texts of learners than in those of the model
    QStringList endings = {};  // one of them follows the stem of a verb, or いっ for 一
    bool isName = false, isParticle = false, isNumber = false, isCounter = false, isStem = false;
    bool isChanged = false;       // sounds so only after another word, as 会社 in りょこうがいしゃ
    std::string known = {};       // how the model knows it, if not as this word
    bool isRatherInKana = false;  // as こちら, not 此方
    std::set<std::string> company = {};  // what it often stands with: 橋 for 渡, 上に for 置
};

/// How likely words follow each other, from the trigrams of an input method. Likelihoods are
/// logarithms.
class LanguageModel {
public:
    LanguageModel();
    ~LanguageModel();
    /// The words that sound so, and the kana themselves.
    const std::vector<ModelWord> &words(const QString &kana);
    /// Of the word after these two, the first of which may be missing.
    double likelihood(
        const ModelWord *beforeLast, const ModelWord *last, const ModelWord &word) const;
    const ModelWord &start() const { return start_; }
    const ModelWord &end() const { return end_; }
    const ModelWord &digits() const { return digits_; }

private:
    unsigned idOf(const std::string &kana, const std::string &written) const;
    std::vector<ModelWord> wordsOf(
        const QString &kana, const std::vector<QByteArrayView> &rows) const;

    KkcLanguageModel *model_;
    ModelWord start_, end_, digits_;
    std::unordered_map<std::string, std::vector<ModelWord>> words_;
};

}  // namespace dev
