#include "game_messages.h"
#include "core/message.h"
#include <QCborValue>
#include <QSet>

template <class T>
static bool areDifferent(const QList<T> &things) {
    QSet<QString> ids;
    for (const T &thing : things) ids += thing.id;
    return things.size() <= 200 && ids.size() == things.size();
}

/// Limits the total size, since each text may have the maximum length, but not all of them.
static bool isSmall(const QVariant &message) {
    return QCborValue::fromVariant(message).toCbor().size() <= 512 << 10;
}

bool GameVocabularySnapshot::isValid() const {
    const bool translated = !translationStatus
        ? !translation
        : QStringList{"loading", "ready", "error"}.contains(*translationStatus) && translation &&
            translation->size() <= 5000 &&
            translation->isEmpty() == (*translationStatus != "ready");
    return sequence >= 0 && revision >= 0 &&
        QStringList{"idle", "loading", "ready", "error"}.contains(phase) && code.size() <= 64 &&
        sourceText.size() <= 5000 && translated && areDifferent(rows) && areDifferent(books) &&
        QStringList{"loading", "ready", "empty", "error", "signedOut"}.contains(bookStatus) &&
        (bookId.isEmpty() ||
            std::ranges::find(books, bookId, &GameVocabularyBook::id) != books.end()) &&
        page >= 0 && page < pages && total >= 0 && isSmall(toMessage(*this));
}
