#pragma once
#include <QUrl>
#include <optional>

/// A web search: the only type of link that works in replies.
struct SearchLink {
    QString query;
    bool forImages = false;
    QUrl url() const;
    bool operator==(const SearchLink &) const = default;
};

/// Parses a link to the search engine. Returns nothing for other links.
std::optional<SearchLink> searchLinkOf(const QString &link);
