#include "devserver/core/content.h"
#include "devserver/providers/model.h"
#include <QDir>

namespace dev {

namespace {

/// A file begins with the words that ask for it and with a title.
struct Known {
    QStringList words;
    std::string title, text;
};

std::vector<Known> allIn(const char *language) {
    std::vector<Known> all;
    for (const auto &name : QDir(":/devserver/answers").entryList({QString("*.") + language + ".md"})) {
        const auto text = QString::fromStdString(builtIn(("answers/" + name.toStdString()).c_str()));
        const auto title = text.indexOf('\n') + 1, begin = text.indexOf("\n\n", title);
        all.push_back({text.first(title - 1).split(" | "), text.sliced(title, begin - title).toStdString(), text.sliced(begin + 2).toStdString()});
    }
    return all;
}

/// The one that knows the longest part of the question.
const Known *find(const Question &question, bool korean) {
    static const auto koreans = allIn("ko"), others = allIn("en");
    const auto asked = QString::fromStdString(question.text);
    const Known *best = nullptr;
    qsizetype most = 0;
    for (const auto &known : korean ? koreans : others)
        for (const auto &word : known.words)
            if (word.size() > most && asked.contains(word, Qt::CaseInsensitive)) {
                best = &known;
                most = word.size();
            }
    return best;
}

}  // namespace

std::optional<ModelReply> replyByHeart(const Question &question) {
    if (holds(question.instructions, "conversation title")) {
        const auto *known = find(question, holds(question.instructions, "title in ko"));
        const auto asked = QString::fromStdString(question.text).section('\n', 1, 1);
        return ModelReply{.text = known ? known->title : asked.first(std::min<qsizetype>(asked.size(), 24)).toStdString()};
    }
    const auto *known = find(question, inKorean(question));
    return known ? std::optional(ModelReply{.text = known->text}) : std::nullopt;
}

}
