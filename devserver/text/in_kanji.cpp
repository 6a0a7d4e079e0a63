#include "devserver/text/in_kanji.h"
#include "app/core/japanese.h"
#include "devserver/core/edict.h"
#include "devserver/text/language_model.h"
#include "devserver/text/tagger.h"
#include <QRegularExpression>
#include <map>
#include <set>
#include <unordered_map>

namespace dev {

namespace {

/// A word as sounds.py lists it.
struct Word {
    QString written, stem;
    std::vector<unsigned> tokens;
    QSet<QString> company;  // what it often stands with: 橋 for 渡る, 上に for 置く
    bool isName = false, isParticle = false;
    bool isHelper = false;  // may be grammar behind others, such as いる
    QString form;
    bool isStem = false;            // something must follow, such as 買わ
    bool isPast = false;            // て, た and the like, before which 買い is 買っ
    std::optional<int> level = {};  // how well learners know it; grammar has none
    int lexeme = 0;                 // all spellings of one word have the same
    bool isSeldomInKana = false;
};

/// The likeliest way to read a text until the end of a word. MeCab's costs are the lower, the
/// likelier it is.
struct Path {
    const MeCab::Node *node;
    const Word *word;
    const Path *before;
    double cost;
    unsigned beforeLast, last;  // tokens, on which the next one depends
    bool hasWord = false;       // whether its clause isn't only grammar
};

/// Finds the likeliest words of a text in kana by MeCab's grammar and by how often they follow each
/// other.
class KanaReader {
public:
    explicit KanaReader(const QString &kana, const QList<qsizetype> &breaks = {});
    std::vector<const MeCab::Node *> read();
    bool isSure(const std::vector<const MeCab::Node *> &words, size_t i) const;
    bool isName();

private:
    void extend(const MeCab::Node &node);
    Path extended(const Path &path, const MeCab::Path &link, const Word &word) const;
    std::vector<const MeCab::Node *> homonymsOf(const MeCab::Node &word) const;
    void preferKnown(std::vector<const MeCab::Node *> &words);
    void preferLikelier(std::vector<const MeCab::Node *> &words) const;
    bool mayBeOneWord(const std::vector<const MeCab::Node *> &words, size_t i) const;
    double costOf(const std::vector<const MeCab::Node *> &words, size_t place,
        const MeCab::Node *word, size_t count = 1) const;

    QByteArray text_;
    QList<qsizetype> breaks_;
    std::vector<std::unique_ptr<Path>> all_;
    std::unordered_map<const MeCab::Node *, std::vector<const Path *>> paths_;
    std::set<const MeCab::Node *> alone_;  // words without others in their clause
    std::vector<double> least_;            // the lowest cost until each place
};

MeCab::Lattice &lattice() {
    thread_local const std::unique_ptr<MeCab::Lattice> lattice(MeCab::createLattice());
    return *lattice;
}

/// Those that MeCab lacks, such as loanwords, stay as they are.
const Word &wordOf(const MeCab::Node &node) {
    thread_local std::unordered_map<const char *, Word> words;
    thread_local std::unordered_map<std::string, Word> unknown;
    if (node.stat == MECAB_UNK_NODE) {
        const std::string text(node.surface, node.length);
        return unknown
            .try_emplace(
                text, QString::fromStdString(text), QString::fromStdString(text), std::vector{0U})
            .first->second;
    }
    const auto [place, isNew] = words.try_emplace(node.feature);
    Word &word = place->second;
    if (!isNew || node.stat != MECAB_NOR_NODE) return word;
    static const QRegularExpression stem("未然形|語幹|連用形-(.音便|省略)"),
        past("^(?:て|た[らり]?|[てち][るたゃま].*)$");
    const QStringList row = QString::fromUtf8(node.feature).split(','),
                      company = row[3].split(' ', Qt::SkipEmptyParts);
    word = {.written = row[0],
        .stem = row[2],
        .company = {company.begin(), company.end()},
        .isName = row[4] == "name",
        .isParticle = row[4] == "particle",
        .isHelper = row[4] == "helper",
        .form = row[5],
        .isStem = row[5].contains(stem),
        .isPast = past.match(row[0]).hasMatch(),
        .lexeme = row[7].toInt(),
        .isSeldomInKana = row[8] == "kanji"};
    if (!row[6].isEmpty()) word.level = row[6].toInt();
    for (const QString &token : row[1].split(' ')) word.tokens.push_back(token.toUInt());
    return word;
}

/// Whether something before a word often stands with it. Nobody reads 本の, but 本を and 本も.
bool isCompanion(const Word &word, const QString &other, const Word &next) {
    static const QStringList others{"に", "で", "の", "へ", "から", "まで"};
    if (word.company.isEmpty()) return false;
    if (next.level || others.contains(next.written))
        return word.company.contains(other + next.written) || word.company.contains(other + u'~');
    return word.company.contains(other) ||
        (next.written.isEmpty() && word.company.contains(other + u'に'));  // お風呂はいる
}

/// How many words before it often stand with this one, as in はしで　ごはんを　たべる and
/// ながい　かみ. Each counts once: にほんごの　ほんを　よむ has no 二本.
int companionsOf(const Word &word, const Path *last) {
    static const int farthest = 10;
    static const Word none;
    const Word *next = &none;
    QStringList companions;
    for (int i = 0; i < farthest && last->before; ++i, last = last->before) {
        const Word &other = *last->word;
        if (other.written == "。") break;
        if ((other.company.contains(word.stem) || isCompanion(word, other.stem, *next)) &&
            !companions.contains(other.stem))
            companions += other.stem;
        next = &other;
    }
    return int(companions.size());
}

/// Also of the text: MeCab's last node has no word.
bool isEndOfClause(const Word &word) {
    static const QString marks = "、。！？「」（）：…";
    return marks.contains(word.written);
}

KanaReader::KanaReader(const QString &kana, const QList<qsizetype> &breaks)
    : text_(kana.toUtf8()), least_(text_.size() + 1, std::numeric_limits<double>::max()) {
    thread_local const auto tagger = createTagger({"-d", dictionaryFile("sounds")});
    if (!tagger) throw std::runtime_error("No dictionary of sounds");
    lattice().set_request_type(MECAB_NBEST);
    lattice().set_sentence(text_.data(), text_.size());
    for (const qsizetype place : breaks) breaks_ += kana.first(place).toUtf8().size();
    for (const qsizetype place : breaks_)
        lattice().set_boundary_constraint(place, MECAB_TOKEN_BOUNDARY);
    tagger->parse(&lattice());
}

const double cutOff = 10000,  // of a stem
    nearly = 3500;            // how much dearer a word may be that is as likely

/// What it costs that a clause ends behind this word.
double costOfEnd(const Path &last, bool hasMark) {
    static const double onlyGrammar = 3000, cry = -2800;
    const bool isLetter =
        last.node->length == 3 && (!last.before || isEndOfClause(*last.before->word));
    return cutOff * last.word->isStem + onlyGrammar * (!last.hasWord && !isLetter) +
        cry * (hasMark && last.word->form == "cry");  // ふむ、 isn't from 踏む
}

Path KanaReader::extended(const Path &path, const MeCab::Path &link, const Word &word) const {
    static const double perToken = 1000, inCompany = 6500,
                        perLevel[] = {700, 700, 700, 300, 0, 0};  // 昨日 is likelier than 機能
    Path longer{link.rnode, &word, &path, path.cost + link.cost, path.beforeLast, path.last};
    for (const unsigned token : word.tokens) {
        longer.cost -= perToken * likelihood(longer.beforeLast, longer.last, token);
        longer.beforeLast = std::exchange(longer.last, token);
    }
    longer.cost -= inCompany * companionsOf(word, &path);
    if (word.level && word.form != "cry") longer.cost += perLevel[*word.level];
    const qsizetype start = link.rnode->surface - text_.data(), end = start + link.rnode->length;
    if (isEndOfClause(word)) longer.cost += costOfEnd(path, !word.written.isEmpty());
    else longer.hasWord = path.hasWord || word.level;
    if (word.isStem && breaks_.contains(end)) longer.cost += cutOff;  // かわ　き has no 買わ
    if (word.level && path.word->isParticle && !breaks_.contains(start) &&
        breaks_.contains(start - path.node->length))
        longer.cost += cutOff;  // あさ　はしる has no は
    if (word.isPast && path.word->form == "連用形-五段") longer.cost += cutOff;  // no 買いて
    return longer;
}

void KanaReader::extend(const MeCab::Node &node) {
    static const size_t kept = 16;
    static const int mostAlike = 8;
    static const double tooMuch = 7000;
    const qsizetype start = node.surface - text_.data();
    std::vector<Path> paths;
    for (const MeCab::Path *link = node.lpath; link; link = link->lnext)
        for (const Path *path : paths_[link->lnode])
            if (path->cost < least_[start] + tooMuch)
                paths.push_back(extended(*path, *link, wordOf(node)));
    std::ranges::sort(paths, {}, &Path::cost);
    auto &best = paths_[&node];
    std::map<std::pair<unsigned, unsigned>, int> alike;
    for (const Path &path : paths) {
        // what follows depends on the last two tokens and, rarely, on the company of others
        if (++alike[{path.beforeLast, path.last}] > mostAlike) continue;
        all_.push_back(std::make_unique<Path>(path));
        best.push_back(all_.back().get());
        if (best.size() == kept) break;
    }
    if (!best.empty()) {
        double &least = least_[start + node.length];
        least = std::min(least, best[0]->cost);
    }
}

std::vector<const MeCab::Node *> KanaReader::read() {
    static const Word none;
    all_.push_back(
        std::make_unique<Path>(lattice().bos_node(), &none, nullptr, 0, 0, sentenceStart()));
    least_[0] = 0;
    paths_[lattice().bos_node()] = {all_[0].get()};
    for (qsizetype place = 0; place < text_.size(); ++place)
        for (const auto *node = lattice().begin_nodes(place); node; node = node->bnext)
            extend(*node);
    extend(*lattice().eos_node());
    std::vector<const MeCab::Node *> words;
    for (const Path *path = paths_[lattice().eos_node()].at(0); path->before; path = path->before)
        words.push_back(path->node);
    std::ranges::reverse(words);
    preferLikelier(words);
    preferKnown(words);
    return words;
}

/// Whether it isn't only another spelling, such as 子ども of 子供.
bool isOther(const Word &word, const Word &other) {
    if (word.written == other.written) return false;
    return word.lexeme && other.lexeme ? word.lexeme != other.lexeme : word.stem != other.stem;
}

/// The words that sound like this one.
std::vector<const MeCab::Node *> KanaReader::homonymsOf(const MeCab::Node &word) const {
    std::vector<const MeCab::Node *> found;
    const auto *other = lattice().begin_nodes(word.surface - text_.data());
    for (; other; other = other->bnext)
        if (other->length == word.length && isOther(wordOf(word), wordOf(*other)))
            found.push_back(other);
    return found;
}

/// Finds what seemed unlikely until a later word explained it: 歯 of はを　みがく.
void KanaReader::preferLikelier(std::vector<const MeCab::Node *> &words) const {
    for (size_t i = 0; i + 1 < words.size(); ++i) {
        double least = 0;
        for (const auto *other : homonymsOf(*words[i])) {
            if (!least) least = costOf(words, i, words[i]);
            const double cost = costOf(words, i, other);
            if (cost < least) {
                words[i] = other;
                least = cost;
            }
        }
    }
}

/// Whether the same can follow both, if anything does: つる is 釣る or 鶴.
bool isAlike(const Word &word, const Word &other, bool isLast) {
    static const QStringList whole{"", "終止形-一般"};
    return word.form == other.form ||
        (isLast && whole.contains(word.form) && whole.contains(other.form));
}

/// A word without others beside it is the one that learners know best: 地震 rather than 自身.
void KanaReader::preferKnown(std::vector<const MeCab::Node *> &words) {
    static const double tooMuch = 5500;
    static const int easy = 4;  // 泣く is as well known as 鳴く
    size_t only = 0;
    int count = 0;
    for (size_t i = 0; i < words.size(); ++i) {
        const Word &word = wordOf(*words[i]);
        if (word.level && !(word.isHelper && count)) {
            only = i;
            ++count;
        }
        if (!isEndOfClause(word)) continue;
        if (std::exchange(count, 0) != 1) continue;
        const MeCab::Node *best = words[only];
        const double most = costOf(words, only, best) + tooMuch;
        for (const auto *other : homonymsOf(*best)) {
            if (!isAlike(wordOf(*other), wordOf(*words[only]), only + 1 == i)) continue;
            const int level = std::min(wordOf(*other).level.value_or(0), easy),
                      known = std::min(wordOf(*best).level.value_or(0), easy);
            const double least = level > known ? most : costOf(words, only, best);
            if (level >= known && costOf(words, only, other) < least) best = other;
        }
        words[only] = best;
        alone_.insert(words[only]);
    }
}

/// Of this word in the place of others, and of those around it, which depend on it.
double KanaReader::costOf(const std::vector<const MeCab::Node *> &words, size_t place,
    const MeCab::Node *word, size_t count) const {
    static const size_t around = 12;
    const size_t first = place - std::min(place, around),
                 end = std::min(words.size(), place + around + 1);
    std::vector<Path> paths;
    paths.reserve(2 * around + 2);
    paths.push_back(*all_[0]);
    if (first) paths[0].node = words[first - 1];
    for (size_t i = first; i < end; i += i == place ? count : 1) {
        const MeCab::Node *node = i == place ? word : words[i];
        const MeCab::Path *link = node->lpath;
        while (link && link->lnode != paths.back().node) link = link->lnext;
        if (!link) return std::numeric_limits<double>::max();
        paths.push_back(extended(paths.back(), *link, wordOf(*node)));
    }
    return paths.back().cost;
}

/// Whether another word is nearly as likely as this one and the next: 虹 for 二 and 時.
bool KanaReader::mayBeOneWord(const std::vector<const MeCab::Node *> &words, size_t i) const {
    if (i + 2 >= words.size()) return false;
    const auto length = words[i]->length + words[i + 1]->length;
    const QString written = wordOf(*words[i]).written + wordOf(*words[i + 1]).written;
    const auto *other = lattice().begin_nodes(words[i]->surface - text_.data());
    for (; other; other = other->bnext)
        if (other->length == length && wordOf(*other).level.value_or(0) &&
            wordOf(*other).written != written &&
            costOf(words, i, other, 2) < costOf(words, i, words[i]) + nearly)
            return true;
    return false;
}

/// Whether no other word that sounds alike is nearly as likely in this sentence, or nearly as well
/// known if the word stands alone. Rare words must be likelier.
bool KanaReader::isSure(const std::vector<const MeCab::Node *> &words, size_t i) const {
    if (mayBeOneWord(words, i)) return false;
    const auto others = homonymsOf(*words[i]);
    if (others.empty()) return true;
    const double least = costOf(words, i, words[i]);
    const int level = wordOf(*words[i]).level.value_or(-1);
    const bool isAlone = alone_.contains(words[i]);
    return std::ranges::none_of(others, [&](const MeCab::Node *other) {
        const int known = wordOf(*other).level.value_or(-1);
        if (isAlone && known + 1 < level) return false;
        return costOf(words, i, other) < least + (known || !level ? nearly : 0);
    });
}

bool KanaReader::isName() {
    for (const auto *node = lattice().begin_nodes(0); node; node = node->bnext)
        if (node->length == text_.size() && wordOf(*node).isName) return true;
    return false;
}

}  // namespace

bool mayBeNameInKana(const QString &text) { return KanaReader(text).isName(); }

/// Aligns the endings, which are written alike, such as っ in 買っ.
static void append(UsualText &all, const QString &written, qsizetype start, qsizetype end) {
    for (qsizetype i = 0; i < written.size(); ++i) {
        const qsizetype rest = written.size() - i;
        all.begins += i ? std::max(start, end - rest) : start;
        all.ends += std::max(start + 1, end - rest + 1);
    }
    all.text += written;
}

UsualText inKanji(const QString &text) {
    QString kana;
    QList<qsizetype> places, breaks;  // of the letters between the blanks, and where words end
    for (qsizetype place = 0; place < text.size(); ++place)
        if (text[place] == u'　') breaks += kana.size();
        else {
            kana += text[place];
            places += place;
        }
    UsualText usual;
    qsizetype end = 0;
    const auto keepUntil = [&](qsizetype place) {
        for (; end < place; ++end) append(usual, text.sliced(end, 1), end, end + 1);
    };
    KanaReader reader(kana, breaks);
    qsizetype start = 0;
    const std::vector<const MeCab::Node *> words = reader.read();
    for (size_t i = 0; i + 1 < words.size(); ++i) {
        const MeCab::Node &node = *words[i];
        const QString read = QString::fromUtf8(node.surface, node.length);
        const qsizetype size = read.size();
        if (wordOf(node).isSeldomInKana && !hasKanji(read)) usual.nouns[places[start]] = read;
        keepUntil(places[start]);
        end = places[start + size - 1] + 1;
        if (!reader.isSure(words, i)) usual.guesses += usual.text.size();
        append(usual, wordOf(node).written, places[start], end);
        start += size;
    }
    keepUntil(text.size());
    return usual;
}

}  // namespace dev
