#include "dictionary_forms.h"
#include "entries_in_text.h"
#include "entry_texts.h"
#include <QRegularExpression>

QList<SegmentedTerm> verbsOfPoliteForm(const QString &form) {
    static const QRegularExpression polite("^(.+?)(ます|ました|ません|ませんでした|ましょう)$");
    static const QString iRow = "いきぎしちにびみり", uRow = "うくぐすつぬぶむる";
    const QString stem = polite.match(form).captured(1);
    if (stem.isEmpty()) return {};
    const QString rest = stem.chopped(1);
    QList<SegmentedTerm> verbs;
    const auto add = [&](const QString &verb, const QString &type) {
        verbs += {.base = verb, .pos = type, .reading = verb};
    };
    add(stem + "る", "一段動詞");
    if (const auto row = iRow.indexOf(stem.back()); row >= 0) add(rest + uRow[row], "五段動詞");
    if (stem == "き") add("くる", "カ変動詞");
    if (stem.endsWith("し")) add(rest + "する", "サ変動詞");  // 愛する
    if (stem.endsWith("し") && !rest.isEmpty()) add(rest, "サ変動詞");
    return verbs;
}

QList<SegmentedTerm> wordsBeforeEnding(const QString &form) {
    static const QRegularExpression ending("^(..+)(する|だ|です)$");
    static const QHash<QString, QString> types{{"する", "サ変動詞"}, {"だ", "形容動詞"}};
    const auto match = ending.match(form);
    if (!match.hasMatch()) return {};
    const QString word = match.captured(1);
    return {{.base = word, .pos = types.value(match.captured(2)), .reading = word}};
}

bool isPoliteVerb(const QString &item, const EntriesByItem &entries) {
    const auto isWord = [](const DictionaryResult &entry) {
        return isUsual(entry) || entry.senses.value(0).partsOfSpeech.contains("expression");
    };
    if (std::ranges::any_of(entries.value(item), isWord)) return false;
    return std::ranges::any_of(verbsOfPoliteForm(item), [&](const SegmentedTerm &verb) {
        return std::ranges::any_of(entries.value(verb.base),
            [&](const auto &entry) { return isUsual(entry) && isSaidAs(entry, verb.pos); });
    });
}
