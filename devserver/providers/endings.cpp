#include "devserver/providers/endings.h"
#include "devserver/providers/any_case.h"
#include "devserver/providers/dictionary_questions.h"
#include "devserver/providers/looked_up_words.h"
#include "devserver/providers/tool_results.h"
#include "devserver/providers/word_replies.h"
#include "devserver/text/morphemes.h"

namespace dev {

/// Whether a question, with 語 for its Japanese, asks what that means or how it is used.
static bool isAboutUse(const QString &question) {
    static const QRegularExpression asking = anyCase(
        "^[^\\p{L}]*語[^\\p{L}]*$|\\bmean|\\bwhat('s| is| are| does)\\b|\\b(how|when) .*\\buse|"
        "\\bexplain|\\bgrammar|\\babout\\b|\\bunderstand|\\bdiffer|\\b(vs|versus)\\b|"
        "뜻|의미|무슨|뭐|뭔|무엇|문법|설명|[써쓰]|차이|다른|달라");
    return question.contains(asking);
}

/// What the list has for an ending. Those with 〜 there are only meant with it: やすい is "cheap".
static Json noteOn(const Question &question, const QString &asked) {
    static const QRegularExpression ellipsis("[~〜～…-]"), marks("[~〜～…\\s？！。-]");
    const std::string ending = QString(asked).remove(marks).toStdString();
    const std::string marked = (asked.contains(ellipsis) ? "〜" : "") + ending;
    Json found = question.call->with({{"ending", ending}, {"marked", marked}}).row(R"(
        select * from dictionary.endings
        where instr(',' || pattern || ',', ',' || :ending || ',') or instr(',' || pattern || ',', ',' || :marked || ','))");
    if (!found.is_null()) found["ending"] = ending;
    return found;
}

static std::string explained(const Json &note, bool korean) {
    return "「" + textOf(note, "ending") + "」 — " + textOf(note, korean ? "ko" : "en") +
        (korean ? "\n\n### 이렇게 써요\n- " : "\n\n### In a sentence\n- ") + textOf(note, "ja") +
        "  \n  " + textOf(note, korean ? "sentenceKo" : "sentenceEn") + "\n";
}

/// The same beside others.
static std::string listed(const Json &note, bool korean) {
    return "- **" + textOf(note, "ending") + "** — " + textOf(note, korean ? "ko" : "en") +
        "  \n  " + textOf(note, "ja") + " " + textOf(note, korean ? "sentenceKo" : "sentenceEn") +
        "\n";
}

std::optional<ModelReply> aboutEnding(const Question &question, bool korean) {
    const QString asked = QString::fromStdString(question.text);
    const QStringList endings = japaneseIn(asked).split('\n', Qt::SkipEmptyParts);
    if (endings.isEmpty() || !isAboutUse(withoutJapanese(asked))) return {};
    std::vector<Json> notes;
    for (const QString &ending : endings) notes.push_back(noteOn(question, ending));
    if (std::ranges::count(notes, Json())) return {};
    if (notes.size() == 1)
        return ModelReply{.text = explained(notes[0], korean) +
                alternatives(everydayWords(question, notes[0]["ending"]), korean)};
    std::string list;
    for (const Json &note : notes) list += listed(note, korean);
    return ModelReply{.text = list};
}

/// Each spelling of an ending in a row of its own.
static const std::string spellings = R"((
    select replace(value, '〜', '') as ending, en, ko, ja, sentenceEn, sentenceKo
    from dictionary.endings join json_each('["' || replace(pattern, ',', '","') || '"]')))";

/// What the end of 飲めない and 話せます means, which no list of endings can tell from that of
/// 忘れない and 話します. Empty for other forms.
static std::string abilityTold(const QString &form, bool korean) {
    static const struct {
        QRegularExpression end;
        const char *en, *ko;
    } meanings[]{{QRegularExpression("(ない|ません)$"), "cannot", "～할 수 없다"},
        {QRegularExpression("(なかった|ませんでした)$"), "could not", "～할 수 없었다"},
        {QRegularExpression("なくて$"), "can't … and so", "～할 수 없어서"},
        {QRegularExpression("られます$"), "can; is done (passive), polite",
            "～할 수 있다; ～되다, ～당하다 (정중한 말)"},
        {QRegularExpression("ます$"), "can (polite)", "～할 수 있다 (정중한 말)"}};
    const auto meaning =
        std::ranges::find_if(meanings, [&](const auto &each) { return form.contains(each.end); });
    const auto parts = morphemesOf(form);
    if (meaning == std::end(meanings) || parts.size() < 2) return {};
    const bool isShort = isAbleTo(parts[0]);
    if (!isShort && parts[1].base != "られる") return {};
    const QString ending = form.sliced(parts[1].start - isShort);
    return "〜" + ending.toStdString() + ": " + (korean ? meaning->ko : meaning->en);
}

std::string endingTold(const Question &question, const QString &form, bool korean) {
    if (const std::string told = abilityTold(form, korean); !told.empty()) return told;
    // 待って and 見せる only end so
    const Json note =
        question.call->with({{"form", form.toStdString()}}).row("select * from " + spellings + R"(
        where length(ending) > 1 and ending not in ('って', 'せる') and (:form like '_%' || ending
            or ending like '%る' and :form like '_%' || substr(ending, 1, length(ending) - 1) || 'た')
        order by length(ending) desc limit 1)");
    return note.is_null()
        ? std::string()
        : "〜" + textOf(note, "ending") + ": " + textOf(note, korean ? "ko" : "en");
}

std::pair<QString, std::string> withoutDialect(
    const Question &question, QString sentence, bool korean) {
    // short ones may be parts of other words, and ちゃう is 違う only at the beginning
    const std::vector<Json> notes = question.call->with({{"text", sentence.toStdString()}})
                                        .rows("select * from " + spellings + R"(
        where en like '%Osaka%' and :text <> ending and (ending <> 'ちゃう' or :text like 'ちゃう%')
        and (length(ending) > 2 and instr(:text, ending) or ending in ('やん', 'やろ', 'ねん') and :text like '%' || ending)
        order by length(ending) desc)");
    std::string told;
    for (const Json &note : notes) {
        const QString ending = QString::fromStdString(note["ending"]);
        if (!sentence.contains(ending)) continue;  // a part of another
        sentence.replace(ending, "、");
        told += listed(note, korean);
    }
    if (told.empty()) return {sentence, told};
    return {sentence, (korean ? "\n### 오사카 말\n" : "\n### As they speak in Osaka\n") + told};
}

}  // namespace dev
