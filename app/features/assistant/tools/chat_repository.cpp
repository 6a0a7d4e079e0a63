#include "chat_repository.h"
#include "chat_tool.h"
#include "core/json/codec.h"
#include "data/api/word.h"

Task<ToolAnswer> ChatRepository::lookUp(ToolCall call, QString language) {
    for (const QueryTool &tool : searchTools() + listTools()) {
        if (tool.definition.name != call.name) continue;
        const ToolQuery asked{call.input, language};
        const Json result = co_await tool.run(*this, asked);
        co_return {result, *asked.evidence};
    }
    throw ToolError("UnknownReadOnlyToolError: " + call.name);
}

QString ChatRepository::wordRef(const WordResponse &word) {
    if (!word.dictionaryEntryId.isEmpty() && !word.term.trimmed().isEmpty()) {
        DictionaryEvidence &seen = evidence[word.id] = {};
        seen.dictionaryEntryId = word.dictionaryEntryId;
        seen.term = word.term;
        seen.reading = word.reading;
        seen.fromSavedWord = true;
    }
    return refs.ref(word.id, word.dictionaryEntryId);
}

ChatRefTable::Entry ChatRepository::named(const QString &ref) const {
    const auto entry = refs.resolve(ref);
    if (!entry) throw UnresolvedRefError(ref);
    return *entry;
}

Json ChatRepository::compactWord(const WordResponse &word) {
    Json json{{"id", encode(wordRef(word))}, {"term", promptText(word.term)}};
    if (!word.reading.isEmpty() && word.reading != word.term)
        json["reading"] = promptText(word.reading);
    json["meaning"] = promptText(word.meaning);
    return json;
}

Json ChatRepository::wordPage(const WordListResponse &words, int offset) {
    Json rows = Json::array();
    for (const WordResponse &word : words.words) rows.push_back(compactWord(word));
    return {{"total", words.totalCount},
        {"nextOffset", nextAfter(offset + words.words.size(), words.totalCount)}, {"words", rows}};
}
