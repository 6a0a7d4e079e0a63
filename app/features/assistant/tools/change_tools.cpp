/*
 * Defines the tools with which the model proposes changes to words and wordbooks. Each tool has a
 * check, which completes and labels the proposal or throws a ToolError for the model, and an apply
 * function, which works from the prepared arguments. The table in changeTools() ties them to the
 * schema given to the model. A call that holds a list is split by changesIn() into single changes,
 * whose form schemaOfOne() derives from the same definition. The apply functions rely on what the
 * checks stored, such as the term of the dictionary entry.
 */
#include "change_validator.h"
#include "chat_repository.h"
#include "core/japanese.h"
#include "core/json/codec.h"
#include "data/api/word.h"
#include "data/api/words_api.h"
#include "data/http/api_failure.h"
#include "data/repositories/word_repository.h"
#include "data/repositories/wordbook_repository.h"
#include "features/words/search/owned_words.h"
#include "session.h"
#include "tool_schemas.h"

namespace {

// A missing argument and an explicit null both arrive as null here. Callers that need the text use
// value(), which throws if there is none.
std::optional<QString> textIn(const Json &args, const char *name) {
    return decode<std::optional<QString>>(args.value(name, Json()));
}

// One Hangul letter is enough, so mixed text counts as Korean and an empty one does not.
bool isKorean(const QString &text) {
    return std::ranges::any_of(
        text, [](QChar letter) { return letter.script() == QChar::Script_Hangul; });
}

/// The meaning in the language of the interface, also if the reply is in another. What the model
/// has written itself then stands beside that of the dictionary.
QString readableMeaning(const EntryMeaning &known, QString given, bool toKorean) {
    known.translate(given, toKorean);
    // The given text stays alone if there is no translation in the right script or if it is
    // already in the wanted language. For a Korean interface, "먹다" and a given "to eat" become
    // "먹다, to eat"; a given "먹다" is kept as it is.
    const QString translation = toKorean ? known.korean : known.english;
    if (translation.isEmpty() || isKorean(translation) != toKorean || isKorean(given) == toKorean)
        return given;
    return firstWords(translation + ", " + given, 100);  // as in the word form
}

/// Takes term and reading from the dictionary entry. The model only provides the meaning.
void takeDictionaryEntry(ChangeValidator &change) {
    const QString ref = *change.text("dictRef");
    const auto &lookups = change.session.service<ChatRepository>().lookups;
    const auto entry = lookups.find(ref);
    if (entry == lookups.end())
        throw ToolError("Unknown dictRef \"" + ref +
            "\": call lookup_word for the term first and pass the dictRef it returns. If it finds "
            "nothing, tell the user they can request the word in the dictionary search.");
    // Overwrites what the model may have sent under these names. addWord() later reads these
    // values and doesn't look up the entry again.
    change.action.args.update(
        {{"dictionaryEntryId", encode(entry->id)}, {"term", encode(entry->term)},
            {"reading", encode(entry->reading)}, {"jlptLevel", encode(entry->jlptLevel)},
            {"meaning",
                encode(readableMeaning(entry->meaning, *change.text("meaning"),
                    change.session.api.language() == "ko"))}});
    change.label("word", entry->term);
    change.label("reading", entry->reading);
    const QString level = entry->jlptLevel ? QString::number(*entry->jlptLevel) : QString();
    change.action.details += {"jlptLevel", level};
}

/// The learner may have deleted a word since it was looked up.
Task<> refuseSavedWord(ChangeValidator &change) {
    auto &chat = change.session.service<ChatRepository>();
    const LookedUpEntry entry = chat.lookups.value(*change.text("dictRef"));
    if (!entry.savedWordRef) co_return;
    const QString ref = *entry.savedWordRef;
    try {
        const WordResponse saved =
            co_await change.session.service<WordRepository>().get(chat.named(ref).id);
        // The word found may belong to another user, and then it doesn't stop the learner from
        // adding an own one.
        if (saved.userId != change.session.userId) co_return;
    } catch (const std::exception &) {
        // Not found means that the word has been deleted, so it may be added again. Other failures
        // go up instead of being read as permission.
        if (isNotFound(std::current_exception())) co_return;
        throw;
    }
    throw ToolError('"' + entry.term + "\" is already saved in my vocab as wordRef " + ref +
        "; do not add it again. To put it in a wordbook, call add_word_to_wordbook with wordId " +
        ref + '.');
}

Task<> checkNewWord(ChangeValidator &change) {
    // This comes first: it refuses an unknown dictRef before the next step looks it up, and it
    // replaces the meaning that labelGiven() shows.
    takeDictionaryEntry(change);
    co_await refuseSavedWord(change);
    change.labelGiven({"meaning"});
    co_await change.findWordbook();
}

/// If the learner has added the word since the proposal, it only goes into the wordbook.
Task<ChangeResult> addWord(Session &session, Json args) {
    const CreateWordRequest wanted{.dictionaryEntryId = textIn(args, "dictionaryEntryId").value(),
        .jlptLevel = decode<std::optional<int>>(args.value("jlptLevel", Json())),
        .meaning = textIn(args, "meaning").value(),
        .reading = textIn(args, "reading").value(),
        .term = textIn(args, "term").value()};
    ChangeResult result{.wordbookId = textIn(args, "wordbookId")};
    try {
        result.id = (co_await session.service<WordRepository>().create(wanted)).id;
        result.otherwise = ActionOutcome::partial;
    } catch (const std::exception &) {
        // A handler can't contain co_await, so the exception is kept and the search for the
        // existing word follows after the block.
        result.refusal = std::current_exception();
        if (!answered(result.refusal, 409, "DUPLICATE_WORD")) throw;
    }
    if (!result.refusal) co_return result;
    const auto owned = co_await findOwned(session, wanted, Spelling::Any);
    if (!owned) std::rethrow_exception(result.refusal);
    // The result then carries both the id of the existing word and the refusal, which tells this
    // case from a newly created word.
    result.id = owned->id;
    co_return result;
}

Task<> checkMastered(ChangeValidator &change) {
    const auto word = co_await change.findWord();
    // findWord() returns nothing for a word that is only proposed in this turn. It has no saved
    // state yet, so there is nothing to compare.
    if (word && word->mastered == (change.action.args["mastered"] == true))
        throw ToolError(
            '"' + word->term + (word->mastered ? "\" is mastered already." : "\" isn't mastered."));
    change.labelGiven({"mastered"});
}
Task<ChangeResult> setMastered(Session &session, Json args) {
    auto &words = session.service<WordRepository>();
    const WordResponse word = co_await words.get(textIn(args, "wordId").value());
    const bool mastered = decode<bool>(args.at("mastered"));
    // The learner may have changed the state since the proposal. The wanted state then counts as
    // reached without another write.
    if (word.mastered == mastered) co_return ChangeResult{.id = word.id};
    co_return ChangeResult{.id = (co_await words.setMastered(word, mastered)).id};
}

Task<> checkFiling(ChangeValidator &change) {
    const auto word = co_await change.findWord();
    const auto wordbook = co_await change.findWordbook();
    // Both lookups run before this, so both references are checked and labelled even if one is
    // "@N". Something not created yet can't be filed already.
    if (!word || !wordbook) co_return;
    const auto holding =
        (co_await change.session.service<WordbookRepository>().forWord(word->id)).wordbooks;
    if (std::ranges::find(holding, wordbook->id, &WordbookResponse::id) != holding.end())
        throw ToolError(
            '"' + word->term + "\" is already in the wordbook \"" + wordbook->name + "\".");
}
// Makes no request. It only hands on both ids, with the wordbook in the same field that addWord()
// fills.
Task<ChangeResult> addWordToWordbook(Session &, Json args) {
    co_return ChangeResult{
        .id = textIn(args, "wordId").value(), .wordbookId = textIn(args, "wordbookId")};
}

Task<> checkNewWordbook(ChangeValidator &change) {
    change.labelGiven({"name", "description"});
    const QString name = *change.text("name");
    const auto owned = (co_await change.session.service<WordbookRepository>().owned()).wordbooks;
    const auto same = std::ranges::find(owned, name, &WordbookResponse::name);
    if (same == owned.end()) co_return;
    const QString ref = change.session.service<ChatRepository>().refs.ref(same->id);
    throw ToolError("The user already has a wordbook named \"" + name +
        "\". To add words to it, use " + ref +
        " as the wordbookId; for a separate wordbook, choose another name.");
}
Task<ChangeResult> createWordbook(Session &session, Json args) {
    const WordbookResponse wordbook = co_await session.service<WordbookRepository>().create(
        {.description = textIn(args, "description"), .name = textIn(args, "name").value()});
    co_return ChangeResult{.id = wordbook.id};
}

bool isInKana(const QString &reading) {
    // Spaces, digits and punctuation pass because they aren't letters, and an empty reading passes
    // too. "たべる" is accepted, "食べる" is not.
    return std::ranges::all_of(
        reading, [](QChar c) { return isHiragana(c) || isKatakana(c) || !c.isLetter(); });
}

Task<> checkEditedWord(ChangeValidator &change) {
    if (!isInKana(change.text("reading").value_or("")))
        throw ToolError(
            "Invalid argument \"reading\": must be in kana. Call edit_word again with a corrected "
            "value.");
    co_await change.findOwnWord();
    change.labelGiven({"meaning", "reading", "jlptLevel"});
    change.mustChangeSomething();
}
Task<ChangeResult> editWord(Session &session, Json args) {
    // The request is decoded from the full arguments. The language is among them if findOwnWord()
    // found a saved word, and missing for a word that was only proposed.
    const WordResponse word = co_await session.service<WordRepository>().update(
        textIn(args, "wordId").value(), decode<UpdateWordRequest>(args), textIn(args, "language"));
    co_return ChangeResult{.id = word.id};
}

Task<> checkEditedWordbook(ChangeValidator &change) {
    co_await change.findWordbook();
    change.labelGiven({"name", "description"});
    change.mustChangeSomething();
}
Task<ChangeResult> editWordbook(Session &session, Json args) {
    const WordbookResponse wordbook = co_await session.service<WordbookRepository>().update(
        textIn(args, "wordbookId").value(), decode<UpdateWordbookRequest>(args));
    co_return ChangeResult{.id = wordbook.id};
}

}  // namespace

// Built on the first call and kept until the program ends, which is why changeTool() may return a
// reference into it. Tools that take a list set each: with an argument name, every list item
// becomes the value of that argument; without one, the items are whole changes themselves.
const QList<ChangeTool> &changeTools() {
    using namespace schema;
    using Each = ChangeTool::Each;
    static const Json level{{"type", {"integer", "null"}}, {"minimum", 1}, {"maximum", 5}},
        wordText = textUpTo(100);  // as in the word form
    static const QList<ChangeTool> tools{
        {.definition = {"add_word",
             "Propose adding dictionary-backed words, one item per word, each optionally into a "
             "wordbook in the same change. Get each dictRef from lookup_word first.",
             object({"items"},
                 {{"items",
                     listOf(object({"dictRef", "meaning"},
                                {{"dictRef", text}, {"meaning", wordText},
                                    {"wordbookId",
                                        described(text,
                                            "The wordbook to put the word in: a real id from "
                                            "list_wordbooks, or the @N of a create_wordbook "
                                            "proposed in this turn. Null for none.")}}),
                         "At most 100 items.")}})},
            // the level is that of the dictionary entry
            .each =
                Each{.list = "items", .name = "item", .tolerated = {{"jlptLevel", integer(1, 5)}}},
            .card = {"addWord", {"word", "wordbook"}},
            .check = checkNewWord,
            .apply = addWord,
            .repeatable = false},
        {.definition = {"set_mastered", "Mark words mastered (true) or back to learning (false).",
             object({"wordIds", "mastered"},
                 {{"wordIds", listOf(text, "At most 100 words.")}, {"mastered", flag}})},
            .each = Each{.list = "wordIds", .name = "word id", .argument = "wordId"},
            .card = {"setMastered", {"word"}},
            .check = checkMastered,
            .apply = setMastered},
        {.definition = {"add_word_to_wordbook",
             "Add existing words to one wordbook. Each wordId is a real word id or the @N of an "
             "add_word item proposed in this turn; wordbookId likewise for create_wordbook.",
             object({"wordIds", "wordbookId"},
                 {{"wordIds", listOf(text, "At most 100 words.")}, {"wordbookId", text}})},
            .each = Each{.list = "wordIds", .name = "word id", .argument = "wordId"},
            .card = {"addToWordbook", {"word", "wordbook"}},
            .check = checkFiling,
            .apply = addWordToWordbook},
        {.definition = {"create_wordbook", "Create a new wordbook.",
             object({"name"}, {{"name", textUpTo(50)}, {"description", textUpTo(200)}})},
            .card = {"createWordbook", {"name"}},
            .check = checkNewWordbook,
            .apply = createWordbook,
            .repeatable = false},
        {.definition = {"edit_word", "Edit a word's reading/meaning/JLPT (not the kanji term).",
             object({"wordId"},
                 {{"wordId", text}, {"reading", wordText}, {"meaning", wordText},
                     {"jlptLevel", level}})},
            .card = {"editWord", {"word"}},
            .check = checkEditedWord,
            .apply = editWord},
        {.definition = {"edit_wordbook", "Rename or change a wordbook description.",
             object({"wordbookId"},
                 {{"wordbookId", text}, {"name", textUpTo(50)}, {"description", textUpTo(200)}})},
            .card = {"editWordbook", {"wordbook"}},
            .check = checkEditedWordbook,
            .apply = editWordbook},
    };
    return tools;
}

// The schema of a single change. For set_mastered, "wordIds" and "mastered" become "wordId" and
// "mastered", with the type of one list item. For add_word it is the schema of the item itself,
// plus the tolerated jlptLevel, which the definition for the model leaves out.
Json ChangeTool::schemaOfOne() const {
    if (!each) return definition.parameters;
    Json one = definition.parameters;
    Json &properties = one["properties"];
    // Must be a copy: the list it comes from is erased below while the item is still needed.
    Json item = properties[each->list]["items"];
    if (each->argument.empty()) {
        item["properties"].update(each->tolerated);
        return item;
    }
    properties.erase(each->list);
    properties[each->argument] = item;
    for (Json &name : one["required"])
        if (name == each->list) name = each->argument;
    return one;
}

// Splits one call into changes in the order of the list. {"wordIds": ["a", "b"], "mastered": true}
// gives {"wordId": "a", "mastered": true} and the same with "b". A tool without a list gives its
// arguments as the only change.
QList<Json> ChangeTool::changesIn(const Json &args) const {
    if (!each) return QList{args};
    const Json list = args.value(each->list, Json());
    if (!list.is_array() || list.empty())
        throw ToolError(QString("Missing argument \"%1\": pass a list of at least one %2.")
                .arg(QString::fromStdString(each->list), each->name));
    QList<Json> changes;
    for (const Json &item : list) {
        if (each->argument.empty()) {
            // An item of another type becomes an empty object, so it keeps its place in the list
            // but has no fields.
            changes += item.is_object() ? item : Json::object();
            continue;
        }
        Json &change = changes.emplaceBack(Json{{each->argument, item}});
        // Copies the shared arguments into the change. That brings the whole list along, so it is
        // erased again afterwards.
        change.update(args);
        change.erase(each->list);
    }
    return changes;
}

const ChangeTool &changeTool(const QString &name) {
    for (const ChangeTool &tool : changeTools())
        if (tool.definition.name == name) return tool;
    throw ToolError("Unavailable action \"" + name + "\": not one of the write tools.");
}
