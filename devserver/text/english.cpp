#include "devserver/text/english.h"
#include <QHash>
#include <QRegularExpression>
#include <QStringList>
#include <ranges>

namespace dev {

/// Each row has a word and its forms.
static constexpr auto irregularWords = R"(
be am is are was were been
bad worse worst
become became
begin began begun
big bigger biggest
bite bit bitten
break broke broken
bring brought
build built
buy bought
can can't cannot could couldn't
catch caught
child children
choose chose chosen
come came
cut cutting
die dying
do does did doing done
draw drew drawn
drink drank drunk
drive drove driven
eat ate eaten
fall fell fallen
fast faster fastest
feel felt
fight fought
find found
fly flew flown
foot feet
forget forgot forgotten
freeze froze frozen
get got gotten
give gave given
go goes going went gone
good better best
goose geese
grow grew grown
hang hung
have has had
hear heard
hide hid hidden
hold held
keep kept
know knew known
leave left
lend lent
long longer longest
lie lay lain lying
lose lost
make made
man men
mean meant
meet met
mouse mice
pay paid
person people
old older oldest
ride rode ridden
ring rang rung
rise rose risen
run ran
say said
see saw seen
sell sold
send sent
shake shook shaken
shine shone
shoot shot
sing sang sung
sink sank sunk
sit sat
sleep slept
small smaller smallest
speak spoke spoken
spend spent
stand stood
steal stole stolen
strong stronger strongest
swim swam swum
take took taken
teach taught
tear tore torn
tell told
think thought
throw threw thrown
tooth teeth
understand understood
wake woke woken
wear wore worn
win won
woman women
write wrote written)";

/// What a word may be without its ending: study for studies, stop for stopped, make for making,
/// knife for knives.
static QStringList baseForms(const QString &word) {
    static const QHash<QString, QString> irregular = [] {
        QHash<QString, QString> bases;
        for (const QString &row : QString(irregularWords).trimmed().split('\n'))
            for (const QString &form : row.split(' ').mid(1)) bases[form] = row.section(' ', 0, 0);
        return bases;
    }();
    static const QRegularExpression ending("(?<!s)s$|(?<!e)ed$|ing$|(?<=i)e[rs]t?$"),
        doubled("([^aeiou])\\1$"), hissing("(s|x|z|ch|sh|o|i|v)e$");
    if (irregular.contains(word)) return {irregular[word]};
    for (qsizetype start = 1; start + 3 <= word.size(); ++start)  // grandchildren, policemen
        if (irregular.contains(word.sliced(start)))
            return {word.first(start) + irregular[word.sliced(start)]};
    const auto match = ending.match(word);
    if (!match.hasMatch()) return {};
    QString stem = word.first(match.capturedStart());
    QStringList bases{stem, stem + 'e'};
    if (match.captured() == "s" && stem.contains(hissing)) {  // boxes, cities, knives
        stem.chop(1);
        bases = {stem + 'e', stem};
    }
    if (stem.endsWith('i')) bases += stem.chopped(1) + 'y';
    if (stem.endsWith('v')) bases << stem.chopped(1) + 'f' << stem.chopped(1) + "fe";
    if (stem.contains(doubled)) bases += stem.chopped(1);
    bases.removeIf([](const QString &base) { return base.size() < 3; });
    return bases;
}

/// Without the small words at its ends: "I want to go" is "go", and "how much is it" "how much".
static QString withoutSmallWords(QString phrase) {
    static const QRegularExpression before(
        "^((an?|the|some|my|i|i'm|im|you|you're|he|she|we|they|it|it's|am|is|are|do|does|don't|"
        "can|can't|let's|please|to|(want|like|have|need|going) to|"
        "(where|what)('s| is| are) (the|my|your|an?)) )+"),
        after("( (is|are|it|this|that|me|please))+$");
    return phrase.replace(u'’', u'\'').remove(before).remove(after);
}

/// What the dictionary may only have in the plural: chopsticks, glasses.
static QString pluralOf(const QString &word) {
    static const QRegularExpression hissing("(s|x|z|ch|sh)$");
    return word + (word.contains(hissing) ? "es" : "s");
}

/// Nouns say what is done: "eating out" for "eat out".
static QString gerundOf(QString verb) {
    static const QRegularExpression silent("(?<!e)e$"), doubling("([^aeiou][aeiou])([^aeiouwxy])$");
    return verb.remove(silent).replace(doubling, "\\1\\2\\2") + "ing";
}

nlohmann::json englishForms(const std::string &text) {
    const QString phrase = withoutSmallWords(QString::fromStdString(text));
    nlohmann::json forms = {{{"meaning", text}, {"rest", 0}}};
    const auto add = [&](const QString &form, int rest = 1) {
        forms.push_back({{"meaning", form.toStdString()}, {"rest", rest}});
    };
    if (phrase.size() < qsizetype(text.size())) add(phrase);
    const qsizetype last = phrase.lastIndexOf(' ') + 1;
    for (const QString &base : baseForms(phrase.sliced(last))) add(phrase.first(last) + base);
    if (phrase.size() > 2 && !phrase.endsWith('s')) add(pluralOf(phrase), 3);
    const QString verb = phrase.section(' ', 0, 0), object = phrase.sliced(verb.size()),
                  gerund = gerundOf(verb) + object;
    if (text.starts_with("to ")) add("to " + gerund, 3);  // 駐車 is "parking"
    if (!last) return forms;
    for (const QString &base : baseForms(verb)) add(base + object);
    add(gerund, 3);
    return forms;
}

nlohmann::json englishWords(const std::string &text) {
    nlohmann::json forms = nlohmann::json::array();
    int rest = 0;
    const QStringList words = withoutSmallWords(QString::fromStdString(text)).split(' ');
    for (const QString &word : words | std::views::reverse) {
        if (withoutSmallWords(word + " .") == ".") continue;
        for (auto form : englishForms(word.toStdString())) {
            form["rest"] = form["rest"].get<int>() + rest;
            forms.push_back(form);
        }
        ++rest;
    }
    return forms;
}

}  // namespace dev
