#include "devserver/providers/added_words.h"
#include "devserver/providers/looked_up_words.h"
#include "devserver/providers/tool_results.h"
#include "devserver/providers/words_to_add.h"

namespace dev {

static std::string listOf(const std::vector<std::string> &words) {
    std::string list;
    for (const std::string &word : words) list += (list.empty() ? "**" : ", **") + word + "**";
    return list;
}

/// What becomes of the words that the learner wants to add.
struct AddedWords {
    std::vector<std::string> proposed, saved, refused;

    std::string told(bool korean) const {
        QStringList parts;
        const auto tell = [&](const std::vector<std::string> &words, const char *inKorean,
                              const char *one, const char *many) {
            const char *text = korean ? inKorean : words.size() == 1 ? one : many;
            if (!words.empty()) parts += QString(text).arg(QString::fromStdString(listOf(words)));
        };
        tell(proposed, "%1을(를) 추가할게요. 아래에서 확인해 주세요.",
            "Confirm below, and %1 is yours.", "Confirm below, and %1 are yours.");
        tell(saved, "%1은(는) 이미 저장한 단어예요 ✅", "%1 is among your words already ✅",
            "%1 are among your words already ✅");
        tell(refused, "%1은(는) 추가하지 못했어요.", "I couldn't add %1.", "I couldn't add %1.");
        return parts.join("\n\n").toStdString();
    }
};

ModelReply addWords(const Question &question, bool korean) {
    static const size_t most = 100;  // as many as can be looked up and added at once
    std::vector<SentenceWord> words = wordsToAdd(question);
    if (words.empty())
        return {.text = korean ? "어떤 단어를 추가할까요?" : "Which word shall I add?"};
    const size_t count = words.size();
    words.resize(std::min(count, most));
    Json terms = Json::array(), items = Json::array();
    for (const SentenceWord &word : words) terms.push_back(word.base);
    if (question.rounds == 0) return lookUp(terms);
    const auto results = lookedUp(question, words.size());
    if (results.empty()) return {.text = failure(korean)};
    const Json proposed = listFrom(question, "add_word", "items").value_or(Json::array());
    AddedWords added;
    for (size_t i = 0; i < words.size(); ++i) {
        const Json found = foundFor(question, words[i], results[i]);
        const std::string term = found.is_null() ? words[i].base : textOf(found, "term");
        if (textOf(found, "source") == "vocab") added.saved.push_back(term);
        else if (!found.contains("dictRef")) added.refused.push_back(term);
        else {
            const size_t place = items.size();
            const bool isProposed = place < proposed.size() && proposed[place].contains("ref");
            (isProposed ? added.proposed : added.refused).push_back(term);
            items.push_back({{"dictRef", found["dictRef"]}, {"meaning", found["meaning"]},
                {"wordbookId", nullptr}});
        }
    }
    if (question.rounds == 1 && !items.empty()) return callTool("add_word", {{"items", items}});
    const std::string rest = restOf(count, most, korean);
    return {.text = added.told(korean) + (rest.empty() ? "" : "\n" + rest)};
}

}  // namespace dev
