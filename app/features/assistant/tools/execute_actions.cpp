#include "change_validator.h"
#include "chat_tool.h"
#include "core/json/codec.h"
#include "data/api/account_api.h"
#include "data/http/api_failure.h"
#include "data/repositories/wordbook_repository.h"
#include "session.h"
#include <QEventLoopLocker>

namespace {

class Execution : public QObject {
public:
    Execution(Session &session, QList<PreparedChatAction> actions, std::function<bool()> mayWrite,
        std::function<void()> begun, std::function<void(int, ActionResult)> settled)
        : session_(session),
          wordbooks_(session.service<WordbookRepository>()),
          actions_(std::move(actions)),
          mayWrite_(std::move(mayWrite)),
          begin_(std::move(begun)),
          tell_(std::move(settled)),
          made_(actions_.size()),
          results_(actions_.size()) {
        // nobody may sign in again
        connect(&session, &Session::suspended, this, [this] { open_.reset(); });
    }

    Task<QList<ActionResult>> run(QSet<int> deselected) {
        co_await requireConnection();
        begin_();
        for (int i = 0; i < actions_.size(); ++i) {
            const bool possible = std::ranges::all_of(
                actions_[i].dependsOn, [&](int needed) { return made_[needed].has_value(); });
            if (deselected.contains(i) || !possible) settle(i, {ActionOutcome::skipped});
            else co_await apply(i);
        }
        for (const Filing &filing : std::as_const(filings_)) co_await file(filing);
        co_return results_;
    }

private:
    struct Filing {
        QString wordbookId;
        QList<std::pair<int, QString>> words;  // words with the change that adds them
    };

    /// Nothing starts without a connection, so that the learner can apply the changes later.
    Task<> requireConnection() {
        try {
            co_await session_.api.authController().me();
        } catch (const std::exception &) {
            if (unanswered(std::current_exception())) throw;
        }
    }

    void settle(int i, const ActionResult &result) {
        results_[i] = result;
        tell_(i, result);
    }
    /// Without a response, the change may have been applied.
    void settleFailed(int i, ActionOutcome outcome, std::exception_ptr failure) {
        if (unanswered(failure)) open_.reset();
        settle(i, {unanswered(failure) ? ActionOutcome::unknown : outcome, failure});
    }
    void check() const {
        if (!mayWrite_()) throw AssistantSwitchedOff();
    }

    /// The arguments with references resolved to the IDs of created objects.
    Json argsOf(int i) const {
        Json args = actions_[i].args;
        for (const char *name : {"wordId", "wordbookId"})
            if (const QString id = decodeText(args.value(name, Json(""))); id.startsWith('@'))
                args[name] = encode(made_[id.mid(1).toInt()].value().id);
        // what an earlier change of this turn has written may be replaced
        const Json target =
            args.contains("wordId") ? args["wordId"] : args.value("wordbookId", Json());
        for (int earlier = 0; earlier < i && args.contains("before"); ++earlier)
            if (made_[earlier] && !made_[earlier]->refusal && encode(made_[earlier]->id) == target)
                for (const auto &[name, value] : actions_[earlier].args.items())
                    args["before"].erase(name);
        return args;
    }

    Task<ChangeResult> attempt(int i) {
        check();
        const Json args = argsOf(i);
        co_await requireUnchanged(session_, args);
        co_return co_await changeTool(actions_[i].tool).apply(session_, args);
    }
    /// Retries once if the response was lost.
    Task<ChangeResult> make(int i) {
        try {
            co_return co_await attempt(i);
        } catch (const std::exception &) {
            if (!changeTool(actions_[i].tool).repeatable || !unanswered(std::current_exception()))
                throw;
        }
        co_return co_await attempt(i);
    }

    Task<> apply(int i) {
        try {
            made_[i] = co_await make(i);
            if (!made_[i]->wordbookId) {
                const auto refusal = made_[i]->refusal;
                co_return settle(
                    i, {refusal ? ActionOutcome::failed : ActionOutcome::done, refusal});
            }
            const QString wordbookId = *made_[i]->wordbookId;
            // a new word is filed at once, since the program may be killed before the last one
            if (made_[i]->otherwise == ActionOutcome::partial)
                co_return co_await file({wordbookId, {{i, made_[i]->id}}});
            auto filing = std::ranges::find(filings_, wordbookId, &Filing::wordbookId);
            if (filing == filings_.end())
                filing = filings_.insert(filings_.end(), {wordbookId, {}});
            filing->words += {i, made_[i]->id};
        } catch (const std::exception &) {
            made_[i].reset();
            settleFailed(i, ActionOutcome::failed, std::current_exception());
        }
    }

    /// Adds all words in one request. If that fails, adds them individually, so that one invalid
    /// word doesn't affect the others.
    Task<> file(Filing filing) {
        QStringList ids;
        for (const auto &[i, wordId] : filing.words) ids += wordId;
        bool all = false;
        try {
            check();
            all = (co_await wordbooks_.addWords(filing.wordbookId, ids)).added == ids.size();
        } catch (const std::exception &) {}
        for (const auto &[i, wordId] : filing.words) {
            try {
                if (!all) check(), co_await wordbooks_.addWord(filing.wordbookId, wordId);
                settle(i, {ActionOutcome::done, made_[i]->refusal});
            } catch (const std::exception &) {
                settleFailed(i, made_[i]->otherwise, std::current_exception());
            }
        }
    }

    Session &session_;
    WordbookRepository &wordbooks_;
    const QList<PreparedChatAction> actions_;
    const std::function<bool()> mayWrite_;
    const std::function<void()> begin_;
    const std::function<void(int, ActionResult)> tell_;
    QList<std::optional<ChangeResult>> made_;
    QList<Filing> filings_;
    QList<ActionResult> results_;
    // keeps the process running without a window while the server responds
    std::optional<QEventLoopLocker> open_{std::in_place};
};

}  // namespace

Task<QList<ActionResult>> executeActions(Session &session, QList<PreparedChatAction> actions,
    QSet<int> deselected, std::function<bool()> mayWrite, std::function<void()> begun,
    std::function<void(int, ActionResult)> settled) {
    Execution execution(session, actions, mayWrite, begun, settled);
    co_return co_await execution.run(deselected);
}
