#include "deinflection.h"
#include "core/japanese.h"
#include <QHash>

namespace {

struct GodanVerbs {
    GodanTeTaEnding ending;
    QString stems;  // one character each
};

const QList<GodanVerbs> &godanVerbs() {
    static const QList<GodanVerbs> all = {
        {{"く", "いて", "いた"}, "書聞歩働着開泣吹咲描引置続"},
        {{"ぐ", "いで", "いだ"}, "泳急脱騒注"},
        {{"す", "して", "した"}, "話出押貸返消探指直渡示残"},
        {{"つ", "って", "った"}, "待持立勝打育"},
        {{"ぬ", "んで", "んだ"}, "死"},
        {{"ぶ", "んで", "んだ"}, "遊呼飛学並選喜結運"},
        {{"む", "んで", "んだ"}, "読飲休住進頼挟包噛組済"},
        {{"う", "って", "った"}, "買会言思使歌笑払習洗吸違"},
        {{"る", "って", "った"}, "取作売帰走切知入要減降乗渡残怒"},
    };
    return all;
}

QHash<QString, QString> teTaBaseMap() {
    QHash<QString, QString> bases;
    const auto add = [&](const QString &te, const QString &ta, const QString &verb) {
        for (const char *more : {"", "いる", "いた", "います", "いました", "ください"})
            bases[te + more] = verb;
        bases[ta] = verb;
    };
    add("行って", "行った", "行く");
    add("いって", "いった", "行く");
    add("来て", "来た", "来る");
    add("きて", "きた", "来る");
    add("して", "した", "する");
    for (const auto &[form, stems] : godanVerbs())
        for (const QChar stem : stems) add(stem + form.te, stem + form.ta, stem + form.ending);
    return bases;
}

/// Suffixes of verb and adjective stems.
const QStringList &suffixes() {
    static const QStringList all = QString(
        "ませんでした ましょう ましても ませんで でしょう でした ました ません である だった "
        "だろう でしょ です ます "
        "くなかった くなくて なかった なくては なければ なくて なきゃ ない たかった たくない "
        "たくて "
        "やすい にくい がたい すぎる すぎた たがる がち がる たい たく そう "
        "させられる させられた られない られます られた させない させます させた られる させる "
        "れる せる れた せた "
        "ければ かった くない くて くなる くする てしまう ちゃう じゃう ています ていた ている "
        "ながら つつ "
        "って んで いて した して たら たり ても なら た て なさい ください おる よう ろ")
                                       .split(' ');
    return all;
}

/// Whether the rest of a word without this suffix can be a stem. Short stems must be kanji.
bool canBeStem(QStringView rest, qsizetype suffix) {
    const bool longEnough = rest.size() >= (suffix == 1 ? 3 : 2);
    return (longEnough || rest.size() == 1) && hasKanji(rest);
}

}  // namespace

QList<GodanTeTaEnding> godanTeTaEndings() {
    QList<GodanTeTaEnding> endings;
    for (const GodanVerbs &verbs : godanVerbs()) endings += verbs.ending;
    return endings;
}

std::optional<QString> godanVerb(const QString &stem, const QString &row) {
    static const QString uRow = "うくぐすつぬぶむる";
    const auto kana = stem.isEmpty() ? -1 : row.indexOf(stem.back());
    return kana < 0 ? std::nullopt : std::optional(stem.chopped(1) + uRow[kana]);
}

std::optional<QString> verbOfTeForm(const QString &term) {
    static const QHash<QString, QString> bases = teTaBaseMap();
    const auto found = bases.constFind(nfkc(term));
    return found == bases.cend() ? std::nullopt : std::optional(*found);
}

std::optional<QString> simplerForm(const QString &term) {
    const bool isPolite = term.startsWith(u'お') || term.startsWith(u'ご');
    if (term.size() < (isPolite && hasKanji(term) ? 2 : 3)) return std::nullopt;  // お客
    if (isPolite) return term.sliced(1);
    if (term.endsWith("と") || term.endsWith("に")) return term.chopped(1);
    if (term.endsWith("る")) return godanVerb(term.chopped(1), "えけげせてねべめれ");
    if (term.endsWith("う")) return godanVerb(term.chopped(1), "おこごそとのぼもろ");
    return std::nullopt;
}

QStringList possibleBaseForms(const QString &term) {
    static const QString iRow = "きぎしじちにひびぴみりい", uRow = "くぐすずつぬふぶぷむるう";
    const QString whole = nfkc(term);
    QStringList forms{whole};
    const auto add = [&](const QString &form) {
        if (!forms.contains(form)) forms += form;
    };
    if (const auto verb = verbOfTeForm(whole)) add(*verb);
    if (const auto plain = simplerForm(whole)) add(*plain);
    for (const QString &suffix : suffixes()) {
        if (!whole.endsWith(suffix)) continue;
        const QString stem = whole.chopped(suffix.size());
        if (!canBeStem(stem, suffix.size())) continue;
        for (const char *ending : {"", "る", "い"}) add(stem + ending);
        if (const qsizetype row = iRow.indexOf(stem.back()); row >= 0)
            add(stem.chopped(1) + uRow[row]);
    }
    return forms;
}
