#include "idiom_browse.h"
#include "core/japanese.h"
#include "domain/text/romaji_kana.h"

void IdiomBrowse::show(IdiomBrowseState next) {
    if (next == state_) return;
    state_ = next;
    reload();
}

Task<IdiomBrowse::Page> IdiomBrowse::ask(QString query, int limit, int offset) {
    const QString type = wireName(IdiomKind::Value(state_.kind));
    const auto page = co_await idioms_.browse(limit, offset, nonEmpty(query), nonEmpty(type));
    co_return {page.idioms, page.totalCount};
}

/// Letters may be a reading or a part of the meaning: "sake" is 酒, but also in "for the sake of".
/// Those that are read so come first. Many are found both ways, so that only all of them together
/// tell how many there are.
Task<IdiomBrowse::Page> IdiomBrowse::fetch(int offset, int limit) {
    const QString query = state_.query, reading = soughtReading(query);
    if (reading == query || !std::ranges::all_of(reading, isJapanese))
        co_return co_await ask(query, limit, offset);
    const auto read = ask(reading, largestPage, 0), meant = ask(query, largestPage, 0);
    QList<IdiomResponse> found = (co_await read).rows;
    QSet<QString> ids;
    for (const IdiomResponse &idiom : std::as_const(found)) ids += idiom.id;
    for (const IdiomResponse &idiom : (co_await meant).rows)
        if (!ids.contains(idiom.id)) found += idiom;
    co_return {found, int(found.size())};
}
