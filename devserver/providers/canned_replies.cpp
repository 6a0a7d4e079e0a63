#include "devserver/core/content.h"
#include "devserver/providers/model.h"
#include <QDir>

namespace dev {

namespace {

/// A file of data/answers, such as "te-form.ko.md". Starts with its keywords and a title.
struct Known {
    QString topic, language;
    QStringList words;
    std::string title, text;
};

const std::vector<Known> &allKnown() {
    static const auto all = [] {
        std::vector<Known> all;
        for (const auto &name : QDir(":/devserver/answers").entryList()) {
            const auto file =
                QString::fromStdString(builtIn(("answers/" + name.toStdString()).c_str()));
            const auto title = file.indexOf('\n') + 1, end = file.indexOf("\n\n", title);
            all.push_back({name.section('.', 0, 0), name.section('.', 1, 1),
                file.first(title - 1).split(" | "), file.sliced(title, end - title).toStdString(),
                file.sliced(end + 2).toStdString()});
        }
        return all;
    }();
    return all;
}

/// The file with the longest keyword in the question, in any language.
const Known *find(const std::string &question, const QString &language) {
    const auto asked = QString::fromStdString(question);
    QString topic;
    qsizetype most = 0;
    for (const auto &known : allKnown())
        for (const auto &word : known.words)
            if (word.size() > most && asked.contains(word, Qt::CaseInsensitive)) {
                topic = known.topic;
                most = word.size();
            }
    for (const auto &known : allKnown())
        if (known.topic == topic && known.language == language) return &known;
    return nullptr;
}

}  // namespace

std::optional<ModelReply> cannedReply(const Question &question) {
    if (holds(question.instructions, "conversation title")) {
        const auto text = QString::fromStdString(question.text);
        // without the reply, which may name other topics
        const auto asked = text.section("\n\nAssistant:", 0, 0).toStdString();
        const auto *known = find(asked, holds(question.instructions, "title in ko") ? "ko" : "en");
        return ModelReply{.text = known ? known->title : text.section('\n', 1, 1).toStdString()};
    }
    const auto *known = find(question.text, inKorean(question) ? "ko" : "en");
    return known ? std::optional(ModelReply{.text = known->text}) : std::nullopt;
}

}  // namespace dev
