#include "devserver/text/in_kanji.h"
#include "app/core/japanese.h"
#include "devserver/text/language_model.h"
#include "devserver/text/morphemes.h"

namespace dev {

namespace {

constexpr double impossible = -1000;

/// The likeliest way to read a text until the end of a word.
struct Path {
    const ModelWord *word;
    const Path *before;
    double likelihood;
    qsizetype end;
    mutable double rest = impossible;  // the likelihood of what follows
};

/// Finds the likeliest words of a text in kana, whose words don't go on behind the breaks.
class KanaReader {
public:
    KanaReader(const QString &text, const QList<qsizetype> &breaks)
        : text_(text), breaks_(breaks), paths_(text.size() + 1), others_(text.size() + 1) {}
    std::vector<const Path *> read();
    std::vector<Reading> readings() const;

private:
    void readBack();
    void readFrom(qsizetype start);
    void add(qsizetype start, qsizetype end, const ModelWord &word);
    struct Place {
        qsizetype start, end;
        bool isFirst, isWhole;  // of the letters between two breaks
    };
    bool canBe(const Place &place, const ModelWord &word) const;
    double usualAt(const Place &place, const ModelWord &word) const;
    double likelihoodAfter(const Path &path, const Place &place, const ModelWord &word) const;
    std::string writtenIn(const Path &path) const {
        if (!path.word->written.empty()) return path.word->written;
        return text_.sliced(path.before->end, path.end - path.before->end).toStdString();
    }
    bool isEnding(qsizetype start, qsizetype end, bool isFirst) const;
    bool isHeading(qsizetype start, qsizetype end, const ModelWord &word) const;
    bool isInCompany(const Path *last, const ModelWord &word, const std::string &written) const;
    qsizetype breakAfter(qsizetype start) const {
        const auto next = std::ranges::upper_bound(breaks_, start);
        return next == breaks_.end() ? text_.size() : *next;
    }
    bool goesOn(qsizetype end, const QStringList &endings) const {
        return std::ranges::any_of(endings, [&](const QString &ending) {
            return QStringView(text_).sliced(end).startsWith(ending);
        });
    }

    const QString &text_;
    const QList<qsizetype> &breaks_;
    std::vector<std::vector<std::unique_ptr<Path>>> paths_, others_;  // by their end
};

LanguageModel &model() {
    thread_local LanguageModel model;
    return model;
}

/// Logarithms too: how likely at least a counter follows its number, one more digit those of a
/// telephone number, and an ending a stem that the model lacks; and what company and words add.
constexpr double afterNumber = -1, afterDigits = -2, afterStem = -1, inCompany = 3, perWord = -0.15;

bool isAnybody(const ModelWord &word) { return word.kana == "だれ" || word.kana == "なに"; }

static bool endsAdjective(const Path &path) {
    return path.word->written == "い" && path.before->word->endings.contains("けれ");
}

/// Verbs have their endings in kana, nouns have none, ひろいます and やすみます no adjective,
/// おなまえ has a prefix, and counters only sound changed after some numbers, as in さんぼん,
/// いっぽん and １ぽん.
static bool canFollow(const Path &path, const ModelWord &word, QChar lastLetter) {
    static const std::set<std::string> endings{"ま", "ます", "まし", "ませ", "て", "た", "たい"};
    const ModelWord &before = *path.word;
    if (endsAdjective(path) && endings.contains(word.written)) return false;
    const bool isInKana = word.written == word.kana;
    if (!before.endings.isEmpty() && !before.isNumber && !isInKana) return false;
    return !word.isCounter || !word.isChanged ||
        (before.isNumber && QStringView(u"んっ１３６８０").contains(lastLetter));
}

/// Whether words that often stand together are in this sentence, as in はしで　ごはんを　たべる,
/// かみを　さんまい and ながい　かみ.
bool KanaReader::isInCompany(
    const Path *last, const ModelWord &word, const std::string &written) const {
    static const int farthest = 10;
    std::string particle;
    for (int i = 0; i < farthest && last->before; ++i, last = last->before) {
        const ModelWord &other = *last->word;
        if (!other.company.empty() && other.company.contains(written)) return true;
        if (text_[last->before->end] == u'。') return false;
        if (word.company.empty()) continue;
        const std::string noun = writtenIn(*last);
        if (word.company.contains(noun) || word.company.contains(noun + particle)) return true;
        particle = noun;
    }
    return false;
}

/// Whether notes on grammar have this as an ending: ～ておく and てから have no 手, たほうがいい no
/// 他方, and ～し no 市.
bool KanaReader::isEnding(qsizetype start, qsizetype end, bool isFirst) const {
    const QStringView text = QStringView(text_).sliced(start);
    if (start && QStringView(u"～〜").contains(text_[start - 1]))
        return end == start + 1 || QStringView(u"てた").contains(text[0]);
    return isFirst &&
        (text.startsWith(u"たほうが") ||
            (text[0] == u'て' &&
                goesOn(start + 1, {"から", "おく", "みる", "くだ", "はい", "もい"})));
}

/// Whether this isn't another word than textbooks have there: だい5か is 第5課, and れい： an
/// example.
bool KanaReader::isHeading(qsizetype start, qsizetype end, const ModelWord &word) const {
    static const std::map<QStringView, std::string> headings{{u"だい", "第"}, {u"れい", "例"}};
    const auto heading = headings.find(QStringView(text_).sliced(start, end - start));
    return heading == headings.end() || end == text_.size() || word.written == heading->second ||
        !(text_[end].isDigit() || QStringView(u"：）").contains(text_[end]));
}

/// Whether this is the past of a verb, behind which です is wrong: あつかったです is from 暑い, not
/// 扱う.
static bool isPastOfVerb(const Path &path) {
    const std::string &ending = path.word->written;
    return ending == "った" || (ending == "た" && path.before->word->written != "かっ");
}

bool KanaReader::canBe(const Place &place, const ModelWord &word) const {
    const auto &[start, end, isFirst, isWhole] = place;
    if (!word.endings.isEmpty() && (isWhole || !goesOn(end, word.endings))) return false;
    const bool isCounted = word.isCounter && start && text_[start - 1].isDigit();
    if (isFirst && word.isChanged && !isCounted) return false;
    const bool isInKana = word.written.empty() || word.written == word.kana;
    return (isInKana || !isEnding(start, end, isFirst)) &&
        (!isFirst || isHeading(start, end, word));
}

double KanaReader::usualAt(const Place &place, const ModelWord &word) const {
    static const QStringList titles{"さん", "くん", "ちゃん", "さま", "せんせい", "せんぱい",
        "しゃちょう", "ぶちょう", "かちょう"},
        introducing{"です", "："};
    static const double introduced = -1;
    const auto &[start, end, isFirst, isWhole] = place;
    double usual = word.isName && goesOn(end, titles) ? 1 : word.usual;
    if (word.isName && end > start + 2 && goesOn(end, introducing))
        usual = std::max(usual, introduced);
    const bool isLetter = word.isParticle ||
        (end == start + 1 && isHiragana(text_[start]) && word.written == word.kana);
    if (!isLetter || !isFirst) return usual;
    // おちゃを　にはい has 二, and a list 手 in "て hand", but わたし　は a particle. います, いい
    // and あった are words, and おなまえ has a prefix
    const bool isTranslated =
        end < text_.size() && text_[end].isLetter() && !isJapanese(text_[end]);
    const bool beginsWord = word.written == "お" ||
        (word.written == "い" && goesOn(end, {"い", "ま", "な", "た", "て", "る"})) ||
        (word.written == "あ" && goesOn(end, {"った"}));
    return isTranslated || (!isWhole && !beginsWord) ? usual - 2 : usual;
}

double KanaReader::likelihoodAfter(
    const Path &path, const Place &place, const ModelWord &word) const {
    static const QStringList polite{"です"};
    const ModelWord &last = *path.word, *before = path.before ? path.before->word : nullptr;
    const bool isHand =
        word.written == "て" && place.isFirst && place.isWhole && !last.isStem;  // くち　て　あし
    double likelihood = model().likelihood(before, &last, word);
    if (word.isCounter && last.isNumber)
        likelihood = std::max(likelihood, std::min(likelihood + 2, afterNumber));
    if (isHand || (isPastOfVerb(path) && goesOn(place.start, polite))) likelihood -= 5;
    if (place.isFirst && word.isName && last.isName) likelihood += 5;  // さとう　はなこ
    static const QStringList politely{"して", "しま"};
    if (last.written == "お" && !word.isStem && goesOn(place.end, politely))
        likelihood -= 4;  // おまちしております has no 町
    if (!last.id && !last.endings.isEmpty()) likelihood = std::max(likelihood, afterStem);
    if (word.isNumber && last.isNumber && before->isNumber)
        likelihood = std::max(likelihood, afterDigits);
    return likelihood;
}

void KanaReader::add(qsizetype start, qsizetype end, const ModelWord &word) {
    const Place place{.start = start,
        .end = end,
        .isFirst =
            !start || !isJapanese(text_[start - 1]) || std::ranges::binary_search(breaks_, start),
        .isWhole = end == breakAfter(start)};  // かわ　き has no 乾き
    if (!canBe(place, word)) return;
    const double alone = usualAt(place, word) + perWord;
    const std::string written =
        word.written.empty() ? text_.sliced(start, end - start).toStdString() : word.written;
    for (const auto &path : paths_[start]) {
        if (!canFollow(*path, word, start ? text_[start - 1] : QChar())) continue;
        // おさないで has no 幼い
        if (written == "で" && endsAdjective(*path) && !goesOn(end, {"す", "し"})) continue;
        const double together = likelihoodAfter(*path, place, word) +
            inCompany * isInCompany(path.get(), word, written);
        paths_[end].push_back(
            std::make_unique<Path>(&word, path.get(), path->likelihood + alone + together, end));
    }
}

void KanaReader::readFrom(qsizetype start) {
    static const size_t kept = 40;
    static const int mostAlike = 4;
    static const qsizetype longest = 12;
    static const ModelWord unknown{.usual = -8};
    auto &paths = paths_[start];
    if (paths.empty()) return;
    std::ranges::sort(paths, std::greater(), &Path::likelihood);
    // what follows depends on the last two words and, rarely, on the company of others
    std::map<std::pair<const ModelWord *, const ModelWord *>, int> alike;
    std::vector<std::unique_ptr<Path>> best;
    for (auto &path : paths) {
        const ModelWord *last = path->before ? path->before->word : nullptr;
        const bool isKept = best.size() < kept && ++alike[{path->word, last}] <= mostAlike;
        (isKept ? best : others_[start]).push_back(std::move(path));
    }
    paths = std::move(best);
    const qsizetype end = breakAfter(start);
    qsizetype loanword = start;
    while (loanword < end && isKatakana(text_[loanword])) ++loanword;
    add(start, std::max(loanword, start + 1), unknown);
    qsizetype digits = start;
    while (digits < end && text_[digits].isDigit()) ++digits;
    if (digits > start) add(start, digits, model().digits());
    for (qsizetype next = start + 1; next <= std::min(end, start + longest); ++next)
        for (const ModelWord &word : model().words(text_.sliced(start, next - start)))
            add(start, next, word);
}

/// Tells each path how likely the rest of the text is behind it. That depends on its last two
/// words; where no path with both was followed, it is an estimate.
void KanaReader::readBack() {
    for (size_t end = paths_.size(); end-- > 0;) {
        std::map<std::pair<const ModelWord *, const ModelWord *>, double> rests;
        std::map<const ModelWord *, double> restsOfWord;
        double most = impossible;
        const auto raise = [](double &rest, double other) { rest = std::max(rest, other); };
        const auto restOf = [&](const auto &path) -> double & {
            const ModelWord *last = path->before ? path->before->word : nullptr;
            return rests.try_emplace({path->word, last}, impossible).first->second;
        };
        for (const auto &path : paths_[end]) {
            raise(restOf(path), path->rest);
            raise(restsOfWord.try_emplace(path->word, impossible).first->second, path->rest);
            raise(most, path->rest);
        }
        for (const auto &path : others_[end]) {
            const auto rest = rests.find({path->word, path->before->word});
            const auto ofWord = restsOfWord.find(path->word);
            path->rest = rest != rests.end()  ? rest->second
                : ofWord != restsOfWord.end() ? ofWord->second
                                              : most;
        }
        for (const auto &path : paths_[end]) path->rest = restOf(path);
        for (const auto *paths : {&paths_[end], &others_[end]})
            for (const auto &path : *paths)
                if (path->before)
                    raise(path->before->rest,
                        path->likelihood - path->before->likelihood + path->rest);
    }
}

std::vector<Reading> KanaReader::readings() const {
    static const double least = -5;
    const auto likelihood = [](const auto &path) { return path->likelihood + path->rest; };
    const double most = std::ranges::max(paths_.back() | std::views::transform(likelihood));
    std::vector<Reading> readings;
    for (size_t end = 1; end < paths_.size(); ++end) {
        std::map<std::pair<const ModelWord *, qsizetype>, std::pair<double, const Path *>> best;
        for (const auto *paths : {&paths_[end], &others_[end]})
            for (const auto &path : *paths) {
                const double all = likelihood(path) - most;
                if (all < least) continue;
                auto &known = best.try_emplace({path->word, path->before->end}, all, path.get())
                                  .first->second;
                if (known.first < all) known = {all, path.get()};
            }
        for (const auto &[word, found] : best)
            readings.push_back({word.second, qsizetype(end),
                QString::fromStdString(writtenIn(*found.second)), found.first,
                word.first->isParticle, word.first->isRatherInKana, word.first->usual >= 0});
    }
    return readings;
}

std::vector<const Path *> KanaReader::read() {
    paths_[0].push_back(std::make_unique<Path>(&model().start(), nullptr, 0, 0));
    for (qsizetype start = 0; start < text_.size(); ++start) readFrom(start);
    const auto likelihood = [](const auto &path) {
        const ModelWord *last = path->before ? path->before->word : nullptr;
        return path->likelihood + model().likelihood(last, path->word, model().end());
    };
    const auto &best = *std::ranges::max_element(paths_.back(), {}, likelihood);
    for (const auto &path : paths_.back()) path->rest = likelihood(path) - path->likelihood;
    readBack();
    std::vector<const Path *> words;
    for (const Path *path = best.get(); path->before; path = path->before) words.push_back(path);
    std::ranges::reverse(words);
    return words;
}

}  // namespace

bool mayBeNameInKana(const QString &text) {
    return isKana(text) && std::ranges::any_of(model().words(text), &ModelWord::isName);
}

bool isNameInKana(const QString &text) {
    return mayBeNameInKana(text) &&
        std::ranges::all_of(model().words(text), [&](const ModelWord &word) {
            return word.isName || word.written == text.toStdString();
        });
}

/// Aligns what is written alike, such as べ in 食べ.
static void append(UsualText &all, QStringView kana, QStringView written, qsizetype start) {
    const auto same = std::ranges::mismatch(kana, written).in1 - kana.begin();
    qsizetype last = 0;
    while (last < std::min(kana.size(), written.size()) - same &&
        written[written.size() - 1 - last] == kana[kana.size() - 1 - last])
        ++last;
    for (qsizetype i = 0; i < written.size(); ++i) {
        const bool isBefore = i < same, isAfter = i >= written.size() - last;
        const qsizetype begin = isBefore ? i : isAfter ? kana.size() - (written.size() - i) : same;
        all.begins += start + begin;
        all.ends += start + (isBefore || isAfter ? begin + 1 : kana.size() - last);
    }
    all.text += written;
}

/// Whether a word stands behind one that could also be its beginning: き is none of とき in
/// 友達ときた, nor しまった of もうしまった.
static bool followsBeginning(const Path &path) {
    const Path &last = *path.before;
    if (last.word->written == "か" && isAnybody(*last.before->word)) return true;
    if (last.word->written != "と") return last.word->written == "もう";
    return last.before && hasKanji(QString::fromStdString(last.before->word->written).right(1));
}

namespace {

struct Spelling {
    qsizetype start;
    QString original, usual;
    bool isName;
};

}  // namespace

/// Whether it would take a word apart, as 持った does もったいない.
static bool takesApart(const Spelling &word, const Grammar &grammar) {
    const qsizetype end = word.start + word.original.size();
    const auto next = grammar.words.lowerBound(end);
    if (next == grammar.words.begin()) return false;
    const auto whole = std::prev(next);
    return word.start > whole.key() ? word.start < whole.value()
                                    : word.start < whole.key() || end < whole.value();
}

static bool isInKatakana(const QString &word) { return std::ranges::all_of(word, isKatakana); }

/// Whether a phrase tells another word: 足をくじく has no 九時, though 席をはずす has 外す.
static bool isOther(const Spelling &word, const Grammar &grammar) {
    const QString meant = grammar.meant.value(word.start, word.usual);
    return (hasKanji(meant) || meant == word.original) && !meant.startsWith(word.usual);
}

/// Whether a word is written in katakana, and so long that hardly anything else sounds like it.
static bool isLoanword(const QString &word) { return word.size() > 3 && isInKatakana(word); }

/// Leaves words in kana that grammar rules out in kanji: 何してんの has no 支店, which the model
/// takes for likelier than colloquial endings.
static void keepGrammar(std::vector<Spelling> &words, const Grammar &grammar) {
    static const size_t context = 4;
    static const int tooMuch = 5500;
    for (size_t i = 0; i < words.size(); ++i) {
        Spelling &word = words[i];
        if (word.usual == word.original || isLoanword(word.usual)) continue;
        if (takesApart(word, grammar) || isOther(word, grammar)) {
            word.usual = word.original;
            continue;
        }
        const auto cost = [&] {
            QString text;
            for (size_t near = i - std::min(i, context);
                near < std::min(i + context + 1, words.size()); ++near)
                text += words[near].usual;
            return grammar.costOf(text);
        };
        const int inKanji = cost();
        const QString usual = std::exchange(word.usual, word.original);
        if (!grammar.endings.contains(word.start) && inKanji - cost() < tooMuch) word.usual = usual;
    }
}

UsualText inKanji(const QString &text, const QList<qsizetype> &breaks, const Grammar &grammar) {
    QString kana;
    QList<qsizetype> places, ends;  // of the letters between the blanks, and where words end
    for (qsizetype place = 0; place < text.size(); ++place) {
        const bool isBlank = text[place] == u'　';
        if (isBlank || breaks.contains(place)) ends += kana.size();
        if (isBlank) continue;
        kana += text[place];
        places += place;
    }
    UsualText usual;
    qsizetype start = 0, place = 0;
    const auto keep = [&](qsizetype until) {
        for (; place < until; ++place)
            append(usual, QStringView(text).sliced(place, 1), QStringView(text).sliced(place, 1),
                place);
    };
    KanaReader reader(kana, ends);
    std::vector<Spelling> words;
    QList<qsizetype> starts;
    for (const Path *path : reader.read()) {
        if (followsBeginning(*path)) starts += places[path->before->end];
        const QString letters = kana.sliced(path->before->end, path->end - path->before->end);
        const QString spelling = QString::fromStdString(path->word->written);
        // who writes kanji has katakana for loanwords: 膝すりむいた isn't slim
        const bool isKept = spelling.isEmpty() || path->word->isRatherInKana ||
            (hasKanji(text) && isInKatakana(spelling));
        const QString written = isKept ? letters : spelling;
        words.push_back({places[path->before->end], letters, written, path->word->isName});
    }
    keepGrammar(words, grammar);
    usual.readings = reader.readings();
    for (Reading &reading : usual.readings) {
        reading.start = places[reading.start];
        reading.end = places[reading.end - 1] + 1;
    }
    for (const auto &[_, original, written, isName] : words) {
        keep(places[start]);
        if (isName && written != original) usual.names += usual.text.size();
        append(usual, original, written, place);
        start += original.size();
        place += original.size();
    }
    keep(text.size());
    for (const qsizetype place : starts) usual.starts += usual.begins.indexOf(place);
    return usual;
}

}  // namespace dev
