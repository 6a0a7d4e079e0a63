#include "sentence_readings.h"
#include "japanese.h"
#include <QHash>
#include <QRegularExpression>
#include <QStringList>
#include <optional>

namespace {

// Counters whose sound changes after 1 to 10, and so after larger numbers with the same last digit.
constexpr auto changingCounters = R"(
分 いっぷん にふん さんぷん よんぷん ごふん ろっぷん ななふん はっぷん きゅうふん じゅっぷん
本 いっぽん にほん さんぼん よんほん ごほん ろっぽん ななほん はっぽん きゅうほん じゅっぽん
匹 いっぴき にひき さんびき よんひき ごひき ろっぴき ななひき はっぴき きゅうひき じゅっぴき
杯 いっぱい にはい さんばい よんはい ごはい ろっぱい ななはい はっぱい きゅうはい じゅっぱい
泊 いっぱく にはく さんぱく よんはく ごはく ろっぱく ななはく はっぱく きゅうはく じゅっぱく
階 いっかい にかい さんがい よんかい ごかい ろっかい ななかい はっかい きゅうかい じゅっかい
軒 いっけん にけん さんげん よんけん ごけん ろっけん ななけん はっけん きゅうけん じゅっけん
足 いっそく にそく さんぞく よんそく ごそく ろくそく ななそく はっそく きゅうそく じゅっそく)";

// Numbers that have a word of their own with a counter. Others are read as usual.
constexpr auto countedWords = R"(
1人 ひとり
2人 ふたり
20歳 はたち
2日 ふつか
3日 みっか
4日 よっか
5日 いつか
6日 むいか
7日 なのか
8日 ようか
9日 ここのか
10日 とおか
14日 じゅうよっか
20日 はつか
24日 にじゅうよっか)";

/// The rows of a table by their first column.
QHash<QString, QStringList> rowsOf(const char *table) {
    QHash<QString, QStringList> rows;
    for (const QString &line : QString(table).trimmed().split('\n')) {
        const QStringList columns = line.split(' ');
        rows[columns.first()] = columns.mid(1);
    }
    return rows;
}

/// The value of digits or kanji: ２０, 二十.
int valueOf(const QString &number) {
    static const QString kanji = "一二三四五六七八九";
    if (number[0].isDigit()) return nfkc(number).toInt();
    int value = 0;
    for (const QChar digit : number)
        value = digit == u'十' ? 10 * std::max(value, 1) : value + int(kanji.indexOf(digit)) + 1;
    return value;
}

QString readingAfter(int number, const QStringList &fromOneToTen) {
    static const QStringList tens{"", "じゅう", "にじゅう", "さんじゅう", "よんじゅう", "ごじゅう",
        "ろくじゅう", "ななじゅう", "はちじゅう", "きゅうじゅう"};
    if (number < 1 || number > 99) return {};
    if (number % 10) return tens[number / 10] + fromOneToTen[number % 10 - 1];
    return tens[number / 10].chopped(3) + fromOneToTen.last();
}

/// The reading of a number with its counter. None if that is only the usual one of its counter.
std::optional<QString> countedReading(int number, const QString &counter) {
    static const QHash<QString, QStringList> changing = rowsOf(changingCounters),
                                             words = rowsOf(countedWords);
    if (changing.contains(counter)) return readingAfter(number, changing[counter]);
    const QString word = QString::number(number) + counter;
    if (words.contains(word)) return words[word].first();
    return {};
}

/// Words that are read otherwise in other sentences. Without a reading if this one doesn't tell. Of
/// two for the same place, the last one applies.
struct Word {
    const char *pattern, *reading;
};
constexpr Word words[] = {
    {"(?<![月0-9０-９])[1１]日(?!中)", ""},  // いちにち or ついたち
    {"(?<=月|月の)[1１一]日(?!中)", "ついたち"},
    {"[一二三四五六七八九十]+[文行]目|一文(?!無)", ""},
    {"(?<=お)身体|身体(?=[がをにはも](?:気を|弱|強|大事|大切|壊|休|動|冷|温|痛|疲))", "からだ"},
    {"六本木", "ろっぽんぎ"},
    {"下(?=さ[いっ])", "くだ"},
    {"(?<!\\p{sc:Han})奴(?!\\p{sc:Han})", "やつ"},
    {"大分(?=よく|良く|前|慣れ|経|違|楽|寒|暖|疲|暗|涼|暑|遅|減|増|上手)", "だいぶ"},
    {"(?<=[一二三四五六七八九十百千何])[分本匹杯泊階軒足]", ""},
    {"(?<=今日|明日|今年|一年|部屋|[1１]日)中", "じゅう"},
    {"(?<=今週|来週|今月|来月)中", "ちゅう"},
    {"(?<=しい|[たの]|ない)中(?!\\p{sc:Han})", "なか"},
    {"(?<!\\p{sc:Han})何(?=[のでだとなて枚冊秒円]|時間|[週日年]間)", "なん"},
    {"木の下", "きのした"},
    {"失(?=く[さしすせそ])", "な"},
    {"梅雨(?=前線)", "ばいう"},
    {"何分(?!に)", "なんぷん"},
    {"(?:[歩ある]いて|あと|[車分ス]で|徒歩|[一二三四五六七八九十0-9０-９]時)\\K十分|十分(?=[前後間]"
     "|ほど|くらい|ぐらい|だけ|おき|かか|で(?:着|つ[いくき]|行け|終))",
        "じゅっぷん"},
    {"(?<=の|た)後(?![ろ\\p{sc:Han}])|(?<![\\p{L}\\p{N}])後(?=[のでにか])", "あと"},
    {"(?<![\\p{sc:Han}0-9０-９かヶケ])間(?!\\p{sc:Han}|もな|に合|が[悪持]|を取)|(?<=長い|短い|"
     "しばらくの)間",
        "あいだ"},
    {"その間(?!\\p{sc:Han})", "そのあいだ"},
    {"(?<!\\p{sc:Han})来る(?! ?[0-9０-９一二三四五六七八九十])", "くる"},  // but 来る5日
    // 方 is somebody: where they belong, what they do, and what they are like
    {"(?:[人者員性客様生族婦連男女他代歳病隣]|\\p{sc:Han}中|以[上下]|未満|担当|希望|一般|経験|年配"
     "|まだ|お済み|国内|外国|韓国|中国|日本|海外|近所|地元|会社|お.{1,4}|[ご御].{1,2}|初めて|いす|"
     "暮らし"
     "|初診|再診|受診|見学|代理|来[館店場]|予約|利用|参加|[出欠]席|宿泊|乗車|同伴|妊娠中?"
     "|アレルギー|[こそあど](?:ちら)?)の\\K方(?!\\p{sc:Han})",
        "かた"},
    {"(?:[うくぐすつぬぶむるただ]|[ぁ-ゖ][なた]い|[のが][^、。\\n]{1,4}[いな])"
     "\\K方(?=[へにからをのはもや、。]|でも|$)",
        "かた"},
    {"(?:な|てい[るた])\\K方(?!\\p{sc:Han}|が|を)|が\\p{sc:Han}{0,2}[ぁ-ゖ]{1,3}る\\K方(?=です)",
        "かた"},
    {"(?<=[ぁ-ゖ])(?<!の)方(?=が(?:いらっしゃ|おられ|お?い[まれたる]|多|少な|増))", "かた"},
    {"[若優詳忙]し?い\\K方(?!\\p{sc:Han})"
     "|(?:厳し|親し|明る|面白|素晴らし|美し|楽し)い\\K方(?=[はもがとの、。]|で[すし]|だ)",
        "かた"},
    // but not in 食べた方がいい, 好きな方を選ぶ and 仕事の方はどう
    {"方(?=が(?:ずっと|もっと|少し|絶対|まだ)?(?:\\p{sc:Han}{1,2}[がに])?"
     "(?:い[いか]|良|よ[いかさ]|まし|好き|楽|[早速安高近遠強弱暖寒暑涼重軽長短古先得]|大[き事切]"
     "|小さ|新し|正し|おいし|美味し|上手|便利|簡単|難し|きれい|似合|安[全心]|面白))",
        "ほう"},
    {"(?:好き|嫌い|便利|静か|安全|楽|簡単|きれい)な\\K方|(?:上手|下手|得意|苦手)な\\K方(?=[だで])",
        "ほう"},
    {"(?:[事調備計物薬果習題容飯味語件払食画案談絡話]|(?<!団)体|支払い|部屋|料理|試験|天気|数学"
     "|引っ越し|バイト|メール)の\\K方(?!\\p{sc:Han})|ちらの\\K方(?=へ)",
        "ほう"},
    {"んな\\K方(?!\\p{sc:Han})", "かた"},
    {"より[^。！？\\n]{1,12}の\\K方(?=が)|の\\K方(?=が[^。！？\\n]{1,12}より)", "ほう"},
    {"(?:[音声][がの].{2,4}\\K方|方)(?=[へに][行歩走向進曲逃飛](?!け)|を[見向指])", "ほう"},
    {"過(?=ぎ)", "す"},  // seldom よぎる
    {"(?<!を|\\p{sc:Han})開(?=[いかく])", ""},
    {"(?:ドア|[扉戸窓鍵門店口穴蓋])[がはも]\\K開(?=[いきくこ]|か[なず])", "あ"},
    {"(?:[時日間半分]|曜|週末|今|まで|から)[にはもが]?\\K開(?=いて[いまる]|き)", "あ"},
    {"(?:視界|景色|眺め|道|運|未来|展望)[がはも]\\K開(?=け)", "ひら"},
    {"(?<![をにへ])行っ(?=[たて])", ""},
    {"(?<=んなで|[人車]で)行っ(?=[たて])", "いっ"},
    {"(?<!を)行っ(?=て[きくみら])", "いっ"},
    {"(?<!\\p{sc:Han})空(?=[いく])", ""},
    {"(?:腹|おなか)[がはも]?\\K空(?=[いくか])", "す"},
    // what goes on a way, or where somebody goes each time
    {"(?<!\\p{sc:Han})通(?=っ)", ""},
    {"(?:[をら]|試験に|審査に|面接に|[車人風]が|バスが)\\K通(?=っ)", "とお"},
    {"(?:学校|[校園院館場室塾]|大学|会社|教会|ジム|プール|スクール|医者|レッスン|サークル|教室)"
     "[にへ][^。、がを\\n]{0,6}\\K通(?=っ)|(?:[回年月間]|毎[日週朝晩])(?:も|ずっと)?\\K通(?=っ)",
        "かよ"},
    {"(?:んな|いう|いった)\\K風(?=[だな]|に(?![吹乗舞揺]))", "ふう"},
    {"(?<!\\p{L})側(?=[にで])|(?:君|あなた|僕|私|俺|彼女?|母|父|お母さん|お父さん|お前|あんた"
     "|誰か|ずっと|いつも|すぐ|[こそ駅家海川窓店]|学校|公園)の?\\K側(?=[にで])|"
     "(?<!\\p{sc:Han})傍(?=[にで])",
        "そば"},
    {"(?<![\\p{sc:Han}ァ-ヺー])薬(?!\\p{sc:Han})", "くすり"},
    {"(?<!\\p{sc:Han}|の)年(?=に[0-9０-９一二三四五六七八九十何数]+[回度])", "ねん"},
    {"(?<=[こそあど]の)様(?=[にな])", "よう"},
    {"方々(?!を?[探歩回]|へ|に散)", "かたがた"},
    {"(?<!\\p{sc:Han})研(?=[いがぎぐご])", "と"},
    {"(?<!\\p{sc:Han})目下(?=の[人者]|に(?:対|は))", "めした"},
    {"(?:計|[金費料税]|給料)の\\K額", "がく"},
    {"(?:疑[問い]|不[安満信]|関心|興味|[夢念感]|希望|恨み|気持ち|好意|敵意|恐怖|憧れ|思い|イメージ"
     "|印象)を\\K抱(?=[いきくか])",
        "いだ"},
    {"空(?=の(?:[箱瓶缶袋皿]|グラス|コップ|ペットボトル|財布|容器))", "から"},
    {"(?:[箱瓶缶袋皿]|グラス|コップ|財布|容器|冷蔵庫|中身)[がはも]\\K空(?=[だでにっ。]|$)", "から"},
    {"(?<![青夜大])空(?=に(?:する|し[てたま]|な[りっるら]))", "から"},
    {"(?<!\\p{sc:Han})辛(?=[いくかさ])", ""},
    {"(?:カレー|ラーメン|スープ|ソース|キムチ|料理|食べ|飲[みむん]|おいし|[味鍋麺甘])[^。\\n]{0,20}"
     "\\K辛(?=[いくかけ])",
        "から"},
    {"辛(?=[いくかけ][^。\\n]{0,20}(?:料理|食べ|飲[みむん]|牛乳|砂糖|唐辛子|おいし|[味鍋麺甘]))",
        "から"},
    {"辛(?=いの[がはも]?.{0,3}(?:苦手|好き|だめ|ダメ|無理|平気|大丈夫|得意))", "から"},
    {"(?<![^\\n。！？「])辛(?=くな[いか])", "から"},
    {"辛(?=い(?:[思目時日仕経立過別人生]|こと|とき|気持ち|毎日))", "つら"},
    {"辛(?=い(?:[物味鍋麺]|料理|食べ物|もの|カレー|ラーメン|スープ|ソース))", "から"},
    {"辛(?=さ(?:の順|は.段階|を選|控えめ))", "から"},
    {"[鹿牛羊鬼竜龍獣虫]の\\K角|角(?=が生え|を生や|が立つ(?:まで|くらい|ほど))", "つの"},
    {"(?<!\\p{sc:Han}|[次下上左右こ]の|この)表(?=の(?:入り?口|玄関|道|通り(?=に[車人])|門|ドア"
     "|看板)|[へに]出(?!てい)|で(?:待|遊))",
        "おもて"},
    {"人気(?=の[な無]い(?:[道所森夜町街村山海]|路地|裏?通り|商店街|住宅街|場所|ところ|公園|廊下|"
     "部屋))",
        "ひとけ"},
    {"[森山沼湖池川海滝谷]の\\K主(?!\\p{sc:Han}|な)", "ぬし"},
    {"(?<=[\\p{sc:Han}ぁ-ゖァ-ヺー])(?<![れの一二三四五六七八九十何特上中下均同対高初優平劣])"
     "等(?!\\p{sc:Han}|し[いくか])",
        "など"},
    {"(?<!\\p{sc:Han})市場", ""},
    {"(?<!\\p{sc:Han})市場(?=[でに].{0,4}(?:[魚花肉卵]|野菜|果物))|(?:[魚朝花町村]|野菜|果物)の?"
     "\\K市場",
        "いちば"},
    {"(?<!\\p{sc:Han})甲(?!\\p{sc:Han})", "こう"},  // the parties of a contract
    {"(?<!\\p{sc:Han})乙(?!\\p{sc:Han})", "おつ"},
    {"(?<!\\p{sc:Han})丙(?!\\p{sc:Han})", "へい"},
    {"(?<!\\p{sc:Han})金(?!\\p{sc:Han})", ""},
    {"(?<!\\p{sc:Han})金(?=[がはも](?:[要足余無]|な[いくか]|あ[るりっ]|かか|いる|いら|欲し|ほし|"
     "貯ま|たま)|"
     "[をはも](?:[払貸借使稼貯盗返渡儲]|出[しすさせ]|もら|くれ|ため|かけ)|に(?:困|な[らりるっ]|汚)|"
     "で(?:[買雇]|解決)|の(?:ため|無駄|話|問題|使い|亡者|貸))",
        "かね"},
    {"(?<!\\p{sc:Han})牛(?=こま|バラ|ばら|もも|ロース|カルビ|タン|たん|すじ|ひき|ヒレ|[丼脂])",
        "ぎゅう"},
    {"(?<=[ぁ-ゖ])(?<![はがとやも])米(?=[をがはもでにと、])", "こめ"},  // harvested, not America
    {"(?<![\\p{sc:Han}0-9０-９])里(?!\\p{sc:Han})", "さと"},
    {"(?<!\\p{sc:Han})我(?=[をにはもらと])", "われ"},
    {"(?<=お)妃", "きさき"},
    {"(?<!\\p{sc:Han})都(?=によ[るりれ]|の(?:職員|担当|施設|条例|予算|調査|発表|委員|教育|幹部))",
        "と"},
    {"分別(?![がのも]?(?:あ[るりっ]|な[いくか]|つ[いくか]|盛|くさ|臭))", "ぶんべつ"},
    {"大人.{0,9}\\K小人|小人(?=[0-9０-９]|料金|[一二三]枚)", "しょうにん"},
    {"(?:ます|(?<=の)[てた]|(?<![ぁ-ゖ])(?:て|た|ない|ば|よう))\\K形(?!\\p{sc:Han})", "けい"},
    {"(?<=使役|禁止|受身|受け身|可能|命令|意向|条件|仮定|辞書|普通|丁寧|否定|過去)形", "けい"},
    {"(?<=[~〜～])人", "にん"},  // any number of them
    {"(?<=[~〜～])月", "がつ"},
    {"(?<=[~〜～])年", "ねん"},
    {"(?<=[~〜～])時", "じ"},
    {"(?<=[~〜～])分", "ふん"},
    {"(?<=の)下(?=で)", "した"},
    {"(?:[生親師督長官導理護件制度法]|名|先輩)の\\K下(?=で)", "もと"},
    {"(?<=[月週年度期])末(?!\\p{sc:Han})", "まつ"},
    {"舞台の?\\K上手", "かみて"},
    {"舞台の?\\K下手", "しもて"},
};

/// Days of the week beside a date or each other: 8日（木）, 月・水・金, and the rows of calendars.
constexpr auto weekday =
    "(?<=[日0-9０-９][(（]|[日0-9０-９][ 　][(（])[月火水木金土日](?=[)）・])"
    "|(?<!\\p{sc:Han})[月火水木金土日]"
    "(?=(?:[・／/~〜～]|[ 　][|｜][ 　])[月火水木金土日](?!(?!曜)\\p{sc:Han}))"
    "|(?<=[月火水木金土日][・／/~〜～]|[月火水木金土日][ 　][|｜][ 　])[月火水木金土日]"
    "(?!\\p{sc:Han})"
    "|(?<![\\p{sc:Han}0-9０-９])(?:月(?=[ 　\\t]火)|火(?=[ 　\\t]水)|水(?=[ 　\\t]木)|木(?=[ "
    "　\\t]金)"
    "|金(?=[ 　\\t]土)|土(?=[ 　\\t]日)|日(?=[ 　\\t]月(?!曜)))"
    "|(?<!\\p{sc:Han})月(?=[ 　\\t]水[ 　\\t]金(?!\\p{sc:Han}))"
    "|(?<=月[ 　\\t])水(?=[ 　\\t]金(?!\\p{sc:Han}))|(?<=月[ 　\\t]水[ 　\\t])金(?!\\p{sc:Han})"
    "|(?:(?<=木[ 　\\t])金|(?<=金[ 　\\t])土|(?<=土[ 　\\t])日)(?!\\p{sc:Han})";

/// Numbers with a counter, but not 十分, 第一人者, 三分の一, 一人前 and 三日月.
constexpr auto counted =
    "([0-9０-９]+|(?!十分)(?<![第数百千万])[一二三四五六七八九十]+)"
    "(日(?![本月])|分(?![野割化]|の[0-9０-９一二三四五六七八九十])|足(?![すしり先])|階(?![段級])"
    "|人(?![前称])|本(?!木)|[歳匹杯泊軒])";

}  // namespace

QMap<qsizetype, SentenceReading> sentenceReadings(const QString &text) {
    QMap<qsizetype, SentenceReading> found;
    const auto add = [&](const QRegularExpressionMatch &match, const QString &reading) {
        found[match.capturedStart()] = {match.captured(), reading};
    };
    static const QRegularExpression weekdays(weekday), numbers(counted);
    static const auto others = [] {
        QList<std::pair<QRegularExpression, QString>> compiled;
        for (const auto &[pattern, reading] : words)
            compiled += {QRegularExpression(pattern), reading};
        return compiled;
    }();
    for (const auto &[pattern, reading] : others)
        for (const auto &match : pattern.globalMatch(text)) add(match, reading);
    for (const auto &match : weekdays.globalMatch(text))
        add(match, readingOfWeekday(match.captured()));
    for (const auto &match : numbers.globalMatch(text))
        if (const auto reading = countedReading(valueOf(match.captured(1)), match.captured(2)))
            add(match, *reading);
    return found;
}
