#include "devserver/text/word_finder.h"
#include "app/core/japanese.h"
#include "app/core/sentence_readings.h"
#include "devserver/text/numbers.h"
#include "devserver/text/sentence_morphemes.h"
#include <QRegularExpression>

namespace dev {

/// Whether a morpheme only adds to the words before it, as いる in 食べている, すぎる in 高すぎる
/// and いい in 食べてもいい.
static bool isAdding(const Morpheme &word, const Morpheme *before, const Morpheme *beforeLast) {
    static const QStringList grammar{"助詞", "助動詞"}, connecting{"て", "で", "ちゃ", "じゃ"},
        behindTe{"居る", "有る", "置く", "来る", "行く", "見る", "仕舞う", "呉れる", "上げる",
            "貰う", "頂く", "下さる", "遣る", "参る", "欲しい", "おる", "見せる", "良い"},
        behindAdjectives{"過ぎる", "無い", "為る"};
    const auto isConnected = [&](const Morpheme *one) {
        return one && one->kind == "接続助詞" && connecting.contains(one->lemma);
    };
    if (word.written == "なんか") return before && before->part.endsWith("名詞");  // 私なんか
    if (grammar.contains(word.part) || word.kind == "助動詞語幹") return true;
    if (word.part == "接尾辞") return !hasKanji(word.written);
    if ((word.written == "そう" || word.written == "こう") && isConnected(before)) return true;
    if (word.kind != "非自立可能" || !before) return false;
    if (word.lemma == "有る" && before->written == "は")
        return beforeLast && beforeLast->written == "で";  // ではありません
    const bool isMoving = word.lemma == "行く" || word.lemma == "来る";
    if (isConnected(before))  // but まぶして揚げる
        return behindTe.contains(word.lemma) && (isKana(word.base) || word.base == word.lemma);
    if (word.lemma == "良い") return before->lemma == "も" && isConnected(beforeLast);
    if (before->part == "動詞") return before->form.startsWith("連用形") && !isMoving;  // 飲み行こ
    return (before->part == "形容詞" || before->part == "助動詞" || before->part == "形状詞") &&
        behindAdjectives.contains(word.lemma);
}

/// Nouns that are only grammar behind what describes them: 食べること, 高いもの, 若いうち and
/// 朝のうち.
static bool isFormal(
    const Morpheme &word, const Morpheme *before, const Morpheme *beforeLast = nullptr) {
    static const QStringList formal{"こと", "もの", "もん", "わけ", "ほう", "よう", "とこ",
        "ところ", "とおり", "くらい", "ぐらい", "ほど", "の"},
        places{"うち", "うえ", "上"}, describing{"動詞", "形容詞", "助動詞"};
    if (!before) return false;
    const bool isTime = before->written == "の" && beforeLast &&
        (beforeLast->detail == "副詞可能" || beforeLast->detail == "助数詞可能");
    if (isTime && word.written == "うち") return true;
    const bool isSaid = describing.contains(before->part);
    if (word.written == "通り") return before->part == "動詞" || before->lemma == "た";
    return (isSaid && places.contains(word.written)) ||
        ((isSaid || before->part == "連体詞" || before->written == "の") &&
            formal.contains(word.written));
}

/// Whether a noun or a verb only has particles behind it here, though that may be another word:
/// ことに in することになる, 時には in 困った時には, すると in 右にすると, 従って in 指示に従って,
/// 決まって in 予定が決まって.
static bool isOnlyForm(std::span<const Morpheme> morphemes, const Morpheme *before) {
    static const QStringList often{"為る", "仕舞う"}, nouns{"時", "所"}, cases{"が", "を", "に"},
        ownWords{"思い切る", "思い掛ける"};
    const Morpheme &word = morphemes[0];
    const bool hasParticles = std::ranges::all_of(
        morphemes.subspan(1), [](const Morpheme &one) { return one.part.startsWith("助"); });
    if (!hasParticles || !before || before->part == "補助記号") return false;
    const QString &last = morphemes.back().lemma;
    const bool isForm = ((last == "て" || last == "た") && cases.contains(before->written)) ||
        (last == "ない" && cases.contains(before->written) &&
            hasKanji(word.written));  // 詰まらない, 用が済まない
    if (word.part == "動詞")
        return often.contains(word.lemma) || (isForm && !ownWords.contains(word.lemma));
    if (word.lemma == "主")
        return before->written == "の" || before->part == "連体詞";  // 館の主に会う
    return isFormal(word, before) || (nouns.contains(word.lemma) && !before->part.startsWith("名"));
}

/// Whether a morpheme that adds nothing to the words before it may be looked for.
static bool isWord(const Morpheme &word, const Morpheme *before, const Morpheme *beforeLast) {
    static const QStringList others{"補助記号", "空白", "記号", "接頭辞"},
        grammar{"為る", "致す", "御座る"};
    return !others.contains(word.part) && (word.kind != "数詞" || word.written.endsWith(u'つ')) &&
        !grammar.contains(word.lemma) && !isFormal(word, before, beforeLast);
}

/// The part of speech of some morphemes, as the dictionary's entries are told apart.
static QString partOf(std::span<const Morpheme> word, const Morpheme *before) {
    static const QStringList adverbial{
        "に", "と", "で", "か", "ほど", "やら", "ぞ", "なら", "さえ"};
    const Morpheme &last = word.back();
    if (word.size() > 1 && (last.part == "接尾辞" || last.part == "名詞")) return "名詞";  // 三つ
    const bool isCounted = before && (before->kind == "数詞" || before->lemma == "何");
    if (last.written == "度") return "接尾";  // 170度 are degrees
    if (last.detail == "助数詞" ||
        (isCounted && (last.detail == "助数詞可能" || last.part == "接尾辞")))
        return "助数詞";
    if (last.part == "接尾辞") return "接尾";
    if (last.lemma == "御免") return "感動詞";                // it apologizes
    if (word.front().part.startsWith("助")) return "接続詞";  // だから
    if (last.part.startsWith("助"))                           // 一緒に, すみません
        return adverbial.contains(last.written) ? "副詞" : "感動詞";
    const bool isStem = last.part == "動詞" && last.form.startsWith("連用形");
    if (last.part == "形状詞" || (isStem && word.size() > 1 && word.front().part == "接頭辞"))
        return "名詞";  // お休み
    return last.kind == "副詞可能" || last.detail == "副詞可能" ? QString("副詞") : last.part;
}

/// Whether an honorific or humble phrase begins here, which only tells politely what somebody does:
/// お使いになる, お付けします and ご返信ください. But お願いします and お越しください.
static bool isPolite(std::span<const Morpheme> morphemes) {
    static const QStringList prefixes{"お", "ご", "御"}, asking{"下さる", "頂く"},
        endings{"為る", "出来る", "です"}, ownWords{"越す", "出でる", "願う", "馳走"};
    if (morphemes.size() < 3 || !prefixes.contains(morphemes[0].written)) return false;
    const Morpheme &next = morphemes[2];
    if (asking.contains(next.lemma) ||
        (next.written == "に" && morphemes.size() > 3 && morphemes[3].lemma == "成る"))
        return !ownWords.contains(morphemes[1].lemma) && termAt(morphemes).size < 4;
    const bool isAsked = next.written == "です" && morphemes[1].part == "動詞" &&
        morphemes.size() > 3 && morphemes[3].written == "か";  // お持ちですか
    const bool isVerb = morphemes[1].part == "動詞" && next.lemma == "為る" &&
        !ownWords.contains(morphemes[1].lemma);  // お通しする has no appetizer
    return isAsked || (endings.contains(next.lemma) && (isVerb || termAt(morphemes).size < 2));
}

/// The thing of which somebody says something, as 電気 in 電気をつける and 電気つけて.
static QString thingBefore(std::span<const Morpheme> before) {
    static const size_t farthest = 4;
    for (const Morpheme &word : before | std::views::reverse | std::views::take(farthest)) {
        if (word.part == "名詞" && word.detail != "副詞可能") return word.base;
        if (word.part == "動詞" || word.part == "補助記号") break;
    }
    return {};
}

/// Whether what may be grammar behind a particle is a verb here: 机において, 駅につき and
/// ついている.
static bool isVerbOf(const QString &thing, std::span<const Morpheme> words) {
    static const QStringList helping{"居る", "おる", "行く", "来る", "下さる", "呉れる"};
    const Morpheme &verb = words[0];
    if (verb.part != "動詞") return false;
    if (verb.base == "おく" || verb.written == "つき") return saidOf(thing, verb.baseReading).size;
    return words.size() > 2 && words[1].written == "て" && helping.contains(words[2].lemma);
}

namespace {

class WordFinder {
public:
    WordFinder(const QString &text, std::vector<Morpheme> morphemes,
        const QMap<qsizetype, Morpheme> &heard)
        : morphemes_(std::move(morphemes)), said_(sentenceReadings(text)), heard_(heard) {}
    std::vector<FoundWord> words();

private:
    const Morpheme *at(size_t i) const { return i < morphemes_.size() ? &morphemes_[i] : nullptr; }
    const Morpheme *before(size_t i, int count = 1) const;
    Term wordAt(size_t i) const;
    Term listedAt(size_t i) const;
    Term verbMeantAt(size_t i, const QString &thing) const;
    Term heardAt(const Morpheme &word) const;
    void passPoliteness(size_t verb);
    FoundWord found(size_t i, Term term) const;
    void readInSentence(Term &term, const Morpheme &word) const;

    std::vector<Morpheme> morphemes_;
    QMap<qsizetype, SentenceReading> said_;
    const QMap<qsizetype, Morpheme> &heard_;
};

/// The last morpheme before this one, or the last but one, without blanks.
const Morpheme *WordFinder::before(size_t i, int count) const {
    while (i-- > 0)
        if (morphemes_[i].part != "空白" && !--count) return &morphemes_[i];
    return nullptr;
}

void WordFinder::readInSentence(Term &term, const Morpheme &word) const {
    const SentenceReading told = said_.value(word.start);
    if (word.isInKana || told.reading.isEmpty() || word.lemma == "来る" ||
        !term.term.startsWith(told.text))
        return;
    const QString rest = term.term.sliced(told.text.size());
    if (!isKana(rest)) return;
    const Morpheme *next = at(size_t(&word - morphemes_.data()) + 1);
    const bool isDay = rest.isEmpty() && told.reading == readingOfWeekday(told.text) &&
        !(next && next->written == "の");  // 金の指輪
    if (isDay) term.usual = term.term += "曜日";
    term.reading = told.reading + (isDay ? "ようび" : kataToHira(rest));
    if (term.reading == "はいれる") term = {"入る", "はいる", term.size, "入る"};
    if (!word.form.endsWith("促音便")) return;
    for (const QChar ending : u"るうつ")  // 通って is とおって from 通る, or かよって from 通う
        if (const Term verb = termAt(morphemesOf(told.text + ending));
            verb.reading == told.reading + ending)
            term = {verb.term, verb.reading, term.size, verb.usual};
}

/// The verb or adjective that somebody means who says it of this thing: 着る in 着物をきた, not
/// 来る, and 敷く in 布団をしいた, not する.
Term WordFinder::verbMeantAt(size_t i, const QString &thing) const {
    const Morpheme &word = morphemes_[i];
    if ((word.part != "動詞" && word.part != "形容詞") || hasKanji(word.written)) return {};
    // 地震があった isn't from 遭う, but 地震にあった is
    static const QStringList saidOfAll{"有る", "来る"}, cases{"に", "を", "と"};
    const Morpheme *particle = before(i);
    if (saidOfAll.contains(word.lemma) && !(particle && cases.contains(particle->written)))
        return {};
    const QString stem = word.reading.chopped(1);
    const bool isBeforePolite = at(i + 1) && at(i + 1)->lemma == "ます";
    // かっ is from 買う, 勝つ or 刈る, よん from 読む or 呼ぶ, and かい from 書く or 嗅ぐ
    static const QMap<QChar, QString> endings{
        {u'っ', "うつる"}, {u'ん', "むぶぬ"}, {u'い', "くぐ"}};
    QStringList readings{word.baseReading};
    if (word.written != word.base) readings += {word.reading + "る", stem};  // 店がしまった
    if (word.written != word.base && !isBeforePolite)
        for (const QChar ending : endings.value(word.reading.back())) readings += stem + ending;
    for (const QString &reading : readings)
        if (const Term meant = saidOf(thing, reading); meant.size) return meant;
    return {};
}

/// 住む in 大阪にすんでいます, where MeCab has 済む.
Term WordFinder::heardAt(const Morpheme &word) const {
    const Morpheme heard = heard_.value(word.start);
    const bool isOther = heard.part == word.part && heard.reading == kataToHira(word.written) &&
        heard.lemma != word.lemma;
    return isOther ? termAt({&heard, 1}) : Term();
}

/// The longest term of the lexicon that begins here, or only its first word where the others belong
/// to what follows.
Term WordFinder::listedAt(size_t i) const {
    const Morpheme &word = morphemes_[i];
    const auto rest = std::span(morphemes_).subspan(i);
    const Term term = termAt(rest);
    if (term.size < 2) return term;
    // 喜んでいる and 喜んでくれた have the verb, not "with pleasure"
    const Morpheme *te = at(i + 1), *next = at(i + 2);
    const bool isVerb = term.size == 2 && next && te->kind == "接続助詞" && word.part == "動詞" &&
        isAdding(*next, te, &word);
    const Morpheme *counter = at(i + term.size);  // 今一時 has no いまいち
    const bool isTime = word.detail == "副詞可能" && rest[term.size - 1].kind == "数詞" &&
        counter && counter->detail == "助数詞可能";
    const bool isCounter = i && at(i - 1)->kind == "数詞" && word.detail == "助数詞可能" &&
        te->part == "助詞";                                              // 10分だけ has no 分だけ
    const bool isDenied = word.part == "動詞" && te->lemma == "ない" &&  // 夢がかなわない
        saidOf(thingBefore(std::span(morphemes_).first(i)), word.baseReading).size;
    const bool isOneWord =
        isVerb || isTime || isCounter || isDenied || isOnlyForm(rest.first(term.size), before(i));
    return isOneWord ? termAt(rest.first(1)) : term;
}

/// A word that the lexicon lacks: what begins in 消えかける, or else as MeCab has it, but 樽 is no
/// そん.
static Term unlisted(const Morpheme &word) {
    static const QRegularExpression beginning("(?<=.)(?:かけ|掛け)る$");
    const qsizetype end = word.part == "動詞" ? word.base.indexOf(beginning) : -1;
    const Term begun = end > 0 ? termAt(morphemesOf(word.base.first(end) + "ます")) : Term();
    if (begun.size == 1) return begun;
    const bool isNoun =
        word.kind == "普通名詞" && word.detail == "一般" && !word.baseReading.isEmpty();
    return {word.base, isNoun ? usualReading(word.base, word.baseReading) : word.baseReading, 1,
        word.base};
}

Term WordFinder::wordAt(size_t i) const {
    const Morpheme &word = morphemes_[i], *last = before(i), *beforeLast = before(i, 2);
    const bool isWithin = last && QStringView(u"．～〜").contains(last->written);
    const Morpheme *number = isWithin ? beforeLast : last;
    if (word.kind == "数詞" && number && number->kind == "数詞")
        return {};  // 十一時, 1.5日 and 2～3日
    const Term term = listedAt(i);
    const QString thing = thingBefore(std::span(morphemes_).first(i));
    const bool isAdded = isAdding(word, last, beforeLast);
    if (term.size > 1) {
        // 机において and 指示に対してください are no grammar
        const bool isGrammar = term.term.isEmpty();
        if (isGrammar && isVerbOf(thing, std::span(morphemes_).subspan(i + 1))) return {};
        // だから and でも only are words where a sentence begins
        const bool isFirst = !at(i - 1) || at(i - 1)->part == "補助記号",
                   isGoingOn = word.part.startsWith("助") ||
            (isAdded && term.reading.size() < 5 && word.part != "接尾辞");
        if (isGrammar || isFirst || !isGoingOn) return term;
    }
    if (isAdded) return {};
    if (const Term meant = verbMeantAt(i, thing); meant.size) return meant;
    if (!isWord(word, last, beforeLast)) return {};
    // MeCab takes English for loanwords: パーソン in person
    if (std::ranges::none_of(word.written, isJapanese) && term.term != word.written) return {};
    if (const Term heard = heardAt(word); heard.size && term.size < 2) return heard;
    return term.size ? term : unlisted(word);
}

/// Whether there is only the beginning of a word, as somebody stammers: き、君は, or as a sign is
/// misread: 暗 for 暗い.
static bool isCut(const Morpheme &word, const Morpheme *next, const QString &term) {
    if (next && next->part != "補助記号") return false;
    if (isKana(word.written)) return next && next->kind == "読点" && word.written.size() == 1;
    return hasKanji(word.written.right(1)) && term.startsWith(word.written) &&
        term.size() > word.written.size() && isKana(term.sliced(word.written.size()));
}

/// How a word is read as it is written here, with the reading of its base form: 降っ is ふっ.
static QString readingAs(const QString &written, const Term &term) {
    const auto same = std::ranges::mismatch(written, term.term).in1 - written.begin();
    const QString ending = term.term.sliced(same), here = written.sliced(same);
    if (!isKana(ending) || !isKana(here) || !kataToHira(term.reading).endsWith(kataToHira(ending)))
        return {};
    return term.reading.chopped(ending.size()) + kataToHira(here);
}

/// お腹空いた is read like お腹が空いた.
static Term withoutParticle(Term phrase, const QString &written) {
    static const QRegularExpression particle("(?<=.)[をが](?=.)");
    const auto match = particle.match(phrase.term);
    if (!match.hasMatch() || written.contains(particle)) return phrase;
    phrase.term.remove(match.capturedStart(), 1);
    phrase.reading.remove(phrase.reading.lastIndexOf(match.captured()), 1);
    return phrase;
}

/// になる, してください and the like only say politely what the verb tells.
void WordFinder::passPoliteness(size_t verb) {
    static const QStringList polite{"に", "成る", "為る", "下さる", "頂く", "出来る"};
    morphemes_[verb] = asVerb(morphemes_[verb]);
    morphemes_[verb].form.clear();  // 持ち in お持ちですか is no noun
    for (Morpheme &rest : morphemes_ | std::views::drop(verb + 1) | std::views::take(2))
        if (polite.contains(rest.lemma)) rest.part = "助動詞";
}

/// The term that begins at this morpheme, as the sentence has it.
FoundWord WordFinder::found(size_t i, Term term) const {
    const Morpheme &word = morphemes_[i];
    const auto parts = std::span(morphemes_).subspan(i, term.size);
    const Morpheme &last = parts.back();
    const QString part = partOf(parts, at(i - 1));
    if (part == "助数詞") term.reading = readingOfCounter(term.term, term.reading);
    else readInSentence(term, word);
    const bool isAlone = morphemes_.size() == 1 && word.form.isEmpty() && !word.isInKana;
    const QString usual = isAlone ? usualReading(term.term) : QString();
    // 泉 is a word, but 上野 [うえの] isn't こうずけ
    const bool isCommonNoun =
        isAlone && (usual.isEmpty() || usual == word.reading || term.term.size() == 1);
    if (!usual.isEmpty()) term.reading = usual;  // 米 alone isn't America
    QString written, reading;
    for (const Morpheme &morpheme : parts) {
        written += morpheme.written;
        reading += morpheme.reading;
    }
    // but their sound changes behind others, as in 三本 and 風邪気味, and of 来る in 来た
    const bool isChanged =
        part == "助数詞" || part == "接尾" || last.inflection.startsWith("カ行変格");
    if (const QString same = readingAs(written, withoutParticle(term, written));
        !isChanged && !same.isEmpty())
        reading = same;
    const bool isName = word.kind == "固有名詞" && term.size == 1 && !term.term.endsWith("曜日") &&
        !isCommonNoun && (word.detail == "人名" || !termAt({&word, 1}).size);
    return {term, part, reading, word.start, last.start + last.written.size(), isName};
}

std::vector<FoundWord> WordFinder::words() {
    std::vector<FoundWord> words;
    for (size_t i = 0, next = 0; i < morphemes_.size(); i = next) {
        next = i + 1;
        if (isPolite(std::span(morphemes_).subspan(i))) {
            passPoliteness(next);
            continue;
        }
        const Term term = wordAt(i);
        if (isCut(morphemes_[i], at(next), term.term)) continue;
        next = i + std::max<size_t>(term.size, 1);
        if (term.term.isEmpty() || (term.term.size() == 1 && isKana(term.term))) continue;
        const FoundWord word = found(i, term);
        // て of どうやって is a part of the word, so that 行く behind it is another one
        if (term.size > 1) morphemes_[next - 1].kind.clear();
        const bool isRepeated = !words.empty() && words.back().end == word.start &&
            words.back().term.term == word.term.term && words.back().reading == word.reading;
        if (isRepeated) {  // 行く行く！
            words.back().end = word.end;
            words.back().reading += word.reading;
        } else words.push_back(word);
    }
    return words;
}

}  // namespace

std::vector<FoundWord> wordsOfSentence(
    const QString &text, std::vector<Morpheme> morphemes, const QMap<qsizetype, Morpheme> &heard) {
    return WordFinder(text, std::move(morphemes), heard).words();
}

}  // namespace dev
