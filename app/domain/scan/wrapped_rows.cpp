#include "wrapped_rows.h"
#include "core/japanese.h"
#include <QRegularExpression>
#include <QStringList>

/// In full-width letters.
static double widthOf(const QString &row) {
    const auto narrow = std::ranges::count_if(row, [](QChar c) { return c.unicode() < 0x80; });
    return double(row.size()) - 0.5 * double(narrow);
}

/// Whether a sentence may go on in the next row. That of a table, of numbered choices or of
/// readings such as よ.む is complete, and so is a message before え、ほんと？, ゆき — 8:11 PM or
/// ゆき @yuki.
static bool goesOn(const QString &row, const QString &next) {
    static const QString letter = QString("[") + readableRange + "]";
    static const QRegularExpression ends(letter + "$"), begins("^" + letter),
        message(
            "([るたすいだ][ねよ]|です|ます|でした|ました|ません|いいな)\n"
            "(?![うがかのしねよとけなっらりもー])|"
            "[ぁ-ゖ]\n(え|えっ|ええ|あ|ああ|あっ|お|おお|うん|いや|はい|まあ|へえ|ねえ)、"),
        cells(
            "\\S\\t|[ぁ-ゖ]\\.[ぁ-ゖ]| — .*[0-9]:[0-9]{2}|(?<!\\S)@\\w|"
            "\\b1[ .)].*\\b2[ .)].*\\b3[ .)]");
    const QString rows = row + '\n' + next;
    return row.contains(ends) && next.contains(begins) && !rows.contains(cells) &&
        !rows.contains(message);
}

/// Whether a row is complete in itself, such as a choice in a game: it ends in a plain verb, ない
/// or たい, or in a noun before another phrase. A wrapped sentence may be broken there too, but
/// ends with a mark, or has others, and the end of a headline is much shorter: 百歳の誕／生日.
static bool isChoice(const QString &row, const QString &next, const QStringList &rows) {
    static const QRegularExpression plainForm("([うくぐすつぬぶむる]|[なた]い)$"),
        noun("[一-鿿々ァ-ヺー][いきしちにみりけ]?$"), phrase("^([一-鿿ァ-ヺ]|[こそあど]の)"),
        letter(QString("[") + readableRange + "]$");
    if (!rows.last().contains(letter)) return false;
    const auto hasMark = [](const QString &text) {
        return std::ranges::any_of(text, [](QChar c) { return c.isPunct(); });
    };
    return row.contains(plainForm) ||
        (row.contains(noun) && next.contains(phrase) && widthOf(row) < 3 * widthOf(next) &&
            std::ranges::none_of(rows, hasMark));
}

/// All rows of a wrapped paragraph are nearly as wide as the widest, except for the last one, and a
/// heading above it. Those of songs and headlines aren't.
static QString joinedParagraph(const QStringList &rows, double shortest, bool hasChoices) {
    const double widest = widthOf(*std::ranges::max_element(rows, {}, widthOf));
    const auto isFull = [&](const QString &row) {
        return widthOf(row) >= std::max(shortest, widest - 2);
    };
    const bool isWrapped =
        rows.size() < 3 || std::ranges::all_of(rows.sliced(1, rows.size() - 2), isFull);
    QString joined = rows.first();
    for (qsizetype i = 1; i < rows.size(); ++i) {
        if (!isWrapped || !isFull(rows[i - 1]) ||
            (hasChoices && isChoice(rows[i - 1], rows[i], rows)))
            joined += '\n';
        joined += rows[i];
    }
    return joined;
}

/// The width of a narrow column, as in newspapers, where most rows are equally long.
static std::optional<double> columnWidth(const QString &text) {
    QList<double> widths;
    for (const QString &row : text.split('\n', Qt::SkipEmptyParts)) widths += widthOf(row);
    if (widths.size() < 4) return std::nullopt;
    std::ranges::sort(widths);
    const double usual = widths[widths.size() / 2];
    const auto isUsual = [usual](double width) { return std::abs(width - usual) <= 1; };
    const bool isColumn = std::ranges::count_if(widths, isUsual) * 3 >= widths.size() * 2;
    return isColumn && usual > 10 ? std::optional(usual - 1) : std::nullopt;
}

QString joinWrappedRows(const QString &text, double shortest, bool hasChoices) {
    shortest = std::min(shortest, columnWidth(text).value_or(shortest));
    QStringList paragraphs, rows;
    for (const QString &row : text.split('\n')) {
        if (!rows.isEmpty() && !goesOn(rows.last(), row))
            paragraphs += joinedParagraph(std::exchange(rows, {}), shortest, hasChoices);
        rows += row;
    }
    paragraphs += joinedParagraph(rows, shortest, hasChoices);
    return paragraphs.join('\n');
}
