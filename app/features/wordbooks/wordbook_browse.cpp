#include "wordbook_browse.h"
#include "core/router.h"
#include "routing/locations.h"
#include "domain/words/wordbook_search.h"
#include "session.h"
#include "ui.h"
#include "wordbook_import_args.h"

WordbookBrowse::WordbookBrowse(Session &session)
    : wordbooks_(session.service<WordbookRepository>()), ui_(session.ui), userId_(session.userId) {
    refreshAfter(wordbooks_, &WordbookRepository::wordPoolChanged);
    connect(
        &wordbooks_, &WordbookRepository::removed, this, [this](const QString &id) { remove(id); });
    connect(&wordbooks_, &WordbookRepository::subscriptionChanged, this, &WordbookBrowse::mark);
    connect(&wordbooks_, &WordbookRepository::ownerBlocked, this, &WordbookBrowse::dropOwner);
}

void WordbookBrowse::mark(const QString &id, bool subscribed) {
    change([&](auto &next) {
        next.subscribed.removeAll(id);
        if (subscribed) next.subscribed += id;
    });
}

void WordbookBrowse::dropOwner(const QString &userId) {
    QList<SharedWordbookResponse> others = loaded();
    others.removeIf([&](const auto &wordbook) { return wordbook.ownerId == userId; });
    edit(others, int(others.size()));
}

Task<WordbookBrowse::Page> WordbookBrowse::fetch(int, int) {
    const auto subscribed = wordbooks_.subscribed();
    const QList<SharedWordbookResponse> all = (co_await wordbooks_.shared()).wordbooks;
    QStringList ids;
    for (const auto &wordbook : (co_await subscribed).wordbooks) ids += wordbook.id;
    change([&](auto &next) { next.subscribed = ids; });
    co_return {all, int(all.size())};
}

QList<SharedWordbookResponse> WordbookBrowse::visible(
    const QList<SharedWordbookResponse> &loaded) const {
    const bool system = state_.scope == WordbookBrowseScope::System;
    QList<SharedWordbookResponse> shown = loaded;
    shown.removeIf([&](const auto &wordbook) {
        return wordbook.system != system || (!system && wordbook.ownerId == userId_) ||
            !isFound(wordbook, state_.query);
    });
    if (system)
        std::ranges::sort(shown, {}, [](const auto &wordbook) {
            return std::tuple(systemWordbookRank(wordbook.name), nameKey(wordbook.name));
        });
    else sortWordbooks(shown, state_.sort);
    return shown;
}

void WordbookBrowse::open(const SharedWordbookResponse &wordbook) {
    ui_.router.push(Routes::wordbookImport(wordbook.id),
        QVariant::fromValue(WordbookImportArgs{wordbook, state_.subscribed.contains(wordbook.id)}));
}
