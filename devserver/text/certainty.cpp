#include "devserver/text/certainty.h"
#include "app/core/japanese.h"
#include "devserver/text/morphemes.h"

namespace dev {

bool isSure(const HeardWord &word, const UsualText &usual) {
    static const double needed = 2.7, perLetter = 0.45;
    static const qsizetype longest = 6;
    if (!hasKanji(word.term)) return true;
    double likelihood = -10, other = -10;
    for (const Reading &reading : usual.readings) {
        if (reading.start > word.start || reading.end <= word.start) continue;
        if (reading.start == word.start && reading.written[0] == word.term[0])
            likelihood = std::max(likelihood, reading.likelihood);
        else if (!isKana(reading.written)) other = std::max(other, reading.likelihood);
    }
    const qsizetype size = std::min(word.end - word.start, longest);
    return likelihood - other > needed - perLetter * double(size);
}

}  // namespace dev
