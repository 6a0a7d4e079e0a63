#include "proposed_changes.h"
#include "chat_tool.h"
#include "core/json/codec.h"
#include "data/http/api_failure.h"
#include "features/assistant/reply_phrases.h"

static QString whyNot(const std::exception &failure) {
    const bool refused = dynamic_cast<const ToolError *>(&failure);
    return "Not queued: " +
        QString(
            refused ? failure.what() : "the target could not be checked (network or server error)");
}

static Json payloadOf(const Json &added) {
    const std::string ref = added["ref"];
    return {{"proposed", true}, {"ref", ref},
        {"note",
            "Queued for the user's confirmation; nothing is saved yet. Refer to it as " + ref +
                ". Propose any remaining changes now, then summarize."}};
}

static Json payloadOf(const QList<Json> &items) {
    const auto queued =
        std::ranges::count_if(items, [](const Json &item) { return item.contains("ref"); });
    return {{"proposed", queued > 0}, {"queued", queued}, {"items", items},
        {"note",
            queued > 0 ? "Queued for the user's confirmation; nothing is saved yet. Each queued "
                         "item has its own @N ref. Call again with only the items that "
                         "failed, fixed as their errors say, propose any remaining changes now, "
                         "then summarize."
                       : "Nothing was queued. Fix each item as its error says and call again with "
                         "only those items."}};
}

/// Validates the changes in order, since they may refer to previous ones.
Task<ToolOutcome> ProposedChanges::propose(ToolCall call) {
    ToolResultBlock told{.toolName = call.name, .toolCallId = call.id, .args = call.input};
    QList<PreparedChatAction> proposed;
    try {
        const ChangeTool &tool = changeTool(call.name);
        QList<Json> added;
        for (const Json &args : tool.changesIn(call.input)) {
            const auto earlier = actions_ + proposed;
            try {
                proposed += co_await prepareAction(session_, call.name, args, earlier);
                added += Json{{"ref", "@" + std::to_string(earlier.size())}};
            } catch (const std::exception &failure) {
                if (!tool.each) throw;
                added += Json{{"error", encode(whyNot(failure))}};
            }
        }
        told.proposed = !proposed.isEmpty();
        told.result = tool.each ? payloadOf(added) : payloadOf(added[0]);
    } catch (const std::exception &failure) { told.error = whyNot(failure); }
    co_return ToolOutcome{.told = told, .proposed = proposed};
}

void ProposedChanges::take(const QList<PreparedChatAction> &proposed) {
    for (const PreparedChatAction &action : proposed) {
        actions_ += action;
        results_ += ActionResult();
    }
}

using Labels = QList<std::pair<QString, QString>>;

static Json keptLabels(const Labels &labels) {
    QList<QStringList> rows;
    for (const auto &[key, value] : labels) rows.append(QStringList{key, value});
    return encode(rows);
}
static Labels labelsIn(const Json &kept) {
    Labels labels;
    for (const QStringList &row : decode<QList<QStringList>>(kept))
        labels.append({row.value(0), row.value(1)});
    return labels;
}

Json ProposedChanges::toJson() const {
    Json actions = Json::array();
    for (const PreparedChatAction &action : actions_)
        actions.push_back({{"tool", encode(action.tool)}, {"args", action.args},
            {"labels", keptLabels(action.labels)}, {"details", keptLabels(action.details)},
            {"dependsOn", encode(action.dependsOn.values())}});
    QList<QList<int>> deselected;
    for (const auto &[change, cause] : deselected_.asKeyValueRange())
        deselected.append({change, cause});
    Json kept{{"question", encode(question)}, {"incomplete", encode(incomplete)},
        {"actions", actions}, {"deselected", encode(deselected)}};
    if (!language_.isEmpty()) kept["begun"] = encode(interrupted());
    return kept;
}

void ProposedChanges::restore(const Json &kept) {
    question = decodeText(entryOf(kept, "question"));
    QList<PreparedChatAction> actions;
    for (const Json &each : itemsOf(entryOf(kept, "actions"))) {
        const auto needed = decode<QList<int>>(entryOf(each, "dependsOn"));
        actions += {.tool = changeTool(decodeText(entryOf(each, "tool"))).definition.name,
            .args = entryOf(each, "args"),
            .labels = labelsIn(entryOf(each, "labels")),
            .details = labelsIn(entryOf(each, "details")),
            .dependsOn = {needed.begin(), needed.end()}};
    }
    incomplete = decodeText(entryOf(kept, "incomplete"));
    take(actions);
    const Json &deselected = entryOf(kept, "deselected");  // older versions have none
    if (deselected.is_null()) return;
    for (const QList<int> &entry : decode<QList<QList<int>>>(deselected))
        deselected_[entry.value(0)] = entry.value(1);
}

QList<ProposedChange> ProposedChanges::shown() const {
    QList<ProposedChange> shown;
    for (int i = 0; i < size(); ++i) {
        ProposedChange &change = shown.emplaceBack();
        const ChangeTool::Card card = changeTool(actions_[i].tool).card;
        change.textKey = card.text;
        change.about = card.about;
        change.selected = !deselected_.contains(i);
        for (const auto &[key, value] : actions_[i].labels + actions_[i].details) {
            change.keys += key;
            change.values += value;
        }
    }
    return shown;
}

void ProposedChanges::select(int change, bool wanted) {
    if (change < 0 || change >= size()) return;
    if (wanted) {
        want(change);
        deselected_.removeIf([=](const auto &entry) { return entry.value() == change; });
    } else deselected_[change] = change;
    for (int i = 0; i < size(); ++i)
        for (int needed : actions_[i].dependsOn)
            if (deselected_.contains(needed) && !deselected_.contains(i))
                deselected_[i] = deselected_[needed];
}

void ProposedChanges::want(int change) {
    for (int needed : actions_[change].dependsOn) want(needed);
    deselected_.remove(change);
}

/// The new value, formatted as in the confirmation.
static QString toldValue(const QString &key, const QString &value, const ReplyPhrases &phrases) {
    if (const QString flag = phrases.flag(key, value == "true"); !flag.isEmpty()) return flag;
    return key == "jlptLevel" && value.toInt() ? 'N' + value : value;
}

static QString whyNotDone(const ActionResult &result, const ReplyPhrases &phrases) {
    if (!result.failure) return {};
    if (result.outcome == ActionOutcome::partial) return phrases.wordInNoWordbook();
    if (result.outcome == ActionOutcome::unknown) return phrases.noAnswer();
    if (answered(result.failure, 409, "DUPLICATE_WORDBOOK")) return phrases.wordbookExists();
    if (answered(result.failure, 409, "DUPLICATE_WORD")) return phrases.wordExists();
    if (isNotFound(result.failure)) return phrases.isGone();
    try {
        std::rethrow_exception(result.failure);
    } catch (const AssistantSwitchedOff &) {
        return phrases.switchedOff();
    } catch (const ChangedSinceProposal &) {
        return phrases.changedSince();
    } catch (const std::exception &) { return phrases.tryLater(); }
}

/// One line per change, after a summary.
static QString reportOf(const QList<PreparedChatAction> &actions,
    const QList<ActionResult> &results, const QString &language) {
    static const std::array marks{"✓ ", "! ", "– ", "! ", "? "};  // by outcome
    const ReplyPhrases phrases{language};
    QStringList lines{""};
    std::array<int, marks.size()> counts{};
    for (qsizetype i = 0; i < actions.size(); ++i) {
        const auto outcome = size_t(results[i].outcome);
        ++counts[outcome];
        QStringList values;
        // the word only went into the wordbook, with the learner's own meaning
        const bool kept = results[i].outcome == ActionOutcome::done && results[i].failure;
        for (const auto &[key, value] : actions[i].labels) {
            if (kept && key == "meaning") continue;
            // as in replies, which would show a guessed reading above the word otherwise
            if (key != "reading" || values.isEmpty()) values += toldValue(key, value, phrases);
            else if (value != values.first()) values.first() += '(' + value + ')';
        }
        lines += marks[outcome] + values.join(" · ");
        if (const QString why = whyNotDone(results[i], phrases); !why.isEmpty())
            lines.last() += ' ' + why;
    }
    const auto count = [&](ActionOutcome outcome) { return counts[size_t(outcome)]; };
    lines[0] = phrases.changesDone(count(ActionOutcome::done),
        count(ActionOutcome::failed) + count(ActionOutcome::partial),
        count(ActionOutcome::skipped));
    if (const int unknown = count(ActionOutcome::unknown))
        lines[0] += " · " + phrases.changesToCheck(unknown);
    return lines.join('\n');
}

Task<QString> ProposedChanges::apply(QString language, std::function<bool()> mayWrite) {
    const QPointer self(this);
    const auto results = co_await executeActions(
        session_, actions_, QSet(deselected_.keyBegin(), deselected_.keyEnd()), mayWrite,
        [=] {
            if (!self) return;
            self->language_ = language;
            for (int i = 0; i < self->size(); ++i)
                if (!self->deselected_.contains(i))
                    self->results_[i].outcome = ActionOutcome::unknown;
            emit self->begun();
        },
        [self, count = 0](int change, ActionResult result) mutable {
            if (!self) return;
            self->results_[change] = result;
            emit self->settled(++count);
        });
    co_return reportOf(actions_, results, language);
}

/// The report if the program ends before all changes were applied. The conversation opens at its
/// end.
QString ProposedChanges::interrupted() const {
    const QString lines = reportOf(actions_, results_, language_).section('\n', 1);
    return lines + '\n' + ReplyPhrases{language_}.changesInterrupted();
}
