#include "word_repository.h"

Task<QSet<QString>> WordRepository::existingTerms(QStringList terms) {
    const auto answer = co_await api_.wordController().existingTerms({terms});
    co_return QSet<QString>(answer.existing.begin(), answer.existing.end());
}
