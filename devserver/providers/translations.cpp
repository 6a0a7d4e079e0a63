#include "app/core/japanese.h"
#include "app/domain/text/romaji_kana.h"
#include "devserver/core/edict.h"
#include "devserver/providers/word_replies.h"
#include "devserver/routes/dictionary.h"

namespace dev {

/// The most usual word with a meaning in English or Korean. Empty if there is none.
static QString wordFor(const QString &meaning) {
    Database data(":memory:");
    attachDictionary(data);
    const auto found = data.rows(R"(
        select iif(inKana, reading, term) as word from json_each(:meanings)
        cross join dictionary.meanings on meaning = value ->> 'meaning' join dictionary.entries e on e.rowid = entry
        order by pow(10, value ->> 'rest') * pow(8, place) * (entry + 300) limit 1)",
        {{"meanings", meaningForms(meaning.toLower().toStdString())}});
    return found.empty() ? QString() : QString::fromStdString(found[0]["word"]);
}

ModelReply aboutTranslation(const Question &question, const QString &text, bool korean) {
    const QString word = wordFor(text);
    return aboutWord(question, word.isEmpty() ? text : word, korean);
}

ModelReply aboutRomaji(const Question &question, const QString &text, bool korean) {
    const QString kana = soughtReading(text.toLower());
    return std::ranges::all_of(kana, isJapanese) ? aboutWord(question, kana, korean)
                                                 : aboutTranslation(question, text, korean);
}

}  // namespace dev
