#pragma once
#include <QRegularExpression>
#include <QUrl>
#include <optional>

/// The free pictures of Wikimedia Commons. What comes from there is checked before it is used.
namespace Commons {
inline const QString pages = "commons.wikimedia.org", uploads = "upload.wikimedia.org",
                     thumbnails = "thumb.wikimedia.org";

/// What nobody sees: control characters and marks that turn the direction.
const QRegularExpression &unseen();
/// A question that may be sent: short and plain.
std::optional<QString> searchQuery(const QString &text);
}  // namespace Commons

/// A picture there, known by its name.
struct CommonsImageFile {
    QString name;       // with "_" in the place of spaces
    QUrl page() const;  // tells who made it
    bool operator==(const CommonsImageFile &) const = default;

    /// Nothing for a name that no picture has.
    static std::optional<CommonsImageFile> fromTitle(const QString &title);
    /// The picture that an address shows: its page, the file itself or a smaller copy.
    static std::optional<CommonsImageFile> fromUri(const QUrl &url);
};

/// What a link to the picture search of Commons asks for.
std::optional<QString> commonsImageQueryFromUri(const QUrl &url);
/// The addresses at Commons that a text names.
QList<QUrl> commonsLinksIn(const QString &text);
