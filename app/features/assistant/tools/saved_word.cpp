#include "saved_word.h"
#include "core/japanese.h"

/// Whether they sound alike, without what only makes a word polite.
static bool soundsLike(const QString &one, const QString &other) {
    const QString sound = soundKey(kataToHira(one)), otherSound = soundKey(kataToHira(other));
    return sound.endsWith(otherSound) || otherSound.endsWith(sound);
}

std::optional<WordResponse> savedWord(const QList<WordResponse> &words, const QString &entryId,
    const QList<JapaneseForm> &forms, Spelling spelling) {
    const auto isSame = [&](const WordResponse &word) {
        return word.dictionaryEntryId == entryId ||
            std::ranges::any_of(forms, [&](const JapaneseForm &form) {
                return word.term == form.word.value_or(form.reading) &&
                    word.reading == form.reading;
            });
    };
    const auto sounds = [&](const WordResponse &word) {
        return std::ranges::any_of(forms,
            [&](const JapaneseForm &form) { return soundsLike(word.reading, form.reading); });
    };
    auto found = std::ranges::find_if(words, isSame);
    if (found == words.end() && spelling == Spelling::Any)
        found = std::ranges::find_if(words, sounds);
    return found == words.end() ? std::nullopt : std::optional(*found);
}
