#include "app/core/japanese.h"
#include "app/domain/text/romaji_kana.h"
#include "devserver/core/edict.h"
#include "devserver/providers/word_replies.h"
#include "devserver/routes/dictionary.h"
#include <QRegularExpression>

namespace dev {

/// The most usual word with a meaning in English or Korean, or else the meaning.
static QString wordFor(const QString &meaning) {
    Database data(":memory:");
    attachDictionary(data);
    const auto found = data.rows(R"(
        select iif(inKana, reading, term) as word from json_each(:meanings)
        cross join dictionary.meanings on meaning = value ->> 'meaning' join dictionary.entries e on e.rowid = entry
        order by pow(10, value ->> 'rest') * pow(8, place) * (entry + 300) limit 1)",
        {{"meanings", meaningForms(meaning.toLower().toStdString())}});
    return found.empty() ? meaning : QString::fromStdString(found[0]["word"]);
}

static QRegularExpression asking(const char *pattern) {
    return QRegularExpression(pattern, QRegularExpression::CaseInsensitiveOption);
}

QString wordAskedFor(const QString &question) {
    static const QRegularExpression
        inJapanese = asking(
            "\\b(?:say|what is|what's) (?!(?:this|that|it)\\b)[\"“'‘]?(.+?)[\"”'’]? "
            "in japanese|^(?![이그](?: |거|것|건|게))[\"“'‘]?(.+?)[\"”'’]? 일본어로"),
        meaning = asking("what does (?!(?:this|that|it)\\b)[\"“'‘]?([a-zā-ū '-]+?)[\"”'’]? mean");
    if (const auto asked = inJapanese.match(question); asked.hasMatch())
        return wordFor(asked.capturedTexts().last());
    const QString word = meaning.match(question).captured(1), kana = soughtReading(word.toLower());
    return std::ranges::all_of(kana, isJapanese) ? kana : wordFor(word);
}

}  // namespace dev
