#include "devserver/providers/translations.h"
#include "devserver/providers/any_case.h"
#include "devserver/providers/senses.h"
#include "devserver/routes/dictionary.h"
#include "devserver/text/korean.h"

namespace dev {

/// Without the article or particle that the question gives it: lot in "a lot", and 책 in 책이
/// 일본어로 뭐예요?
static QString bare(const QString &meaning) {
    static const QRegularExpression article("^(?:an?|the|my) "),
        particle("(?<=[가-힣])(?:([은이을])|[는가를])$");
    const auto found = particle.match(meaning);
    if (!found.hasMatch()) return QString(meaning).remove(article);
    const bool endsInVowel = (meaning[found.capturedStart() - 1].unicode() - u'가') % 28 == 0;
    return found.hasCaptured(1) == endsInVowel ? meaning : meaning.chopped(1);
}

/// As the lists write what people say: "i'm full" for "I am full!".
static QString plain(const QString &asked) {
    static const QRegularExpression marks("[?!.…~]+$|,"),
        contracted("\\b(i(?= am)|(?:you|we|they)(?= are)|(?:it|that|what|where)(?= is)) [ai]");
    return asked.toLower().remove(marks).replace(u'’', u'\'').replace(contracted, "\\1'");
}

/// How the dictionary may write a meaning, with a rest below 1 if nothing is lost. Who asks for "to
/// park" means the verb, not the thing.
static Json waysToWrite(const QString &meaning) {
    static const double almostPart = 0.99;  // 또는 is one word, and so is "a lot"
    static const QRegularExpression plural("(?:[^s]s|men|people|children|feet|teeth|mice)$"),
        leftOut("^to be (?=\\S+$)|^(to \\S+) (?:to|for|of|about|at|with|from)$|(?<=[가-힣]{2})들$");
    const QString word = bare(meaning);
    Json ways = Json::array();
    for (const QString &text : QStringList{meaning, word})
        for (Json form : meaningForms(text.toStdString())) {
            const bool isVerb = form["meaning"].get<std::string>().starts_with("to ");
            if (isVerb && form["rest"] > 0) form["rest"] = 0.5;  // "to parking" is 駐車する
            if (text != meaning && form["rest"] == 0) form["rest"] = almostPart;
            if (form["rest"] == 1 && meaning.contains(plural))
                form.update({{"rest", 0.3}, {"isNoun", true}});  // dogs are 犬, too
            if (isVerb || !meaning.startsWith("to ")) ways.push_back(form);
        }
    const QString inJapanese = QString(meaning).replace(leftOut, "\\1");
    if (inJapanese != meaning)  // 忙しい is "to be busy", and 待つ "to wait for"
        ways.push_back({{"meaning", inJapanese.toStdString()}, {"rest", 0.5}});
    if (!word.endsWith("하다")) return ways;
    ways.push_back({{"meaning", (word.chopped(2) + "함").toStdString()}, {"rest", 0}});  // 조용함
    if (word.size() > 3)  // 칠하다 isn't 칠
        ways.push_back(
            {{"meaning", word.chopped(2).toStdString()}, {"rest", 0.3}, {"takesSuru", true}});
    return ways;
}

static const std::string isRare = "(coalesce(jlptLevel, en, ko, translation) is null)";

/// Rare exclamations, and archaic, dialect and slang words. Those that a list translates are fine.
static const std::string isOdd = "(" + isRare + R"(
    and (line glob '* /(int)*' or line glob '* /(exp)*' or line glob '* /(exp,int)*'
        or line glob '*(arch)*' or line glob '*(obs)*' or line glob '*(sl)*' or line glob '*[a-z]b:)*')))";

/// Whether a common word probably means the same: for what is written in kanji, or if that is at
/// least one of its further meanings.
static const std::string hasRival = R"((term glob '*[一-龠]*' or exists (
    select 1 from dictionary.meanings rival join dictionary.entries usual on usual.rowid = rival.entry
    where rival.meaning = m.meaning and rival.place < 6 and usual.lexeme <> e.lexeme and coalesce(usual.jlptLevel, usual.ko) is not null)))";

/// How much speaks for a word: that it is easy, taught, common, said to others, or means just that.
static const std::string merits = R"((coalesce(jlptLevel, 0) + (taught is not null)
    + (common or ko is not null) + (instr(line, ' /(int)') > 0)
    + iif(en in (meaning, 'to ' || meaning) or ko = meaning, 1, 0)))";

/// How far a word is from a noun or adjective: one for "part" may be a suffix, or mean "to part",
/// but 疲れる, "to be tired", is nearly "tired".
static const std::string distanceInKind =
    R"(max(line glob '* /(suf*' or line glob '* /(n-suf*', coalesce((
    select max(iif(verb.meaning = 'to ' || m.meaning, 0.75, 0.5)) from dictionary.meanings verb
    where verb.meaning in ('to ' || m.meaning, 'to be ' || m.meaning, 'to get ' || m.meaning)
        and verb.entry = m.entry and verb.place <= m.place), 0)))";

/// How to write a word. It is in kanji if its kana are rather another word: かえる isn't 蛙, but
/// 帰る.
static const std::string usualSpelling = R"(
    case when not inKana then term when exists (
        select 1 from dictionary.entries other where other.reading = e.reading and other.lexeme <> e.lexeme and other.rowid < e.rowid)
        then (select term from dictionary.entries same where same.lexeme = e.lexeme order by term = reading, rowid limit 1) else reading end as word)";

/// What the list has for a meaning: a phrase, or a word if `entry` isn't null.
static const std::string listed = "select " + usualSpelling + R"(,
        japanese, e.rowid as entry, term, reading, line, 0 as rest, 0 as isDoubtful
    from json_each(:meanings) join dictionary.requests on meaning = value
    left join dictionary.entries e on e.rowid = entry order by key limit 1)";

/// The ways in which the list may write a meaning.
static Json asListed(const QString &meaning) {
    QStringList ways{meaning, bare(meaning)};
    if (hasHangul(meaning)) ways.replaceInStrings(" ", "");
    return {ways[0].toStdString(), ways[1].toStdString()};
}

/// The most usual word with a meaning in English or Korean. Who asks for "part" without "to" means
/// no verb and no suffix. None if only a part of a phrase was found, or an odd word.
static std::optional<SoughtWord> wordFor(const Call &call, const QString &asked) {
    static const QRegularExpression notAlone("[^a-z]"), noun("^[^/]*/\\(n,([^)]*,)?vs[,)]");
    static const std::string search = "select " + usualSpelling + R"(,
            term, reading, value ->> 'rest' as rest, line, )" +
        isRare + " and :isWord and " + hasRival + R"( as isDoubtful
        from json_each(:meanings)
        cross join dictionary.meanings m on meaning = value ->> 'meaning' join dictionary.entries e on e.rowid = entry
        where (value ->> 'isNoun' is null or instr(line, '/(n'))
            and (value ->> 'takesSuru' is null or line glob '*[(,]vs[,)]*' or line glob '*[(,]adj-na[,)]*')
            and place < iif(meaning >= '가', 5, 3) and not (meaning like 'to %' and instr(line, ' /(adv'))
            and not (value ->> 'rest' >= 1 and instr(line, ' /(adj-pn')) and not )" +
        isOdd +
        " order by value ->> 'rest' >= 1, pow(100, value ->> 'rest') * (entry + 300) * pow(0.6, " +
        merits + ") * pow(8, place + iif(:isWord, " + distanceInKind + ", 0)) limit 1";
    const QString meaning = plain(asked), word = bare(meaning);
    const bool isVerb = meaning.startsWith("to ") || word.endsWith("하다");
    auto found = call.with({{"meanings", asListed(meaning)}}).rows(listed);
    if (found.empty() || found[0]["entry"].is_null())
        found =
            call.with({{"meanings", waysToWrite(meaning)}, {"isWord", !word.contains(notAlone)}})
                .rows(search);
    if (found.empty()) return {};
    const bool isPart = found[0]["rest"] >= 1;
    if (isPart && word.contains(' ')) return {};
    // 조용하다 is the same as the 조용함 of a list
    const bool isForm = isPart && !word.endsWith("다");
    const std::string term = found[0]["word"];
    const bool takesSuru = isVerb && QString::fromStdString(found[0]["line"]).contains(noun);
    return SoughtWord{term, found[0]["term"], found[0]["reading"], takesSuru ? term + "する" : "",
        isForm, found[0]["isDoubtful"] == 1};
}

/// How people ask for an English meaning E or a Korean one K.
static constexpr auto requests = R"(
\bhow (?:(?:do|would|can|should) (?:you|i|we)|to) (?:say|write) E(?: in (?:japanese|kanji|hiragana|katakana))?
\b(?:(?:japanese|kanji)(?: word| term)?|the word) for E(?: in japanese)?
\btranslate E(?: (?:in|to|into) japanese)?
(?:^(?:say |write )?(?!what)|\bwhat(?: is|['’]s| does) )E(?: mean)? in japanese
(?:^|[.!?,] )K (?:일본어로|한자로|일본어(?!\p{L})|(?:어떻게|뭐라고) 말)[^.!?]*
일본어로 K (?:뭐|무엇|어떻게)[^.!?]*)";

/// The meaning that a question asks for, with nothing behind it.
static QString meaningAskedFor(const QString &question) {
    static const auto patterns = [] {
        const QString
            english =
                R"((?!(?:this|that|it|something)(?: (?:in|to|into|mean|please)\b|[^\p{L}]*$))(?|["“]([^"“”]+)["”]|["“'‘]?([^"“”?!.,;:(]+?)["”’']?))",
            korean =
                R"((?![이그저](?: |거|것|건|게|걸))(?|["“]([^"“”]+)["”]\S*|["“'‘]?([^"“”'?!.,:]+?)(?:["”’']\S*)?))",
            end = R"((?: please|[?.!,]+ ?(?:please|thanks|thank you))?[^\p{L}]*$)";
        std::vector<QRegularExpression> patterns;
        for (QString request : QString(requests).trimmed().split('\n'))
            patterns.push_back(anyCase(request.replace('E', english).replace('K', korean) + end));
        return patterns;
    }();
    for (const auto &pattern : patterns)
        if (const auto asked = pattern.match(question); asked.hasMatch()) return asked.captured(1);
    return {};
}

/// Asks for a further meaning in the same way: "And the post office?"
static QString meaningAdded(const QString &question) {
    static const QRegularExpression added = anyCase(
        "^(?:(?:and|ok|so|then)[, ]+(?:what about |how about )?|what about |how about )"
        "(?!(?:in|why|how|when|what|where|who|is|are|do|does|if|for|with|the "
        "other|another)\\b|.*\\b("
        "?:tense|form|opposite|plural|example|adjective|noun|verb|polite\\w*|formal\\w*|casual\\w*|"
        "kanji|kana|hiragana)\\b)[\"“]?([^\"“”?!.,;:()]+)[\"”]?[^\\p{L}]*$|"
        "^(?:그럼 |그러면 |그리고 |혹시 "
        ")*(?!.*(?:형|말|예문|한자|발음|뜻|거|건)[은는도])[\"“]?([가-힣 ]+?)[\"”]?"
        "[은는도]요?[?. ]*$");
    const auto found = added.match(question);
    return found.captured(found.lastCapturedIndex());
}

/// What to say in Japanese, and what tells which word is meant: "light", and "not heavy".
struct WantedMeaning {
    QString meaning, hint = {};
};

static WantedMeaning requestIn(const Question &question) {
    static const QRegularExpression hint = anyCase(
        " ?\\(([^()]+)\\)|(?:,? as in|, (?:like|as|not|when|for|the)\\b|,? in the sense of) (.+?)"
        "(?= in japanese|[?.!]|$)(?!.*[\"”])|(?<=[?.!]) +(.+)$(?<![\"”])");
    const QString text = QString::fromStdString(question.text);
    if (const auto found = hint.match(text); found.hasMatch()) {
        const QString rest = text.first(found.capturedStart()) + text.sliced(found.capturedEnd());
        if (const QString meaning = meaningAskedFor(rest); !meaning.isEmpty())
            return {meaning, found.captured(found.lastCapturedIndex())};
    }
    if (const QString meaning = meaningAskedFor(text); !meaning.isEmpty()) return {meaning};
    const bool isAdded = std::ranges::any_of(question.earlier, [](const Exchange &exchange) {
        return !meaningAskedFor(QString::fromStdString(exchange.question)).isEmpty();
    });
    return {isAdded ? meaningAdded(text) : QString()};
}

/// The words for a meaning, if it has several. Who asks for "to play" means a verb.
static std::vector<Json> sensesFor(const Call &call, const QString &asked) {
    static const QRegularExpression verb("^to (?!be )");
    const QString meaning = plain(asked), word = QString(meaning).remove(verb);
    auto senses = sensesOf(call, word);
    if (senses.empty()) senses = sensesOf(call, bare(word));
    return word == meaning ? senses : meantBy("verb", senses);
}

/// The word for the beginning of a phrase, if the rest tells which one is meant: 被る for "wear a
/// hat".
static std::optional<SoughtWord> wordInPhrase(const Call &call, const QString &phrase) {
    static const QRegularExpression remark("^(?:the|like|as|when)\\b");
    const bool isKorean = hasHangul(phrase);
    const QStringList words = phrase.split(' ');
    for (qsizetype count = words.size() - 1; count > 0; --count) {
        // Korean has the verb or noun at its end
        const QStringList first = words.first(isKorean ? words.size() - count : count),
                          last = words.sliced(first.size());
        const QString rest = (isKorean ? first : last).join(' ');
        const auto meant = meantBy(rest, sensesFor(call, (isKorean ? last : first).join(' ')));
        if (meant.empty()) continue;
        SoughtWord word = oneOf(meant);
        word.isForm = !rest.contains(remark);
        return word;
    }
    return {};
}

/// The word that a request means.
static std::optional<SoughtWord> wordMeant(const Call &call, const WantedMeaning &request) {
    const auto senses = sensesFor(call, request.meaning),
               meant = meantBy(clueIn(request.hint, request.meaning), senses);
    if (!senses.empty()) return oneOf(meant.empty() ? senses : meant);
    auto word = wordFor(call, request.meaning);
    if (!word) return wordInPhrase(call, plain(request.meaning));
    word->isForm |= !request.hint.isEmpty();  // only a model understands the hint
    return word;
}

std::optional<std::string> phraseAskedFor(const Question &question) {
    const QString meaning = plain(requestIn(question).meaning);
    const Json found = question.call->with({{"meanings", asListed(meaning)}}).row(listed);
    if (found.is_null() || !found["entry"].is_null()) return {};
    if (!sensesOf(*question.call, meaning).empty()) return {};  // "stop" isn't only やめて
    return found["japanese"];
}

std::optional<ModelReply> unknownMeaning(const Question &question, bool korean) {
    const std::string asked = requestIn(question).meaning.toStdString();
    if (asked.empty()) return {};
    return ModelReply{.text = korean ? "“" + asked +
                "”에 꼭 맞는 말을 사전에서 찾지 못했어요. 개발용 서버는 단어만 찾아볼 수 있고, "
                "그건 "
                "진짜 모델이 할 수 있는 일이에요."
                                     : "I have found no word for “" + asked +
                "” in the dictionary. That takes a real model. The development server can only "
                "look words up."};
}

std::optional<SoughtWord> wordAskedFor(const Question &question) {
    static const QRegularExpression alone("^[\\p{L}'’-]+(?: [\\p{L}'’-]+){0,2}$");
    const QString text = QString::fromStdString(question.text);
    if (const WantedMeaning request = requestIn(question); !request.meaning.isEmpty())
        if (const auto word = wordMeant(*question.call, request)) return word;
    if (question.earlier.empty() && text.contains(alone))
        if (const auto word = wordFor(*question.call, text); word && !word->isForm) return word;
    return {};
}

}  // namespace dev
