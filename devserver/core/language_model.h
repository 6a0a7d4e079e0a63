#pragma once
#include <QStringList>
#include <unordered_map>

typedef struct _KkcLanguageModel KkcLanguageModel;

namespace dev {

/// A word or the stem of one, such as 食べ [たべ].
struct ModelWord {
    std::string kana, written;
    unsigned id = 0;   // 0 if the model lacks it
    double usual = 0;  // how much likelier it is in texts of learners than in those of the model
    QStringList endings = {};  // one of them follows the stem of a verb
    bool isName = false, isParticle = false;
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

private:
    std::vector<ModelWord> wordsOf(
        const QString &kana, const std::vector<ModelWord> &spellings) const;

    KkcLanguageModel *model_;
    ModelWord start_, end_;
    std::unordered_map<std::string, std::vector<ModelWord>> words_;
};

}  // namespace dev
