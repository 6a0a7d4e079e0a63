#include "annotations.h"
#include "blank_out.h"
#include "chats.h"
#include "core/japanese.h"
#include "list_items.h"
#include "speakers.h"
#include <QRegularExpression>
#include <QSet>

/// Each row has the names of one column.
static constexpr auto columns = R"(
単語 語彙 言葉 단어 어휘 word vocabulary
漢字 한자 kanji
日本語 일본어 japanese
読み 読み方 よみ よみかた ふりがな 振り仮名 읽기 발음 reading furigana
かな 仮名 ひらがな 히라가나 kana hiragana
意味 뜻 의미 meaning
訳 翻訳 번역 translation
韓国語 한국어 korean
英語 영어 english
音読み 音 음독 음 on onyomi
訓読み 訓 훈독 훈 kun kunyomi
品詞 품사 type
例文 例 예문 예 example examples
自動詞 자동사 intransitive
他動詞 타동사 transitive
普通 普通語 보통어 plain
尊敬語 존경어 honorific
謙譲語 겸양어 humble
丁寧語 정중어 polite)";

/// The column with this name, or -1.
static qsizetype columnOf(const QString &name) {
    static const QStringList all = QString(columns).trimmed().split('\n');
    const auto column = std::ranges::find_if(
        all, [&](const QString &names) { return names.split(' ').contains(name.toLower()); });
    return column == all.end() ? -1 : column - all.begin();
}

/// Without the names of the columns above a list, such as 単語|読み|意味, and those of
/// forms: て形, い-adjective.
static QStringList withoutHeader(QStringList lines) {
    static const QRegularExpression separator("[^\\p{L}\\p{N}]+");
    const QString text = lines.join('\n'), row = text.section('\n', 0, 0);
    const QStringList names = row.split(separator, Qt::SkipEmptyParts);
    QList<qsizetype> found;
    for (const QString &name : names)
        if (const auto column = columnOf(name); column >= 0) found += column;
    // 意味 의미 is a word with its meaning
    const bool isHeader = found.size() > 1 && found.size() * 2 >= names.size() &&
        QSet(found.begin(), found.end()).size() == found.size();
    if (isHeader && text.size() > row.size())
        lines[0].replace(0, row.size(), QString(row.size(), ' '));
    static const QRegularExpression form(
        "(?<![ぁ-鿿])((辞書|ます|て|た|ない)[形형]|[いな](?=[ -]?(형용사|形容詞|adj)))");
    blankOut(lines, form);
    return lines;
}

/// Without the names of what each row has, "単語: 夢" and "例: 夢を見る", of several words.
static QStringList withoutLabels(QStringList lines) {
    static const QRegularExpression label(
        "^[^\\p{L}\\n]*\\K\\p{L}+(?=[\\])】]? ?[:：)）])|[ 　\\t]\\K\\p{L}+(?=[:：])",
        QRegularExpression::MultilineOption);
    QStringList once, repeated;
    for (const QString &line : lines)
        for (const auto &match : label.globalMatch(line))
            if (columnOf(match.captured()) >= 0)
                (once.contains(match.captured()) ? repeated : once) += match.captured();
    if (!repeated.isEmpty()) blankOut(lines, label, repeated);
    return lines;
}

// How numbers begin by their first digit, from 0 to 9, and how counters end.
static constexpr const char *numbers[] = {"れい|ぜろ|まる",
    "いち|いっ|ひと|つい|じ[ゅっ]|とお|ひゃ|せん", "に|ふ|はた|はつ", "さん|みっ", "よ|し",
    "ご|いつ", "ろ|むい|むっ", "なな|しち|なの", "は|やっ|よう", "く|きゅう|ここ"};
static constexpr auto counters = R"(
時 じ
分 [ふぷ]ん
時間 じかん
日 か|にち|たち
月 がつ
[かカヵヶ]月 かげつ
週間 しゅうかん
年 ねん
人 にん|り
名 めい
歳 さい|たち
才 さい
本 [ほぼぽ]ん
枚 まい
個 こ
冊 さつ
匹 [ひびぴ]き
杯 [はばぱ]い
台 だい
回 かい
階 [かが]い
番 ばん
円 えん
度 ど
足 [そぞ]く)";

bool canBeCounted(const QString &kana) {
    static const QRegularExpression counted = [] {
        const QStringList starts(std::begin(numbers), std::end(numbers));
        QStringList ends;
        for (const QString &row : QString(counters).trimmed().split('\n'))
            ends += row.section(' ', 1);
        return QRegularExpression(
            QString("^(?:%1)[ぁ-ゖ]*(?:%2)$").arg(starts.join('|'), ends.join('|')));
    }();
    return kana.contains(counted);
}

QString readingOfCounter(const QString &kanji) {
    static const QRegularExpression variants("\\[(.)[^]]*\\]|\\|.*");  // [ふぷ]ん, にん|り
    for (const QString &row : QString(counters).trimmed().split('\n'))
        if (row.section(' ', 0, 0) == kanji) return row.section(' ', 1).replace(variants, "\\1");
    return {};
}

/// Without the readings of numbers with a counter, 2時 にじ, which would be taken for words: 虹.
static QStringList withoutCountedReadings(QStringList lines) {
    static const QRegularExpression reading = [] {
        QStringList counted;
        for (const QString &row : QString(counters).trimmed().split('\n'))
            for (int digit = 0; digit < 10; ++digit)
                counted += QString("%1[0-9]*%2[ \\t　・|/:：,-]+\\K(?:%3)[ぁ-ゖ]*(?:%4)")
                               .arg(digit)
                               .arg(row.section(' ', 0, 0), numbers[digit], row.section(' ', 1));
        return QRegularExpression("(?<![0-9])(?:" + counted.join('|') + ")(?![ぁ-鿿])");
    }();
    blankOut(lines, reading);
    return lines;
}

/// Without the numbers of sentences, which would count what comes next: a picture has 6台所 for
/// ⑥台所. Real ones are seldom in order before different counters, unless they are read: 4 よん.
static QStringList withoutItemNumbers(QStringList lines) {
    static const QRegularExpression number(
        "^([0-9]{1,2}) ?(?!(?:いち|さん|よん|ろく|なな|しち|はち|きゅう|じゅう)(?![ぁ-鿿]))"
        "(?=([一-鿿ぁ-ヺ])[一-鿿々ぁ-ヺ])(?=[一-鿿か]+[ \\t(（]*([ぁ-ゖ]+)|)",
        QRegularExpression::MultilineOption);
    struct Item {
        qsizetype line;
        QRegularExpressionMatch match;
        bool isNextOf(const Item &other) const {
            return match.captured(1).toInt() == other.match.captured(1).toInt() + 1 &&
                match.captured(2) != other.match.captured(2);
        }
    };
    QList<Item> items;
    for (qsizetype line = 0; line < lines.size(); ++line)
        for (const auto &match : number.globalMatch(QString(lines[line]))) {
            const bool isCounted =  // 1週間 いっしゅうかん
                !match.captured().endsWith(u' ') && canBeCounted(match.captured(3));
            if (!isCounted) items += {line, match};
        }
    for (qsizetype i = 0; i < items.size(); ++i) {
        const auto &[line, match] = items[i];
        if ((i && items[i].isNextOf(items[i - 1])) ||
            (i + 1 < items.size() && items[i + 1].isNextOf(items[i])))
            lines[line].replace(match.capturedStart(1), match.capturedLength(1),
                QString(match.capturedLength(1), ' '));
    }
    return lines;
}

/// Without the rarer spellings that a dictionary has before the meaning, はかる [計る·測る] 재다.
/// They would be words of their own.
static QStringList withoutOtherSpellings(QStringList lines) {
    static const QRegularExpression others(
        "[ぁ-ゖ] ?[\\[【][一-鿿々ぁ-ゖ]*[ぁ-ゖ]\\K"
        "([·・･,/、] ?[一-鿿々ぁ-ゖ]+)+(?=[\\]】][^ぁ-鿿\\n]*\\p{L})");
    blankOut(lines, others);
    return lines;
}

/// Without the letters of kana tables, which would be taken for words: か き く for 蚊, 木 and 九.
static QStringList withoutKanaTables(QStringList lines) {
    static constexpr qsizetype fewest = 5;
    static constexpr QStringView tables =
        u"あいうえおかきくけこさしすせそたちつてとなにぬねのはひふへほまみむめもやゆよらりるれろわ"
        u"をん "
        u"がぎぐげござじずぜぞだぢづでどばびぶべぼぱぴぷぺぽ "
        u"きゃきゅきょしゃしゅしょちゃちゅちょにゃにゅにょひゃひゅひょみゃみゅみょりゃりゅりょ "
        u"ぎゃぎゅぎょじゃじゅじょびゃびゅびょぴゃぴゅぴょ "
        u"あかさたなはまやらわ いきしちにひみり うくすつぬふむゆる えけせてねへめれ "
        u"おこそとのほもよろを";
    QString letters;
    QList<TermSpan> places;
    const auto finish = [&] {
        if (letters.size() >= fewest)
            for (const TermSpan &place : places)
                lines[place.line].replace(
                    place.start, place.term.size(), QString(place.term.size(), ' '));
        letters.clear();
        places.clear();
    };
    for (const TermSpan &item : listItems(lines) | std::views::join) {
        const QString kana = kataToHira(item.term);
        const bool isRepeated = !letters.isEmpty() && letters.endsWith(kana);  // か カ
        if (!isRepeated && !tables.contains(letters + kana)) finish();
        if (!tables.contains(kana)) continue;
        if (!isRepeated) letters += kana;
        places += item;
    }
    finish();
    return lines;
}

/// Without the grammar beside words, which would be taken for their reading: 有名(な), 結婚(する),
/// 写真(を)撮る and (お)弁当.
static QStringList withoutGrammar(QStringList lines) {
    static const QRegularExpression grammar(
        "(?<!^[名菜]|[^一-鿿][名菜]|[0-9])(?<![0-9][ "
        "　\\t])[(（\\[［【〔][〜～~・-]?(?:[なだをがにとの]|する)[)）\\]"
        "］】〕]"
        "(?![ぁ-ゖ])"
        "|(?<![一-鿿])[(（][おご][)）](?=[一-鿿])"
        "|(?<=[ぁ-鿿])[〜～~・-](?:な|だ|する)(?![ぁ-鿿])");
    blankOut(lines, grammar);
    return lines;
}

QStringList withoutAnnotations(QStringList lines) {
    lines = withoutGrammar(std::move(lines));
    lines = withoutOtherSpellings(withoutKanaTables(std::move(lines)));
    lines = withoutMarksOfChat(withoutLabels(withoutHeader(std::move(lines))));
    lines = withoutTimes(withoutSpeakers(std::move(lines)));
    return withoutCountedReadings(withoutItemNumbers(std::move(lines)));
}
