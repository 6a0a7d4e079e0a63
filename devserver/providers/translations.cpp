#include "app/core/japanese.h"
#include "app/domain/text/romaji_kana.h"
#include "devserver/providers/word_replies.h"
#include "devserver/routes/dictionary.h"
#include <QRegularExpression>

namespace dev {

/// Without the particle that the question gives it: 책 in 책이 일본어로 뭐예요?
static QString withoutParticle(const QString &word) {
    static const QRegularExpression particle("(?<=[가-힣])(?:([은이을])|[는가를])$");
    const auto found = particle.match(word);
    if (!found.hasMatch()) return word;
    const bool endsInVowel = (word[found.capturedStart() - 1].unicode() - u'가') % 28 == 0;
    return found.hasCaptured(1) == endsInVowel ? word : word.chopped(1);
}

/// The most usual word with a meaning in English or Korean, or else the meaning. It is in kanji if
/// its kana are rather another word: かえる isn't 蛙, but 帰る. Who asks for "part" without "to"
/// means no verb and no suffix.
static QString wordFor(const Call &call, const QString &asked) {
    static const QRegularExpression notAlone("[^a-z]");
    const QString meaning = asked.toLower();
    Json meanings = meaningForms(meaning.toStdString());
    meanings.push_back({{"meaning", withoutParticle(meaning).toStdString()}, {"rest", 0}});
    const auto found =
        call.with({{"meanings", meanings}, {"isWord", !meaning.contains(notAlone)}}).rows(R"(
        select case when not inKana then term when exists (
            select 1 from dictionary.entries other where other.sound = e.sound and other.lexeme <> e.lexeme and other.rowid < e.rowid)
            then (select term from dictionary.entries same where same.lexeme = e.lexeme order by term = reading, rowid limit 1) else reading end as word
        from json_each(:meanings)
        cross join dictionary.meanings on meaning = value ->> 'meaning' join dictionary.entries e on e.rowid = entry
        order by pow(10, value ->> 'rest') * pow(8, place + (:isWord and (instr(line, ' /(v') or instr(line, ' /(suf') or instr(line, ' /(n-suf')))) * (entry + 300) limit 1)");
    return found.empty() ? asked : QString::fromStdString(found[0]["word"]);
}

static QRegularExpression asking(const char *pattern) {
    return QRegularExpression(pattern, QRegularExpression::CaseInsensitiveOption);
}

QString wordAskedFor(const Call &call, const QString &question) {
    static const QRegularExpression
        inJapanese = asking(
            "\\b(?:say|what is|what's) (?!(?:this|that|it)\\b)[\"“'‘]?(.+?)[\"”'’]? "
            "in japanese|^(?![이그](?: |거|것|건|게))[\"“'‘]?(.+?)(?:[\"”'’]\\S*)? 일본어로"),
        meaning = asking("what does (?!(?:this|that|it)\\b)[\"“'‘]?([a-zā-ū '-]+?)[\"”'’]? mean");
    if (const auto asked = inJapanese.match(question); asked.hasMatch())
        return wordFor(call, asked.capturedTexts().last());
    const QString word = meaning.match(question).captured(1), kana = soughtReading(word.toLower());
    return std::ranges::all_of(kana, isJapanese) ? kana : wordFor(call, word);
}

}  // namespace dev
