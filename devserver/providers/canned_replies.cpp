#include "devserver/core/content.h"
#include "devserver/providers/any_case.h"
#include "devserver/providers/model.h"
#include <QDir>

namespace dev {

namespace {

/// A file of data/answers, such as "te-form.ko.md". Starts with a pattern of the questions that it
/// answers, and a title.
struct Known {
    QString topic, language;
    QRegularExpression questions;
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
                anyCase(file.first(title - 1)), file.sliced(title, end - title).toStdString(),
                file.sliced(end + 2).toStdString()});
        }
        return all;
    }();
    return all;
}

/// The file about the topic of the question, which may be in another language.
const Known *find(const QString &question, const QString &language) {
    const auto asked = std::ranges::find_if(
        allKnown(), [&](const Known &known) { return question.contains(known.questions); });
    if (asked == allKnown().end()) return nullptr;
    return &*std::ranges::find_if(allKnown(), [&](const Known &known) {
        return known.topic == asked->topic && known.language == language;
    });
}

}  // namespace

std::optional<ModelReply> cannedReply(const Question &question) {
    if (holds(question.instructions, "conversation title")) {
        // without the reply, which may name other topics
        const auto asked =
            QString::fromStdString(question.text).section("\n\nAssistant:", 0, 0).section('\n', 1);
        const auto *known = find(asked, holds(question.instructions, "title in ko") ? "ko" : "en");
        return ModelReply{.text = known ? known->title : asked.section('\n', 0, 0).toStdString()};
    }
    const auto *known =
        find(QString::fromStdString(question.text), inKorean(question) ? "ko" : "en");
    return known ? std::optional(ModelReply{.text = known->text}) : std::nullopt;
}

}  // namespace dev
