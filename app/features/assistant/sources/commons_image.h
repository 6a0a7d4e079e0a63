#pragma once
#include <QRegularExpression>
#include <QUrl>
#include <optional>

/// Images of Wikimedia Commons. All data from there is validated.
namespace Commons {
inline const QString pages = "commons.wikimedia.org", uploads = "upload.wikimedia.org",
                     thumbnails = "thumb.wikimedia.org";

/// Matches control characters and marks that change the text direction.
const QRegularExpression &unseen();
/// Normalizes a search query, or returns nothing if it is unsuitable.
std::optional<QString> searchQuery(const QString &text);
}  // namespace Commons

/// An image on Commons, identified by its file name.
struct CommonsImageFile {
    QString name;       // with "_" instead of spaces
    QUrl page() const;  // description page with the author
    bool operator==(const CommonsImageFile &) const = default;

    /// Returns nothing for an invalid name.
    static std::optional<CommonsImageFile> fromTitle(const QString &title);
    /// Parses the URL of a description page, file or thumbnail.
    static std::optional<CommonsImageFile> fromUri(const QUrl &url);
};

/// The query of a link to the image search of Commons.
std::optional<QString> commonsImageQueryFromUri(const QUrl &url);
/// All URLs of Commons in a text.
QList<QUrl> commonsLinksIn(const QString &text);
