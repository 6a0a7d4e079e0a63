#include "wordbook_failures.h"
#include "wordbooks_texts.h"

QString wordbookErrorMessage(
    const Texts &texts, std::exception_ptr failure, const QString &otherwise) {
    return answered(failure, 409, "DUPLICATE_WORDBOOK") ? WordbooksTexts(texts).duplicateWordbook()
                                                        : otherwise;
}
