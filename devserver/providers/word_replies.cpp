/*
 * Writes the chat replies that explain a word, a phrase or a sentence. A reply takes several
 * rounds: a function returns a tool call first, then is called again with the results in the
 * question, and `question.rounds` tells how far it has come. `aboutPhrase` passes its text to
 * `aboutText`, which splits it into words, or passes it on to `aboutWord` if it is a single one.
 * Nothing found is kept between rounds, so each round must derive the same terms in the same
 * order, because results are matched to words by position.
 */
#include "devserver/providers/word_replies.h"
#include "app/core/japanese.h"
#include "devserver/providers/any_case.h"
#include "devserver/providers/dictionary_questions.h"
#include "devserver/providers/endings.h"
#include "devserver/providers/looked_up_words.h"
#include "devserver/providers/tool_results.h"

namespace dev {

/// The first examples that the conversation doesn't have yet.
static std::string examplesOf(const Question &question) {
    static const size_t most = 2;
    const auto found = resultOf(question, "get_word_examples");
    if (!found.is_object()) return {};
    auto examples = found.value("examples", std::vector<Json>());
    // Told examples go before the list is cut, so that asking again brings new ones: of five, the
    // first two are told at first, then the third and fourth.
    std::erase_if(examples, [&](const Json &example) {
        return std::ranges::any_of(question.earlier, [&](const Exchange &exchange) {
            return holds(exchange.reply, textOf(example, "sentenceJa"));
        });
    });
    // Without the minimum, a single example would be padded with a null one.
    examples.resize(std::min(examples.size(), most));
    std::string list;
    // The two blanks before the line break keep the meaning on its own line within the same
    // Markdown list item.
    for (const Json &example : examples)
        list += "- " + textOf(example, "sentenceJa") + "  \n  " +
            textOf(example, "sentenceMeaning") + "\n";
    return list;
}

/// The examples of a word. That there are none is told only to those who ask for some.
static std::string exampleSection(const Question &question, bool isTold, bool korean) {
    static const QRegularExpression wanted = anyCase("\\bexample|\\bin a sentence|예문");
    const std::string examples = examplesOf(question);
    if (!examples.empty())
        return (korean ? "\n### 이렇게 써요\n" : "\n### In a sentence\n") + examples;
    // The order of these checks matters: a failed call is admitted only to those who wait for
    // examples, and before the replies that none exist, which would be untrue then.
    if (!isTold && !QString::fromStdString(question.text).contains(wanted)) return {};
    if (resultOf(question, "get_word_examples").contains("error"))
        return "\n" + failure(korean) + "\n";
    if (isTold)
        return korean ? "\n다른 예문은 찾지 못했어요.\n"
                      : "\nI have found no other example of it.\n";
    return korean ? "\n예문은 찾지 못했어요.\n" : "\nI have found no example of it.\n";
}

// A reading equal to the term is left out, so 酒 gets (さけ) behind it, but する stands alone.
static std::string linesOf(const std::vector<Json> &words) {
    std::string list;
    for (const auto &word : words) {
        const auto term = textOf(word, "term"), reading = textOf(word, "reading");
        list += "- " + term + (term == reading ? "" : " (" + reading + ")") + " — " +
            textOf(word, "meaning") + "\n";
    }
    return list;
}

// An empty list gives no heading either, so callers append the result unchecked.
std::string alternatives(const std::vector<Json> &words, bool korean) {
    if (words.empty()) return {};
    return (korean ? "\n### 이런 말일 수도 있어요\n" : "\n### It may also be\n") + linesOf(words);
}

/// Other words that sound like this one, everyday ones first. A form such as ふられた may be of any
/// that was found.
static std::vector<Json> homophonesOf(
    const Question &question, const Json &word, const QString &asked) {
    static const size_t most = 4;
    // Both sides are turned into hiragana, so that a reading in katakana equals the same sound in
    // hiragana.
    const auto soundsSo = [&](const Json &other) {
        return kataToHira(QString::fromStdString(textOf(other, "reading"))) == kataToHira(asked);
    };
    auto others = soundingLike(question, word);
    // If the word itself sounds as asked, matches with another sound are dropped. If it was found
    // by a form, its own reading differs from what was asked, so sound can't decide and all stay.
    for (const Json &other : word.value("otherMatches", std::vector<Json>()))
        if (!soundsSo(word) || soundsSo(other)) others.push_back(other);
    std::vector<Json> told;
    for (const Json &other : others) {
        const auto isSame = [&](const Json &known) {
            return textOf(known, "term") == textOf(other, "term");
        };
        const bool isRude = holds(textOf(other, "meaning"), "derogatory");
        // Spelling alone decides what is the same, so a second entry with the same term but
        // another reading is skipped here. The limit counts the words kept, not those passed over.
        if (!isRude && !isSame(word) && std::ranges::none_of(told, isSame) && told.size() < most)
            told.push_back(other);
    }
    return told;
}

/// Other usual words that are written like this one: 止める is やめる or とめる.
static std::vector<Json> homographsOf(const Question &question, const Json &word) {
    // Usual means taught, given a JLPT level or marked as common; one of them is enough.
    const auto isUsual = [&](const Json &other) {
        return question.call->with({{"term", other["term"]}, {"reading", other["reading"]}}).has(R"(
            select 1 from dictionary.entries where term = :term and reading = :reading and (taught is not null or jlptLevel is not null or common))");
    };
    std::vector<Json> others = word.value("otherMatches", std::vector<Json>());
    // What stays has the same spelling, another reading and is usual. The query comes last, so
    // that it runs just for matches that pass the two comparisons.
    std::erase_if(others, [&](const Json &other) {
        return textOf(other, "term") != textOf(word, "term") ||
            textOf(other, "reading") == textOf(word, "reading") || !isUsual(other);
    });
    return others;
}

/// The word that is written as the question has it, if others were found by a form: あかり has no
/// 赤い.
static Json writtenSo(const std::string &term, const Json &found) {
    const auto isSo = [&](const Json &match) {
        return textOf(match, "term") == term || textOf(match, "reading") == term;
    };
    std::vector<Json> others = found.value("otherMatches", std::vector<Json>());
    const auto exact =
        std::ranges::find(others, term, [](const Json &match) { return textOf(match, "term"); });
    // A kana term may equal the reading instead of the spelling, and then the first match stands.
    // It also stands if no other is spelled like the term.
    if (isSo(found) || exact == others.end()) return found;
    // The two change places: A with the others B and C, where B is spelled as asked, becomes B
    // with A and C. B must be copied before A overwrites its place, and A loses its own list so
    // that lists don't nest.
    Json match = *exact;
    *exact = found;
    exact->erase("otherMatches");
    match["otherMatches"] = others;
    return match;
}

/// The very word among those that were found, of which others may be written or sound alike.
static Json matchFor(const SoughtWord &word, const Json &found) {
    if (word.reading.empty()) return writtenSo(word.term, found);
    std::vector<Json> matches = found.value("otherMatches", std::vector<Json>());
    matches.insert(matches.begin(), found);
    // Scores 0 for another reading, 1 for the right one and 2 if the spelling is right too. The
    // first of equals wins, so the main match is preferred. If no reading fits, that match is
    // still returned, which is why `aboutWord` compares the reading again.
    return std::ranges::max(matches, {}, [&](const Json &match) {
        const bool isReadSo = textOf(match, "reading") == word.reading;  // no しゅ for 酒
        return isReadSo + (isReadSo && textOf(match, "term") == word.spelling);
    });
}

// Needs at least one sense. The first is copied before it is erased, and the rest become the
// others. A term such as 駐車する is also given as the verb, but する alone is not.
SoughtWord oneOf(std::vector<Json> senses) {
    const Json first = senses[0];
    senses.erase(senses.begin());
    const std::string term = first["term"];
    return {.term = term,
        .spelling = first["spelling"],
        .reading = first["reading"],
        .verb = term.ends_with("する") && term != "する" ? term : "",
        .others = std::move(senses)};
}

/// Says so if the question has another form of the word, and what its ending means.
static std::string formTold(const Question &question, const Json &word, bool korean) {
    // する needs a pattern of its own, since した or させる don't begin with its す.
    static const QRegularExpression marks("[？！。、…]"), formOfSuru("^[しさせ]");
    const QString asked = japaneseIn(QString::fromStdString(question.text)).remove(marks);
    const auto isFormOf = [&](const char *spelling) {
        const QString whole = QString::fromStdString(textOf(word, spelling));
        const bool isSuru = whole == "する" && asked.contains(formOfSuru);
        // A form shares all but the last character: 食べた begins with the 食べ of 食べる, but not with
        // the whole word. Words of one character are left out, as nothing would remain of them and
        // any text begins with nothing.
        return (isSuru || (whole.size() > 1 && asked.startsWith(whole.chopped(1)))) &&
            !asked.startsWith(whole);
    };
    // Japanese in several pieces isn't one form. The reading is tried as well, so that たべた is
    // known as a form of 食べる.
    if (asked.contains('\n') || !(isFormOf("term") || isFormOf("reading"))) return {};
    const std::string form = asked.toStdString(), ending = endingTold(question, asked, korean);
    return (korean ? "- 「" + form + "」는 이 말의 활용형이에요"
                   : "- 「" + form + "」 is a form of it") +
        (ending.empty() ? "" : ". " + ending) + "\n";
}

static std::string saying(const std::string &phrase, bool korean) {
    return korean ? "「" + phrase + "」라고 해요." : "You can say 「" + phrase + "」.";
}

// Takes up to three rounds: look the term up, fetch examples if the entry has a `dictRef`, then
// write the text. A failed lookup or an unknown word ends it earlier.
ModelReply aboutWord(const Question &question, const SoughtWord &word, bool korean) {
    if (question.rounds == 0) return lookUp({word.term});
    const auto results = lookedUp(question, 1);
    if (results.empty()) return {.text = failure(korean)};
    const Json found = matchFor(word, results[0]);
    if (!word.reading.empty() && textOf(found, "reading") != word.reading &&
        japaneseIn(QString::fromStdString(question.text)).isEmpty())
        return {.text = saying(
                    word.spelling, korean)};  // only others are found, as ログ for ログアウト
    if (!found.value("found", false))
        return {.text = "**" + word.term + "**" +
                (korean ? "는 사전에 없어요. 이름이나 문법이거나, 표기가 다를 수 있어요."
                        : " isn't in the dictionary. It may be a name or grammar, or written "
                          "otherwise.")};
    // The check for round 1 keeps the examples from being requested again once they have come. A
    // match without `dictRef` is explained at once.
    if (question.rounds == 1 && found.contains("dictRef"))
        return callTool("get_word_examples", {{"wordId", nullptr}, {"dictRef", found["dictRef"]}});
    const bool saved = textOf(found, "source") == "vocab";
    std::string reply = !word.isDoubtful ? ""
        : korean ? "드문 말밖에 찾지 못했어요. 보통은 다르게 말할 수 있어요.\n\n"
                 : "I have only found a rare word. People may well say "
                   "something else.\n\n";
    reply += "**" + textOf(found, "term") + "** — " + textOf(found, "meaning") + "\n\n";
    // The details were given before, so the heading and further examples are enough. Passing true
    // makes the reply say so if there are none.
    if (word.isTold) return {.text = reply + exampleSection(question, true, korean)};
    reply += korean ? "- 읽는 법: " + textOf(found, "reading") + "\n- " +
            (saved ? "이미 단어장에 있어요 ✅" : "아직 저장하지 않은 단어예요") + "\n"
                    : "- Read: " + textOf(found, "reading") + "\n- " +
            (saved ? "Already among your words ✅" : "Not among your words yet") + "\n";
    reply += formTold(question, found, korean);
    if (!word.verb.empty()) reply += (korean ? "- 동사로는: " : "- As a verb: ") + word.verb + "\n";
    // A known reading settles which word is meant. Otherwise a term with kanji may be read in
    // another way, and one in kana may be another word of the same sound.
    if (const auto term = QString::fromStdString(word.term); word.reading.empty())
        reply += alternatives(
            hasKanji(term) ? homographsOf(question, found) : homophonesOf(question, found, term),
            korean);
    reply += alternatives(word.others, korean);
    reply += exampleSection(question, false, korean);
    if (!saved)
        reply +=
            korean ? "\n“추가해 줘”라고 하면 담아 드려요." : "\nSay “add it”, and I'll propose it.";
    return {.text = reply};
}

/// Words in kana that may be others, between kanji that show where they begin.
static std::string guessesOf(const std::vector<Json> &words, bool korean) {
    if (words.empty()) return {};
    return (korean ? "\n가나로만 쓰여 있어서 짐작할 뿐이지만, 이런 말일 수도 있어요.\n"
                   : "\nThese I can only guess, since they are written in kana.\n") +
        linesOf(words);
}

/// The words of a sentence. Without kanji, all are guesses.
static std::string tableOfSentence(
    const Question &question, const Json &words, bool isInKana, bool korean) {
    if (words.empty()) return {};
    std::string table = tableOf(words, korean);
    // Kanji settle which words are meant, so the table suffices. In kana, words that sound like
    // those in the table are listed below it.
    if (!isInKana)
        return (korean ? "이런 단어로 된 문장이에요.\n\n" : "These are its words.\n\n") + table;
    std::vector<Json> others;
    for (const Json &word : words)
        for (Json &other : soundingLike(question, word)) others.push_back(std::move(other));
    table += alternatives(others, korean);
    return korean ? "이런 말로 들려요.\n\n" + table +
            "\n가나만으로는 어디서 말이 나뉘는지 짐작할 뿐이에요. 다른 말이라면 한자로 쓰거나 "
            "띄어 써 주세요."
                  : "It sounds like these words.\n\n" + table +
            "\nWithout kanji I can only guess where words begin. If you heard others, write "
            "them with kanji or with blanks between them.";
}

/// Nobody writes こんにちは as 今日は today, nor いけない as 行けない, and 知らない is a form of
/// 知る.
static bool isEntry(const Question &question, const QString &text) {
    static const QRegularExpression otherwiseMeant("^(今日は|行け(ない|ません)|知らない)$");
    // Just the very spelling or reading counts, so an inflected form is no entry unless the
    // dictionary lists it as such.
    return !text.contains(otherwiseMeant) &&
        question.call->with({{"text", text.toStdString()}})
            .has("select 1 from dictionary.entries where term = :text or reading = :text");
}

/// The words of a text, after those that stand alone in the question: 手 in 上手, or らしい and
/// みたい, which are no words of a sentence.
static std::vector<SentenceWord> wordsAskedAbout(const Question &question, const QString &text) {
    QStringList parts = text.split('\n');
    if (parts.size() == 1) return wordsOf(question, text);
    std::vector<SentenceWord> words;
    // The test collects as it removes: parts that are entries go to `words` in their order, and
    // the rest is joined again for `wordsOf`. If 手 and 上手 are both entries, both are kept whole
    // and nothing is left to split.
    parts.removeIf([&](const QString &part) {
        const bool isAlone = isEntry(question, part);
        if (isAlone) words.push_back({part.toStdString()});
        return isAlone;
    });
    for (const SentenceWord &word : wordsOf(question, parts.join('\n'))) words.push_back(word);
    return words;
}

/// The pattern at the end of a sentence: たことがある in 行ったことがある.
static std::string patternTold(const Question &question, const QString &sentence, bool korean) {
    // Takes the last run of at least four hiragana, before any closing marks: ったことがある from
    // 行ったことがある。
    static const QRegularExpression end("[ぁ-ん]{4,}(?=[。？！]*$)");
    const std::string ending = endingTold(question, end.match(sentence).captured(), korean);
    const auto name = QString::fromStdString(ending).section(':', 0, 0);
    // The name is what stands before the colon. Six characters as in たことがある are enough, while an
    // ending of four or fewer is not worth a line of its own.
    return name.size() > 4 ? "\n" + ending + "\n" : "";
}

/// Tells the words of a sentence apart.
ModelReply aboutText(const Question &question, const QString &text, bool korean) {
    // Strips a final です with its particles and marks, so ほんですか？ becomes ほん. Two characters must
    // stand before it, which leaves きです as it is.
    static const QRegularExpression copula("(?<=..)\\s*です\\s*[かねよ]*[。？！]*$");
    static const qsizetype longestTerm = 30;
    static const size_t most = 99;  // with the text itself, as many as can be looked up at once
    const auto [standard, spoken] = withoutDialect(question, text, korean);
    std::vector<SentenceWord> parts = wordsAskedAbout(question, standard);
    // Counted before the list is cut, so that `restOf` gets the full number. One part alone is
    // explained as a word, unless there is something to say about dialect, which `aboutWord` would
    // leave out.
    const size_t count = parts.size();
    // ほらね has no 掘る
    if (count == 1 && spoken.empty() && (hasKanji(text) || parts[0].isCry) &&
        !isEntry(question, text))
        return aboutWord(question, {parts[0].base, parts[0].base, parts[0].reading}, korean);
    if (count < 2 && spoken.empty())
        return aboutWord(question, {QString(text).remove(copula).toStdString()}, korean);
    parts.resize(std::min(count, most));
    // The text itself, cut to 30 characters, is the first term. The parts follow, so part i has
    // its result at i + 1.
    const std::string asked = text.left(longestTerm).toStdString();
    Json terms = {asked};
    // `sought` takes precedence over the base form where it is set.
    for (const SentenceWord &part : parts)
        terms.push_back(part.sought.empty() ? part.base : part.sought);
    if (question.rounds == 0) return lookUp(terms);
    const auto results = lookedUp(question, terms.size());
    if (results.empty()) return {.text = failure(korean)};
    Json words = Json::array(), guesses = Json::array();
    for (size_t i = 0; i < parts.size(); ++i) {
        const Json word = foundFor(question, parts[i], results[i + 1]);
        // All three must agree, so one spelling with two meanings keeps two rows.
        const auto isSame = [&](const Json &other) {
            return textOf(other, "term") == textOf(word, "term") &&
                textOf(other, "reading") == textOf(word, "reading") &&
                textOf(other, "meaning") == textOf(word, "meaning");
        };
        if (word.is_null() || std::ranges::any_of(words, isSame)) continue;
        // Guesses are set apart just in a text with kanji, and if the word found is written with
        // kanji itself. In a text all in kana, `tableOfSentence` already calls everything a guess.
        const bool isGuess = parts[i].isGuess && hasKanji(text) &&
            hasKanji(QString::fromStdString(textOf(word, "term")));
        (isGuess ? guesses : words).push_back(word);
    }
    // A text that is an entry as a whole, such as a set phrase, is explained as one word instead
    // of by its parts. The lookup is done by now, so `aboutWord` goes on from its result. The same
    // happens if no part was found and there is nothing on dialect.
    const bool isOneWord = results[0].value("found", false) &&
        (textOf(results[0], "term") == asked || textOf(results[0], "reading") == asked);
    if (isOneWord || (words.empty() && guesses.empty() && spoken.empty()))
        return aboutWord(question, {text.toStdString()}, korean);
    return {.text = tableOfSentence(question, words, !hasKanji(text), korean) +
            guessesOf(guesses, korean) + patternTold(question, text, korean) + spoken +
            restOf(count, most, korean)};
}

ModelReply aboutPhrase(const Question &question, const std::string &phrase, bool korean) {
    static const QRegularExpression loanword("^[ァ-ヺー]+$");  // ログアウト has no log
    const QString text = QString::fromStdString(phrase);
    // A phrase all in katakana is told as it is, with no lookup, so this reply takes a single
    // round.
    if (text.contains(loanword)) return {.text = saying(phrase, korean)};
    ModelReply reply = aboutText(question, text, korean);
    // Pending calls mean that another round follows, so the phrase is put in front of the finished
    // text alone.
    if (reply.calls.empty()) reply.text.insert(0, saying(phrase, korean) + "\n\n");
    return reply;
}

}  // namespace dev
