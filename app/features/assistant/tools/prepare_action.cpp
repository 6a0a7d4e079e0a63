#include "chat_action.h"
#include "chat_repository.h"
#include "chat_tools.h"
#include "core/json/codec.h"
#include "data/repositories/word_repository.h"
#include "data/repositories/wordbook_repository.h"
#include "session.h"
#include <QRegularExpression>

namespace {

const QStringList writeTools{"add_word", "create_wordbook", "add_word_to_wordbook", "edit_word",
    "edit_wordbook", "set_mastered"};

QString quoted(const QString &text) { return '"' + text + '"'; }

/// What an argument must be, or nothing when it is that.
std::optional<QString> unmet(const Json &property, const Json &value) {
    const Json types =
        property.at("type").is_array() ? property.at("type") : Json::array({property.at("type")});
    if (value.is_null() && std::ranges::find(types, "null") != types.end()) return {};
    if (types[0] == "string") {
        const int longest = property.value("maxLength", 2000);
        const QString text = value.is_string() ? decodeText(value) : QString();
        return text.trimmed().isEmpty() || text.size() > longest
            ? std::optional(
                  "a non-empty string of at most " + QString::number(longest) + " characters")
            : std::nullopt;
    }
    if (types[0] == "boolean")
        return value.is_boolean() ? std::nullopt : std::optional(QString("true or false"));
    const int least = property.value("minimum", 0), most = property.value("maximum", 5);
    const bool fits = value.is_number_integer() && value >= least && value <= most;
    return fits ? std::nullopt
                : std::optional(QString("an integer from %1 to %2").arg(least).arg(most));
}

void checkArguments(const QString &tool, const Json &args) {
    const Json schema = getChatTool(tool)->parameters;
    Json properties = schema.at("properties");
    if (tool == "add_word") properties["wordbookId"] = {{"type", "string"}};
    for (const auto &[name, value] : args.items())
        if (!properties.contains(name))
            throw ToolRefusal("Unknown argument " + quoted(QString::fromStdString(name)) +
                ": call " + tool + " again with only the arguments in its schema.");
    for (const std::string name : schema.value("required", Json::array()))
        if (!args.contains(name))
            throw ToolRefusal("Missing argument " + quoted(QString::fromStdString(name)) +
                ": call " + tool + " again with it set.");
    for (const auto &[name, value] : args.items())
        if (const auto requirement = unmet(properties[name], value))
            throw ToolRefusal("Invalid argument " + quoted(QString::fromStdString(name)) +
                ": must be " + *requirement + ". Call " + tool + " again with a corrected value.");
}

/// Models also send what they leave out, as null.
Json withoutNothing(const QString &tool, Json args) {
    for (const char *name : {"wordbookId", "description", "name", "reading", "meaning"})
        if (args.contains(name) && args[name].is_null()) args.erase(name);
    if (tool == "add_word" && args.value("jlptLevel", Json(0)).is_null()) args.erase("jlptLevel");
    return args;
}

class Preparation : public QObject {
public:
    Preparation(Session &session, const QString &tool, const Json &args,
        const QList<PreparedChatAction> &earlier)
        : session_(session),
          known_(session.the<ChatRepository>()),
          asked_(args),
          earlier_(earlier),
          action_{tool, args} {}

    Task<PreparedChatAction> run() {
        if (action_.tool == "add_word") takeDictionaryEntry();
        if (textOf("wordId")) co_await resolveWord(*textOf("wordId"));
        if (textOf("wordbookId")) co_await resolveWordbook(*textOf("wordbookId"));
        for (const char *name :
            {"name", "meaning", "reading", "description", "jlptLevel", "mastered"})
            if (asked_.contains(name)) label(name, shown(action_.args[name]));
        if (action_.tool.startsWith("edit_") && asked_.size() <= 1)
            throw ToolRefusal("No changes: pass at least one field to change");
        if (action_.tool == "add_word") moveToEnd("wordbook");
        co_return action_;
    }

private:
    std::optional<QString> textOf(const char *name) const {
        const Json value = asked_.value(name, Json());
        return value.is_string() ? std::optional(decodeText(value)) : std::nullopt;
    }
    static QString shown(const Json &value) {
        return value.is_null()  ? QString()
            : value.is_string() ? decodeText(value)
                                : QString::fromStdString(value.dump());
    }

    void label(const QString &name, const QString &text) {
        const auto known =
            std::ranges::find(action_.labels, name, &std::pair<QString, QString>::first);
        if (known == action_.labels.end()) action_.labels += {name, text};
        else known->second = text;
    }
    void moveToEnd(const QString &name) {
        const auto place =
            std::ranges::find(action_.labels, name, &std::pair<QString, QString>::first);
        if (place != action_.labels.end()) std::rotate(place, place + 1, action_.labels.end());
    }

    void takeDictionaryEntry() {
        const QString ref = *textOf("dictRef");
        const auto entry = known_.lookedUp(ref);
        if (!entry)
            throw ToolRefusal("Unknown dictRef " + quoted(ref) +
                ": call lookup_word for the term first and pass the dictRef it returns. If it "
                "finds nothing, tell the user they "
                "can request the word in the dictionary search.");
        if (const auto saved = entry->savedWordRef)
            throw ToolRefusal(quoted(entry->term) + " is already saved in my vocab as wordRef " +
                *saved +
                "; do not add it again. To put it in a wordbook, call "
                "add_word_to_wordbook with wordId " +
                *saved + '.');
        action_.args.update(
            {{"dictionaryEntryId", encode(entry->id)}, {"term", encode(entry->term)},
                {"reading", encode(entry->reading)}, {"jlptLevel", encode(entry->jlptLevel)}});
        label("word", entry->term);
        label("reading", entry->reading);
    }

    /// Takes "@N" for what an earlier change will make. False for every other reference.
    bool takeEarlier(const char *argument, const QString &ref, const QString &maker,
        const char *labelThere, const char *labelHere) {
        static const QRegularExpression form("\\A@([0-9]+)\\z");
        const auto match = form.match(ref);
        if (!match.hasMatch()) return false;
        bool fits = false;
        const int place = match.captured(1).toInt(&fits);
        const QString name = '@' + match.captured(1), what = labelHere;
        if (!fits || place >= earlier_.size())
            throw ToolRefusal("Invalid " + quoted(argument) + ": no " + maker +
                " was proposed as " + name +
                " in this turn. @N refers only to proposals made in this turn; one from an "
                "earlier turn has been confirmed or dropped since. For an existing " +
                what + ", use its real id from " +
                (what == "word" ? "search_words or lookup_word (wordRef)" : "list_wordbooks") +
                '.');
        if (earlier_[place].tool != maker)
            throw ToolRefusal("Invalid " + quoted(argument) + ": " + name + " is the " +
                earlier_[place].tool + " proposal, not an " + maker + ". Use the @N an " + maker +
                " returned in this turn, or a real " + what + " id.");
        action_.dependsOn += place;
        action_.args[argument] = '@' + std::to_string(place);
        const auto made = std::ranges::find(
            earlier_[place].labels, labelThere, &std::pair<QString, QString>::first);
        label(labelHere, made == earlier_[place].labels.end() ? QString() : made->second);
        return true;
    }
    QString resolve(const char *argument, const QString &ref) {
        const auto entry = known_.refs.resolve(ref);
        if (!entry) throw UnresolvedRefError(ref);
        action_.args[argument] = encode(entry->id);
        return entry->id;
    }
    /// What the server does not know is the model's mistake.
    template <class T>
    Task<T> existing(Task<T> answer, QString refusal) {
        try {
            co_return co_await answer;
        } catch (const std::exception &) {
            if (answered(std::current_exception(), 404)) throw ToolRefusal(refusal);
            throw;
        }
    }
    Task<> resolveWord(QString ref) {
        if (takeEarlier("wordId", ref, "add_word", "word", "word")) co_return;
        const WordResponse word =
            co_await existing(session_.the<WordRepository>().get(resolve("wordId", ref)),
                "Word " + quoted(ref) +
                    " is not visible to the user: it is not theirs and not in a wordbook they own "
                    "or subscribe to. Use an id from list_wordbook_words, "
                    "search_words or lookup_word.");
        if (action_.tool == "edit_word" && word.userId != session_.userId)
            throw ToolRefusal(quoted(word.term) +
                " is not the user's own word (it comes from a shared wordbook), so " +
                action_.tool + " cannot change it. Tell the user.");
        label("word", word.term);
    }
    Task<> resolveWordbook(QString ref) {
        if (takeEarlier("wordbookId", ref, "create_wordbook", "name", "wordbook")) co_return;
        const WordbookResponse wordbook =
            co_await existing(session_.the<WordbookRepository>().get(resolve("wordbookId", ref)),
                "Wordbook " + quoted(ref) + " was not found. Use an id from list_wordbooks.");
        if (wordbook.userId != session_.userId || wordbook.system)
            throw ToolRefusal(quoted(wordbook.name) +
                " is not one of the user's own editable wordbooks (shared or built-in), so it "
                "cannot be changed. Use a wordbook with owned: "
                "true from list_wordbooks, or propose create_wordbook.");
        label("wordbook", wordbook.name);
    }

    Session &session_;
    ChatRepository &known_;
    const Json asked_;
    const QList<PreparedChatAction> earlier_;
    PreparedChatAction action_;
};

}  // namespace

Task<PreparedChatAction> prepareAction(
    Session &session, QString tool, Json args, QList<PreparedChatAction> earlier) {
    if (!writeTools.contains(tool))
        throw ToolRefusal("Unavailable action " + quoted(tool) + ": not one of the write tools.");
    const Json given = withoutNothing(tool, args);
    checkArguments(tool, given);
    Preparation preparation(session, tool, given, earlier);
    co_return co_await preparation.run();
}
