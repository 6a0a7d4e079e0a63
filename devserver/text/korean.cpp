#include "devserver/text/korean.h"
#include <QRegularExpression>

namespace dev {

/// Splits syllables into letters: 먹 is ㅁ, ㅓ and ㄱ.
static QString letters(const QString &text) {
    return text.normalized(QString::NormalizationForm_D);
}
static QString joined(const QString &letters) {
    return letters.normalized(QString::NormalizationForm_C);
}

static bool endsInVowel(const QString &stem) {
    return stem.back() >= QChar(0x1161) && stem.back() <= QChar(0x1175);
}

/// 조용하다 becomes 조용함, 즐겁다 즐거움, 힘들다 힘듦 and 좋다 좋음.
static QString nounOf(const QString &stem) {
    if (stem.back() == letters("읍").back()) return stem.chopped(1) + letters("움");
    if (endsInVowel(stem)) return stem + letters("음").back();
    return stem.endsWith(letters("을").back()) ? stem.chopped(1) + letters("읆").back()
                                               : stem + letters("음");
}

/// What a stem may have been before an ending changed it: 마시 is 마셔, 춥 추우, and 살 사 before
/// 는.
static QStringList stemsOf(const QString &changed, const QString &ending) {
    static const QStringList vowels = {"아으", "어으", "여이", "와오", "워우", "애아", "왜외"},
                             syllables = {"우", "워", "와"};
    static const QRegularExpression afterL("^[\u11ab\u11af\u11b8\u1102\u1109]"), afterS("^\u110b"),
        afterMerged(letters("^$|^\u11bb|^(요|서|도|야|라|지|주|줘|보|봐)")),
        softened(letters("(걸|깨달|들|물|실)$")),  // 걸어요 is from 걷다, but 굴을 not from 굳다
        // 잡아 has nothing to do with 잡음, 자라 with 자르다, nor 개 with 가다
        ownVowel(letters("([\u11a8-\u11ff](아|어)|(?<!따|들|치)(라|러)|[^\u1105\u1112]\u1162)$"));
    QStringList stems{changed};
    if (ending == letters("다")) return stems;
    const bool isMerged = ending.contains(afterMerged);  // with 아 or 어: 커 is from 크다, 칼 isn't
    for (const QString &vowel : vowels)
        if (isMerged && changed.back() == letters(vowel[0]).back() && !changed.contains(ownVowel))
            stems += changed.chopped(1) + letters(vowel[1]).back();
    for (const QString &syllable : syllables)
        if ((isMerged || syllable == "우") && changed.endsWith(letters(syllable)))
            stems += changed.chopped(2) + letters("읍").back();
    const QString lost = !endsInVowel(changed) ? ""
        : ending.contains(afterL)              ? "을읗"
        : ending.contains(afterS)              ? "읏"
                                               : "";
    for (const QChar final : lost) stems += changed + letters(final).back();
    if (ending.contains(afterS) && changed.contains(softened))
        stems += changed.chopped(1) + letters("읃").back();
    for (const char *end : {"을라", "을러"})  // 몰라 is from 모르다
        if (changed.endsWith(letters(end).sliced(2))) stems += changed.chopped(3) + letters("르");
    return stems;
}

/// Lists have adjectives in 하다 as 깨끗함, and most verbs not as nouns.
static constexpr double adjective = -0.25, noun = 0.55, nounOfVerb = 1.2, likelier = -0.6;

/// What a word may be a form of, and how much less likely that is than others.
using Forms = std::vector<std::pair<QString, double>>;

/// The verbs and adjectives of which the word may be a form, and their nouns.
static Forms verbsOf(const QString &letters, qsizetype size) {
    static const QString syllables =
        "(아|어|여|았|었|였|으|은|을|음|는|고|지|게|기|던|든|자|네|니|나|냐|거|구|군|겠|도|러|려|"
        "라|래|면|며|"
        "서|습니|시|세|셔|셨|십|죠|요|야|오|까|데|만|잖|주|줘|줬|보|봐|봤|"
        "(?<!고|게|만|(?<!아|어)나)다)(?![\u11a8-\u11ff])";  // 신나다 isn't from 신다
    // the last letter of the stem's syllable with what may follow it, or only whole syllables
    static const QRegularExpression endings(
        dev::letters("^(\u11ab(데|지|가|다)?(요)?|\u11af(까|게|래|지|거|걸)?(예|야|요)*|\u11b7|"
                     "(\u11b8(?=니)|\u11bb)?(" +
            syllables + ")*)$"));
    // 걱정되다 is from 걱정, and 자연스럽다 from 자연
    static const QRegularExpression ofNoun(dev::letters("(하|되|나|내|스럽|롭)$"));
    if (size < 2 || letters[size - 1] < QChar(0x1161) || !letters.sliced(size).contains(endings))
        return {};
    if (size == letters.size() && !endsInVowel(letters)) return {};  // 잘 isn't 잘다
    Forms verbs;
    const QString changed = letters.first(size);
    for (const QString &stem : stemsOf(changed, letters.sliced(size))) {
        // 들어요 is rather 듣다 than 들다
        const bool isSoftened = stem != changed && stem.endsWith(dev::letters("읃").back());
        verbs.emplace_back(stem + dev::letters("다"), isSoftened ? likelier : 0);
        // 길러요 is rather 기르다 than 기름, but 조용해요 is 조용함
        verbs.emplace_back(
            nounOf(stem), stem.endsWith(dev::letters("하")) ? adjective : nounOfVerb);
        // 사과해요 is rather 사과하다 than 사과, an apple
        if (const auto verb = stem.indexOf(ofNoun); verb > 0)
            verbs.emplace_back(stem.first(verb), noun);
    }
    return verbs;
}

/// Adds what a word without blanks may be.
static void addForms(const QString &word, int rest, nlohmann::json &forms) {
    static const QRegularExpression particles(
        letters("^(은|는|이|가|을|를|에|에서|에게|한테|께|와|과|랑|하고|도|만|의|로|으로|부터|까지|"
                "들|보다|처럼|마다|"
                "이나|나|님|예요|이에요|입니다|이다|이야|요)*$"));
    for (qsizetype size = word.size(); size > 0; --size) {
        Forms found = verbsOf(word, size);
        // a single syllable is often another word: 강하다 has nothing to do with 강
        std::erase_if(found, [](const auto &form) { return joined(form.first).size() < 2; });
        if (word.endsWith(letters("요")))  // 가요 is rather 가다 than a song
            for (auto &[form, further] : found) further += likelier;
        // 해요 is rather 하다 than 해, a year
        if (const QString end = word.sliced(size); end.contains(particles))
            found.emplace_back(word.first(size), end == letters("요") ? noun : 0);
        if (size == word.size()) found.emplace_back(word + letters("하다"), 0);
        for (const auto &[form, further] : found)
            forms.push_back({{"meaning", joined(form).toStdString()},
                {"rest", double(word.size() - size + rest) + further}});
    }
}

nlohmann::json koreanForms(const std::string &text) {
    static const QRegularExpression words("^\\p{Hangul}[\\p{Hangul} ]*"),
        speaker("^(저는|나는|난|전|제|내) (?=.)"), wish("^[^ ]+고 싶");  // 보고 is also a report
    static const QStringList adverbs{"못", "안", "잘"};                  // 못 is also a nail
    const QString phrase = words.match(QString::fromStdString(text).replace("얘기", "이야기"))
                               .captured()
                               .remove(speaker),
                  whole = letters(QString(phrase).remove(' '));
    nlohmann::json forms = {{{"meaning", text}, {"rest", 0}}};
    if (whole.endsWith(letters("하다")))  // 복잡하다 is as well 복잡함
        forms.push_back(
            {{"meaning", joined(nounOf(whole.chopped(2))).toStdString()}, {"rest", adjective}});
    if (phrase.contains(' ')) {
        const QString last = phrase.trimmed().section(' ', -1);
        QString first = phrase.section(' ', 0, 0);
        if (phrase.contains(wish)) first.replace(first.size() - 1, 1, "다");
        forms.push_back({{"meaning", joined(whole).toStdString()}, {"rest", 0}});
        const bool isVerb = adverbs.contains(first);
        if (!isVerb) addForms(letters(first), 2, forms);
        addForms(letters(last), 3, forms);  // 찍다 in 사진을 찍다
        nlohmann::json phrases;
        addForms(whole, 0, phrases);
        for (auto &form : phrases) {  // 할 수 있어요 is rather 할 수 있다 than 하다
            const double rest = form["rest"];
            if (rest >= letters(last).size()) continue;
            if (isVerb && !form["meaning"].get<std::string>().ends_with("다")) continue;
            form["rest"] = rest / 4;
            forms.push_back(form);
        }
    }
    addForms(whole, 1, forms);
    return forms;
}

bool hasHangul(const QString &text) {
    static const QRegularExpression hangul("\\p{Hangul}");
    return text.contains(hangul);
}

}  // namespace dev
