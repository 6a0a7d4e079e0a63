/*
 * Checks one proposed change and prepares the arguments with which it can be applied. References
 * from the model are resolved to ids, or to "@N" for the result of an earlier proposal of the same
 * turn, and readable names are collected as labels. What was asked stays untouched beside the
 * prepared action, which the find methods fill step by step. Later, requireUnchanged() compares
 * the values remembered here with the current ones.
 */
#include "change_validator.h"
#include "chat_repository.h"
#include "core/json/codec.h"
#include "data/api/word.h"
#include "data/repositories/word_repository.h"
#include "data/repositories/wordbook_repository.h"
#include "session.h"
#include <QRegularExpression>

static QString quoted(const QString &text) { return '"' + text + '"'; }

// action gets its own copy of the arguments to rewrite, and asked_ keeps them as given. The copy
// must be made before the move, which depends on action being declared before asked_.
ChangeValidator::ChangeValidator(
    Session &session, const QString &tool, Json args, QList<PreparedChatAction> earlier)
    : session(session), action{tool, args}, asked_(std::move(args)), earlier_(std::move(earlier)) {}

// Reads what was asked, not the rewritten arguments. A null counts as missing.
std::optional<QString> ChangeValidator::text(const char *argument) const {
    const Json value = asked_.value(argument, Json());
    return value.is_string() ? std::optional(decodeText(value)) : std::nullopt;
}

static auto placeOf(auto &labels, const QString &name) {
    return std::ranges::find(labels, name, &std::pair<QString, QString>::first);
}

void ChangeValidator::label(const QString &name, const QString &text) {
    const auto known = placeOf(action.labels, name);
    if (known == action.labels.end()) action.labels += {name, text};
    else known->second = text;
}

void ChangeValidator::labelGiven(std::initializer_list<const char *> arguments) {
    for (const char *name : arguments) {
        if (!asked_.contains(name)) continue;
        // Which names get a label depends on what was asked, but the text comes from the prepared
        // arguments, where a check may have replaced it. The number 3 is shown as "3", null as an
        // empty text.
        const Json &value = action.args[name];
        label(name,
            value.is_null()         ? QString()
                : value.is_string() ? decodeText(value)
                                    : QString::fromStdString(value.dump()));
    }
}

void ChangeValidator::mustChangeSomething() const {
    // The id of the word or wordbook is one of the arguments, so a single argument means that no
    // field was given.
    if (asked_.size() <= 1) throw ToolError("No changes: pass at least one field to change");
}

/// Accepts "@N", a reference to the result of an earlier change. Returns false for any other
/// reference.
bool ChangeValidator::takeEarlier(const char *argument, const QString &ref, const QString &maker,
    const char *labelThere, const char *labelHere) {
    static const QRegularExpression form("\\A@([0-9]+)\\z");
    const auto match = form.match(ref);
    if (!match.hasMatch()) return false;
    bool fits = false;
    // Only digits get here, so the place can't be negative. A number too large for int leaves fits
    // false and is refused like a place that doesn't exist.
    const int place = match.captured(1).toInt(&fits);
    const QString name = '@' + match.captured(1), what = labelHere;
    if (!fits || place >= earlier_.size())
        throw ToolError("Invalid " + quoted(argument) + ": no " + maker + " was proposed as " +
            name +
            " in this turn. @N refers only to proposals made in this turn; one from an earlier "
            "turn has been confirmed or dropped since. For an existing " +
            what + ", use its real id from " +
            (what == "word" ? "search_words or lookup_word (wordRef)" : "list_wordbooks") + '.');
    const PreparedChatAction &made = earlier_[place];
    if (made.tool != maker)
        throw ToolError("Invalid " + quoted(argument) + ": " + name + " is the " + made.tool +
            " proposal, not an " + maker + ". Use the @N an " + maker +
            " returned in this turn, or a real " + what + " id.");
    action.dependsOn += place;
    // Written anew from the number, so "@01" is stored as "@1".
    action.args[argument] = '@' + std::to_string(place);
    const auto known = placeOf(made.labels, labelThere);
    label(labelHere, known == made.labels.end() ? QString() : known->second);
    return true;
}

QString ChangeValidator::identify(const char *argument, const QString &ref) {
    const QString id = session.service<ChatRepository>().named(ref).id;
    action.args[argument] = encode(id);
    return id;
}

/// Reports a 404 to the model as its mistake.
template <class T>
static Task<T> existing(QObject &, Task<T> answer, QString refusal) {
    try {
        co_return co_await answer;
    } catch (const std::exception &) {
        if (isNotFound(std::current_exception())) throw ToolError(refusal);
        throw;
    }
}

Task<std::optional<WordResponse>> ChangeValidator::findWord() {
    const QString ref = text("wordId").value_or("");
    if (takeEarlier("wordId", ref, "add_word", "word", "word")) co_return std::nullopt;
    const WordResponse word =
        co_await existing(*this, session.service<WordRepository>().get(identify("wordId", ref)),
            "Word " + quoted(ref) +
                " is not visible to the user: it is not theirs and not in a wordbook they own or "
                "subscribe to. Use an id from list_wordbook_words, search_words or lookup_word.");
    action.args["wordId"] = encode(word.id);  // of the learner's own copy, if there is one
    label("word", word.term);
    co_return word;
}

/// Keeps the values that this change would replace, since the learner may change them before the
/// decision.
void ChangeValidator::remember(const Json &found) {
    // Only fields that are both asked for and present in found are kept. If just a new meaning is
    // asked for, "before" holds the old meaning and not the reading.
    for (const auto &[name, value] : asked_.items())
        if (found.contains(name)) action.args["before"][name] = found[name];
}

Task<> ChangeValidator::findOwnWord() {
    const auto word = co_await findWord();
    // the learner may add the word before the change that it refers to
    if (!word) co_return remember(earlier_[*action.dependsOn.begin()].args);
    remember(encode(*word));
    action.args["language"] = encode(session.api.language());
    if (word->userId != session.userId)
        throw ToolError(quoted(word->term) +
            " is not the user's own word (it comes from a shared wordbook), so " + action.tool +
            " cannot change it. Tell the user.");
}

Task<std::optional<WordbookResponse>> ChangeValidator::findWordbook() {
    const auto ref = text("wordbookId");
    // Nothing is returned both without a wordbook and for one that is only proposed, so callers
    // can't tell the two apart.
    if (!ref || takeEarlier("wordbookId", *ref, "create_wordbook", "name", "wordbook"))
        co_return std::nullopt;
    const WordbookResponse wordbook = co_await existing(*this,
        session.service<WordbookRepository>().get(identify("wordbookId", *ref)),
        "Wordbook " + quoted(*ref) + " was not found. Use an id from list_wordbooks.");
    if (wordbook.userId != session.userId || wordbook.system)
        throw ToolError(quoted(wordbook.name) +
            " is not one of the user's own editable wordbooks (shared or built-in), so it cannot "
            "be changed. Use a wordbook with owned: true from list_wordbooks, or propose "
            "create_wordbook.");
    remember(encode(wordbook));
    label("wordbook", wordbook.name);
    co_return wordbook;
}

Task<> requireUnchanged(Session &session, Json args) {
    const Json before = args.value("before", Json::object());
    // Changes that replace no known value have no "before" and pass without a request.
    if (before.empty()) co_return;
    const auto language = decode<std::optional<QString>>(args.value("language", Json()));
    const Json now = args.contains("wordId")
        ? encode(
              co_await session.service<WordRepository>().get(decodeText(args["wordId"]), language))
        : encode(
              co_await session.service<WordbookRepository>().get(decodeText(args["wordbookId"])));
    // A field may still have its old value or already the wanted one. If level 5 was to become 3,
    // then 5 and 3 pass and 4 is refused. args.at() finds the name because remember() takes it
    // from the arguments.
    for (const auto &[name, value] : before.items())
        if (entryOf(now, name) != value && entryOf(now, name) != args.at(name))
            throw ChangedSinceProposal();
}
