#include "wordbook_offer.h"

WordbookOffer::WordbookOffer(WordbookRepository &wordbooks, bool includeSubscribed)
    : wordbooks_(wordbooks), includeSubscribed_(includeSubscribed) {
    refreshAfter(wordbooks, &WordbookRepository::added, &WordbookRepository::changed,
        &WordbookRepository::removed, &WordbookRepository::wordPoolChanged);
}

QString WordbookOffer::nameOf(const QString &id) const {
    const auto found = std::ranges::find(state_.wordbooks, id, &WordbookResponse::id);
    return found == state_.wordbooks.end() ? QString() : found->name;
}

Task<> WordbookOffer::load(Run) {
    WordbookOfferState next{.wordbooks = (co_await wordbooks_.owned()).wordbooks};
    if (includeSubscribed_) {
        for (const auto &wordbook : (co_await wordbooks_.subscribed()).wordbooks) {
            if (std::ranges::find(next.wordbooks, wordbook.id, &WordbookResponse::id) !=
                next.wordbooks.end())
                continue;
            next.wordbooks += wordbook;
            next.subscribed += wordbook.id;
        }
    }
    publish(next);
}
