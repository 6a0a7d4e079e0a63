// Decoding words from the server, compared with only parsing their JSON.
#include "core/json/codec.h"
#include "data/api/word.h"
#include "measure.h"

int main() {
    const DateTime time = *DateTime::fromText("2026-01-02T03:04:05.678901Z");
    const WordResponse word = {.createdAt = time,
        .dictionaryEntryId = "5f0c6a52-7c1e-4a8e-9d38-0f8f1c2b3a4d",
        .id = "0b9d8c7e-6f5a-4b3c-8d2e-1f0a9b8c7d6e",
        .jlptLevel = 3,
        .leech = false,
        .mastered = true,
        .masteredAt = time,
        .meaning = "to eat, to live on",
        .notes = "was in the first lesson",
        .partOfSpeech = "verb",
        .priority = 2,
        .reading = "たべる",
        .semanticCategory = "food",
        .tags = {"n5", "lesson 1"},
        .term = "食べる",
        .updatedAt = time,
        .userId = "7e6d5c4b-3a29-4817-b605-f4e3d2c1b0a9"};
    const Json page = encode(WordListResponse{10'000, QList<WordResponse>(10'000, word)});
    Json shuffled = page;  // the keys of each word in another order
    for (Json &each : shuffled["words"]) {
        Json other = Json::object();
        for (const char *key : {"id", "userId", "term", "reading", "meaning", "createdAt"})
            other[key] = each[key];
        for (const auto &[key, value] : each.items()) other[key] = value;
        each = other;
    }
    for (const auto &[name, json] :
        {std::pair("keys in order", page), std::pair("keys in another order", shuffled)}) {
        const QByteArray text = jsonBytes(json);
        const double parsing = quickest([&] { parseJson(text); });
        const double decoding = quickest([&] { decode<WordListResponse>(parseJson(text)); });
        compare({QString("10,000 words, %1:").arg(name), decoding}, {"only parsed", parsing}, 3);
    }
}
