#pragma once
#include "core/json/json.h"
#include "core/value.h"
#include <QUrl>

/// A web page cited by a reply.
struct WebSource {
    VALUE(WebSource)
    QML_VALUE_TYPE(webSource)
    FIELD(QUrl, url);
    FIELD(QString, title);
    Q_PROPERTY(QString host READ host FINAL)
    OPTIONAL(int, end);  // position of the citation in the text, or -1 if it is in another text

    QString host() const { return url.host(); }
    /// Moves the citation by the length of the preceding text.
    WebSource shifted(int by) const;
    Json toJson() const;
    /// Returns at most 12 different pages. Drops invalid ones.
    static QList<WebSource> parse(const QList<Json> &raw);
};
