#include "devserver/text/dictionary_forms.h"
#include "app/core/japanese.h"
#include <QStringList>

namespace dev {

namespace {

/// What words end in before others, and without anything behind them.
enum Form { Plain, Polite, Negative, Passive, Causative, Te, Conditional, Able, Planned, Alone };

struct Inflection {
    QString kind;  // as the dictionary calls it
    QStringList forms;
};

/// "-" is nothing, and "x" a form that doesn't exist.
std::vector<Inflection> readInflections() {
    static const QString rows = R"(v5u う い わ わ わ って え え お え
v5k く き か か か いて け け こ け
v5k-s く き か か か って け け こ け
v5g ぐ ぎ が が が いで げ げ ご げ
v5s す し さ さ さ して せ せ そ せ
v5t つ ち た た た って て て と て
v5n ぬ に な な な んで ね ね の ね
v5b ぶ び ば ば ば んで べ べ ぼ べ
v5m む み ま ま ま んで め め も め
v5r る り ら ら ら って れ れ ろ れ
v5r る x ん x x x x x x x
v5r-i る り x x x って れ x ろ x
v5aru る い ら ら ら って れ れ ろ い
v1 る - - ら さ て れ れ よ ろ
v1 る x x x x x x x x よ
vk くる き こ こら こさ きて くれ これ こよ こい
vk る - - ら さ て れ れ よ い
vs-[is] する し し さ さ して すれ x しよ しろ
vs - し し さ さ して すれ x しよ する
adj-i い - く x x くて けれ x x く
adj-i い x x x x かって x x x さ)";
    std::vector<Inflection> all;
    for (const QString &row : rows.split('\n')) {
        QStringList forms = row.split(' ');
        const QString kind = forms.takeFirst();
        all.push_back({kind, forms.replaceInStrings("-", "")});
    }
    return all;
}

struct Endings {
    Form behind;
    QString kind;  // if they inflect themselves, as たい in 食べたかった
    QStringList texts;
    int count = 1;  // more for what is often a word of its own, such as 食べ方
};

const std::vector<Endings> endings{
    {Plain, "", {"な"}},
    {Polite, "",
        {"ます", "ました", "ません", "ませんでした", "ましょう", "ながら", "なさい", "そう"}},
    {Polite, "", {"すぎ", "過ぎ", "方"}, 3},
    {Polite, "adj-i", {"たい", "やすい", "にくい", "づらい"}},
    {Polite, "v1", {"すぎる", "過ぎる", "はじめる", "始める", "つづける", "続ける"}},
    {Polite, "v5r", {"たがる", "おわる", "終わる"}},
    {Negative, "", {"ず", "ずに", "ん", "ないで", "ねえ", "なきゃ", "なくちゃ"}},
    {Negative, "adj-i", {"ない"}},
    {Passive, "v1", {"れる"}},
    {Causative, "v1", {"せる"}},
    {Te, "",
        {"て", "てください", "ては", "ちゃ", "ちゃだめ", "ても", "てから", "た", "たら", "たり",
            "たばかり", "たって"}},
    {Te, "v1", {"ている", "てる", "てみる", "てくれる", "てあげる", "てはいける", "ちゃいける"}},
    {Te, "adj-i", {"ていい", "てもいい", "てほしい"}},
    {Te, "v5u", {"てしまう", "ちゃう", "てもらう"}},
    {Te, "v5k", {"ていただく", "ておく", "とく"}},
    {Te, "v5k-s", {"ていく"}},
    {Te, "v5r", {"てやる"}},
    {Te, "v5r-i", {"てある"}},
    {Te, "vk", {"てくる"}},
    {Conditional, "", {"ば"}},
    {Conditional, "v1", {"ばいける"}},
    {Conditional, "v5r", {"ばなる"}},
    {Able, "v1", {"る"}},
    {Planned, "", {"う", ""}},
    {Planned, "vs-[is]", {"うとする"}},
    {Alone, "", {""}},
    {Alone, "v5r", {"なる"}},
};

/// 読んで and たら are 読んだら.
QString joined(const QString &form, Form kind, QString ending) {
    static const QString plain = "てたちと", voiced = "でだじど";
    if (kind != Te) return form + ending;
    if (form.endsWith(u'で')) ending[0] = voiced[plain.indexOf(ending[0])];
    return form.chopped(1) + ending;
}

class Forms {
public:
    explicit Forms(const QString &text);
    std::vector<Json> found() const;

private:
    struct Word {
        QString text, kind;  // any if it is empty
        int endings;         // which the text has behind it
    };
    void addBasesOf(const Word &word);
    void add(const Word &word);

    std::vector<Word> words_;
};

Forms::Forms(const QString &text) : words_{{text, "", 0}} {
    static const QStringList behindAll{"に", "だ", "だった", "でした", "じゃない", "か", "よ", "ね",
        "の", "と", "は", "が", "を", "へ", "から", "まで", "ん", "んだ", "らしい", "かも", "はず",
        "つもり"};
    for (const QString &end : behindAll)
        if (text.endsWith(end)) add({text.chopped(end.size()), "", 2});
    if (text.endsWith("な")) add({text.chopped(1), "adj-na", 2});
    for (size_t i = 0; i < words_.size(); ++i) addBasesOf(Word(words_[i]));
}

void Forms::addBasesOf(const Word &word) {
    static const std::vector<Inflection> inflections = readInflections();
    for (const auto &[behind, endingKind, texts, count] : endings) {
        if (!word.kind.isEmpty() && word.kind != endingKind) continue;
        for (const QString &ending : texts)
            for (const auto &[kind, forms] : inflections) {
                const QString end = joined(forms[behind], behind, ending);
                if (end == "さん") continue;  // おとさん is a person, and not from 落とす
                if (forms[behind] != "x" && word.text.endsWith(end))
                    add({word.text.chopped(end.size()) + forms[Plain], kind, word.endings + count});
            }
    }
}

void Forms::add(const Word &word) {
    const auto isSame = [&](const Word &other) {
        return other.text == word.text && other.kind == word.kind;
    };
    if (!word.text.isEmpty() && std::ranges::none_of(words_, isSame)) words_.push_back(word);
}

std::vector<Json> Forms::found() const {
    std::vector<Json> found;
    for (const auto &[text, kind, endings] : words_ | std::views::drop(1))
        found.push_back({{"base", text.toStdString()}, {"katakana", hiraToKata(text).toStdString()},
            {"endings", endings},
            {"kind", kind.isEmpty() ? "*" : "*[(,]" + kind.toStdString() + "[,)]*"}});
    return found;
}

}  // namespace

std::vector<Json> dictionaryFormsOf(const std::string &text) {
    return Forms(QString::fromStdString(text)).found();
}

}  // namespace dev
