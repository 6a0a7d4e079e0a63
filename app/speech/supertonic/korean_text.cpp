/*
 * Turns text into the numbers that a model's table assigns to its characters. `textToIds` has
 * `preprocessText` split the Korean syllables, tidy the punctuation and add language tags, and
 * then looks up each UTF-16 unit. The order of the tidying matters, since later steps clean up
 * what earlier ones leave.
 */
#include "korean_text.h"
#include <QRegularExpression>

QString decomposeHangul(const QString &text) {
    QString letters;
    for (const QChar letter : text) {
        // Unicode numbers the syllables from U+AC00 as 588 × initial + 28 × vowel + final. For 한
        // that is 10588, so initial 18, vowel 0 and final 4: U+1112, U+1161, U+11AB.
        const int syllable = letter.unicode() - 0xAC00;
        if (syllable < 0 || syllable >= 11172) {
            letters += letter;
            continue;
        }
        letters += QChar(0x1100 + syllable / 588);
        letters += QChar(0x1161 + syllable % 588 / 28);
        // A remainder of 0 means no final consonant, so 가 gives two letters.
        if (syllable % 28) letters += QChar(0x11A7 + syllable % 28);
    }
    return letters;
}

QString preprocessText(const QString &text) {
    static const QRegularExpression pictures(
        "[\\x{1F600}-\\x{1F64F}\\x{1F300}-\\x{1F5FF}\\x{1F680}-\\x{1F6FF}\\x{1F700}-\\x{1F77F}\\x{"
        "1F780}-\\x{1F7FF}\\x{1F800}-\\x{1F8FF}"
        "\\x{1F900}-\\x{1F9FF}\\x{1FA00}-\\x{1FA6F}\\x{1FA70}-\\x{1FAFF}\\x{2600}-\\x{26FF}\\x{"
        "2700}-\\x{27BF}\\x{1F1E6}-\\x{1F1FF}]+");
    static const std::pair<const char *, const char *> others[] = {{"–", "-"}, {"‑", "-"},
        {"—", "-"}, {"_", " "}, {"“", "\""}, {"”", "\""}, {"‘", "'"}, {"’", "'"}, {"´", "'"},
        {"`", "'"}, {"[", " "}, {"]", " "}, {"|", " "}, {"/", " "}, {"#", " "}, {"→", " "},
        {"←", " "}, {"♥", ""}, {"☆", ""}, {"♡", ""}, {"©", ""}, {"\\", ""}, {"@", " at "},
        {"e.g.,", "for example, "}, {"i.e.,", "that is, "}, {" ,", ","}, {" .", "."}, {" !", "!"},
        {" ?", "?"}, {" ;", ";"}, {" :", ":"}, {" '", "'"}};
    QString tidy = decomposeHangul(text).remove(pictures);
    // Goes in the order of the table: "a_," first becomes "a ,", and a later entry makes it "a,".
    for (const auto &[before, after] : others)
        tidy.replace(QString::fromUtf8(before), QString::fromUtf8(after));
    for (const QString &twice : {QString("\"\""), QString("''")})
        while (tidy.contains(twice)) tidy.replace(twice, twice.first(1));
    tidy = tidy.simplified();
    // Text of nothing but pictures is empty by now. It must be tested first, as `back` needs a
    // character, and becomes "<ko>.</ko>".
    if (tidy.isEmpty() || !QString(".!?;:,'\")]}…。」』】〉》›»").contains(tidy.back()))
        tidy += '.';
    return "<ko>" + tidy + "</ko>";
}

std::vector<int64_t> textToIds(const QString &text, const std::vector<int64_t> &index) {
    std::vector<int64_t> ids;
    for (const QChar letter : preprocessText(text))
        if (letter.unicode() < index.size() && index[letter.unicode()] >= 0)
            ids.push_back(index[letter.unicode()]);
    return ids;
}
