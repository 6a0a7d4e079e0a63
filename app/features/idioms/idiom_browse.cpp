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
/// Those that are read so come first.
Task<IdiomBrowse::Page> IdiomBrowse::fetch(int offset, int limit) {
    const QString query = state_.query, reading = soughtReading(query);
    Page read;
    if (reading != query && std::ranges::all_of(reading, isJapanese))
        read = co_await ask(reading, limit, offset);
    const int left = limit - int(read.rows.size());
    const Page meant = co_await ask(query, std::max(left, 1), std::max(0, offset - read.total));
    co_return {read.rows + meant.rows.mid(0, left), read.total + meant.total};
}

/// Some are found both ways.
QList<IdiomResponse> IdiomBrowse::visible(const QList<IdiomResponse> &loaded) const {
    QSet<QString> seen;
    QList<IdiomResponse> visible = loaded;
    visible.removeIf([&](const IdiomResponse &idiom) {
        if (seen.contains(idiom.id)) return true;
        seen += idiom.id;
        return false;
    });
    return visible;
}
