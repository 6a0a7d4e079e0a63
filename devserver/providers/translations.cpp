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

/// How the dictionary may write a meaning, with a rest below 1 if nothing is lost. Who asks for "to
/// park" means the verb, not the thing.
static Json waysToWrite(const QString &meaning) {
    const QString word = withoutParticle(meaning);
    Json ways = Json::array();
    for (const QString &text : QStringList{meaning, word})
        for (Json form : meaningForms(text.toStdString())) {
            const bool isVerb = form["meaning"].get<std::string>().starts_with("to ");
            if (isVerb && form["rest"] > 0) form["rest"] = 0.5;  // "to parking" is 駐車する
            if (isVerb || !meaning.startsWith("to ")) ways.push_back(form);
        }
    if (word.endsWith("하다"))
        ways.push_back({{"meaning", word.chopped(2).toStdString()}, {"rest", 0.9}});
    return ways;
}

/// The most usual word with a meaning in English or Korean. It is in kanji if its kana are rather
/// another word: かえる isn't 蛙, but 帰る. Who asks for "part" without "to" means no verb and no
/// suffix. None if only a part of a phrase was found.
static std::optional<SoughtWord> wordFor(const Call &call, const QString &asked) {
    static const QRegularExpression notAlone("[^a-z]"), noun("^[^/]*/\\(n,([^)]*,)?vs[,)]");
    const QString meaning = asked.toLower();
    const bool isVerb = meaning.startsWith("to ") || withoutParticle(meaning).endsWith("하다");
    const auto found =
        call.with({{"meanings", waysToWrite(meaning)}, {"isWord", !meaning.contains(notAlone)}})
            .rows(R"(
        select case when not inKana then term when exists (
            select 1 from dictionary.entries other where other.sound = e.sound and other.lexeme <> e.lexeme and other.rowid < e.rowid)
            then (select term from dictionary.entries same where same.lexeme = e.lexeme order by term = reading, rowid limit 1) else reading end as word,
            term, reading, value ->> 'rest' as rest, line
        from json_each(:meanings)
        cross join dictionary.meanings on meaning = value ->> 'meaning' join dictionary.entries e on e.rowid = entry
        where place < 3 and not (meaning like 'to %' and instr(line, ' /(adv'))
        order by value ->> 'rest' >= 1, pow(10, value ->> 'rest') * pow(8, place + (:isWord and (instr(line, ' /(v') or instr(line, ' /(suf') or instr(line, ' /(n-suf')))) * (entry + 300) limit 1)");
    if (found.empty()) return {};
    const bool isPart = found[0]["rest"] >= 1;
    if (isPart && meaning.contains(' ')) return {};
    // 조용하다 is the same as the 조용함 of a list
    const bool isForm = isPart && !withoutParticle(meaning).endsWith("다");
    const std::string word = found[0]["word"];
    const bool takesSuru = isVerb && QString::fromStdString(found[0]["line"]).contains(noun);
    return SoughtWord{
        word, found[0]["term"], found[0]["reading"], takesSuru ? word + "する" : "", isForm};
}

static QRegularExpression asking(const QString &pattern) {
    return QRegularExpression(pattern, QRegularExpression::CaseInsensitiveOption);
}

/// How people ask for an English meaning E or a Korean one K.
static constexpr auto requests = R"(
\bhow (?:(?:do|would|can|should) (?:you|i|we)|to) say E(?: in japanese)?
\b(?:(?:japanese|kanji)(?: word| term)?|the word) for E(?: in japanese)?
\btranslate E(?: (?:in|to|into) japanese)?
(?:^(?:say |write )?(?!what)|\bwhat(?: is|['’]s| does) )E(?: mean)? in japanese
(?:^|[.!?,] )K (?:일본어로|한자로|일본어(?!\p{L})|(?:어떻게|뭐라고) 말)[^.!?]*
일본어로 K (?:뭐|무엇|어떻게)[^.!?]*)";

/// The meaning that a question asks for. Nothing else follows, such as "as in …", by which only a
/// model can tell which word is meant.
static QString meaningAskedFor(const QString &question) {
    static const auto patterns = [] {
        const QString
            english =
                R"((?!(?:this|that|it|something)\b)["“'‘]?(?:(?:an?|the) )?([^"“”?!.,;:(]+?)["”’']?)",
            korean = R"((?![이그저](?: |거|것|건|게|걸))["“'‘]?([^"“”'?!.,:]+?)(?:["”’']\S*)?)",
            end = R"((?:[?.!, ]*(?:please|thanks|thank you))?[^\p{L}]*$)";
        std::vector<QRegularExpression> patterns;
        for (QString request : QString(requests).trimmed().split('\n'))
            patterns.push_back(asking(request.replace('E', english).replace('K', korean) + end));
        return patterns;
    }();
    for (const auto &pattern : patterns)
        if (const auto asked = pattern.match(question); asked.hasMatch()) return asked.captured(1);
    return {};
}

std::optional<SoughtWord> wordAskedFor(const Question &question) {
    static const QRegularExpression
        romaji = asking(
            "(?:what does (?:the word )?|^(?=[^ ]+ meaning))(?!(?:this|that|it)\\b)"
            "[\"“'‘]?([a-zā-ū '-]+?)[\"”’'?]?(?: mean|[^\\p{L}]*$)"),
        alone("^[\\p{L}'’-]+(?: [\\p{L}'’-]+){0,2}$");
    const QString text = QString::fromStdString(question.text), meaning = meaningAskedFor(text);
    if (!meaning.isEmpty())
        if (const auto word = wordFor(*question.call, meaning)) return word;
    if (question.before.empty() && text.contains(alone))
        if (const auto word = wordFor(*question.call, text); word && !word->isForm) return word;
    const QString kana = soughtReading(romaji.match(text).captured(1).toLower());
    if (kana.isEmpty() || !std::ranges::all_of(kana, isJapanese)) return {};
    return SoughtWord{kana.toStdString()};
}

}  // namespace dev
