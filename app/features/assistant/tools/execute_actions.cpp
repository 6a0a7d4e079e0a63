#include "chat_action.h"
#include "core/json/codec.h"
#include "data/repositories/word_repository.h"
#include "data/repositories/wordbook_repository.h"
#include "session.h"

namespace {

class Execution : public QObject {
public:
    Execution(Session &session, QList<PreparedChatAction> actions, std::function<bool()> mayWrite,
        std::function<void(int)> settled)
        : words_(session.the<WordRepository>()),
          wordbooks_(session.the<WordbookRepository>()),
          actions_(std::move(actions)),
          mayWrite_(std::move(mayWrite)),
          tell_(std::move(settled)),
          made_(actions_.size()),
          outcomes_(actions_.size(), ActionOutcome::skipped) {}

    Task<QList<ActionOutcome>> run(QSet<int> selected) {
        for (int i = 0; i < actions_.size(); ++i) {
            const bool possible = std::ranges::all_of(
                actions_[i].dependsOn, [&](int needed) { return made_[needed].has_value(); });
            if (selected.contains(i) && possible) co_await carryOut(i);
            else settle(i, ActionOutcome::skipped);
        }
        for (const Filing &filing : std::as_const(filings_)) co_await file(filing);
        co_return outcomes_;
    }

private:
    struct Filing {
        QString wordbookId;
        QList<std::pair<int, QString>> words;  // each with the change that wants it there
    };

    void settle(int i, ActionOutcome outcome) {
        outcomes_[i] = outcome;
        tell_(++settled_);
    }
    void check() const {
        if (!mayWrite_()) throw std::runtime_error("Writes are not allowed now");
    }

    std::optional<QString> textOf(int i, const char *name) const {
        return decode<std::optional<QString>>(actions_[i].args.value(name, Json()));
    }
    std::optional<int> levelOf(int i) const {
        return decode<std::optional<int>>(actions_[i].args.value("jlptLevel", Json()));
    }
    /// The identifier that is given, or that of what an earlier change has made.
    QString idOf(int i, const char *name) const {
        const QString id = textOf(i, name).value_or("");
        return id.startsWith('@') ? made_[id.mid(1).toInt()].value() : id;
    }

    Task<> carryOut(int i) {
        const QString tool = actions_[i].tool;
        try {
            check();
            if (tool != "add_word_to_wordbook") made_[i] = co_await make(i);
            else made_[i] = idOf(i, "wordId");
            if (!tool.startsWith("add_word") || !textOf(i, "wordbookId"))
                co_return settle(i, ActionOutcome::done);
            const QString wordbookId = idOf(i, "wordbookId");
            auto filing = std::ranges::find(filings_, wordbookId, &Filing::wordbookId);
            if (filing == filings_.end())
                filing = filings_.insert(filings_.end(), {wordbookId, {}});
            filing->words += {i, *made_[i]};
        } catch (const std::exception &) {
            made_[i].reset();
            settle(i, ActionOutcome::failed);
        }
    }

    /// Gives the identifier of what was made or changed.
    Task<QString> make(int i) {
        const QString tool = actions_[i].tool;
        const auto text = [&](const char *name) { return textOf(i, name); };
        if (tool == "add_word")
            co_return (
                co_await words_.create({.dictionaryEntryId = text("dictionaryEntryId").value(),
                    .jlptLevel = levelOf(i),
                    .meaning = text("meaning").value(),
                    .reading = text("reading").value(),
                    .term = text("term").value()}))
                .id;
        if (tool == "create_wordbook")
            co_return (co_await wordbooks_.create(
                           {.description = text("description"), .name = text("name").value()}))
                .id;
        if (tool == "edit_word")
            co_return (co_await words_.update(idOf(i, "wordId"),
                           {.jlptLevel = levelOf(i),
                               .meaning = text("meaning"),
                               .reading = text("reading")}))
                .id;
        if (tool == "edit_wordbook")
            co_return (co_await wordbooks_.update(idOf(i, "wordbookId"),
                           {.description = text("description"), .name = text("name")}))
                .id;
        co_return (co_await words_.setMastered(
                       idOf(i, "wordId"), decode<bool>(actions_[i].args.at("mastered"))))
            .id;
    }

    /// All at once. If that does not work, each by itself, so that one does not keep out the
    /// others.
    Task<> file(Filing filing) {
        QStringList ids;
        for (const auto &[i, wordId] : filing.words) ids += wordId;
        bool all = false;
        try {
            check();
            all = (co_await wordbooks_.addWords(filing.wordbookId, ids)).added == ids.size();
        } catch (const std::exception &) {}
        for (const auto &[i, wordId] : filing.words) {
            auto outcome = ActionOutcome::done;
            try {
                if (!all) check(), co_await wordbooks_.addWord(filing.wordbookId, wordId);
            } catch (const std::exception &) {
                outcome =
                    actions_[i].tool == "add_word" ? ActionOutcome::partial : ActionOutcome::failed;
            }
            settle(i, outcome);
        }
    }

    WordRepository &words_;
    WordbookRepository &wordbooks_;
    const QList<PreparedChatAction> actions_;
    const std::function<bool()> mayWrite_;
    const std::function<void(int)> tell_;
    QList<std::optional<QString>> made_;
    QList<Filing> filings_;
    QList<ActionOutcome> outcomes_;
    int settled_ = 0;
};

}  // namespace

Task<QList<ActionOutcome>> executeActions(Session &session, QList<PreparedChatAction> actions,
    QSet<int> selected, std::function<bool()> mayWrite, std::function<void(int)> settled) {
    Execution execution(session, actions, mayWrite, settled);
    co_return co_await execution.run(selected);
}
