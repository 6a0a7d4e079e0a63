#pragma once
#include <QUrl>
#include <optional>

/// A search on the web: the only kind of link in a reply that leads anywhere.
struct SearchLink {
    QString query;
    bool forImages = false;
    QUrl url() const;
    bool operator==(const SearchLink &) const = default;
};

/// What a link asks the web search engine for, when it asks for nothing else.
std::optional<SearchLink> searchLinkOf(const QString &link);
