/*
 * Applies NFKC before looking for blanks and punctuation, so full-width ones count like ASCII
 * ones; a word must also pass isLookupSafeTerm.
 */
#include "shared_text.h"
#include "term_filter.h"

static bool endsWords(QChar c) {
    return c.isSpace() || QStringView(u"、。！？「」（）()!?,.").contains(c);
}

SharedText classifySharedText(const QString &text) {
    const QString plain = nfkc(text).trimmed();
    const bool word = isLookupSafeTerm(plain) && std::ranges::none_of(plain, endsWords);
    return {word ? SharedTextKind::Word : SharedTextKind::Sentence, plain};
}
