#pragma once
#include "core/json/json.h"
#include "core/value.h"
#include <QUrl>

/// A web page that a reply cites.
struct WebSource {
    VALUE(WebSource)
    QML_VALUE_TYPE(webSource)
    FIELD(QUrl, url);
    FIELD(QString, title);
    Q_PROPERTY(QString host READ host FINAL)
    OPTIONAL(int, end);  // where its mark stands in the reply's text

    QString host() const { return url.host(); }
    /// Where it stands behind text that is already there.
    WebSource shifted(int by) const;
    Json toJson() const;
    /// Takes the pages that may be shown, each once and at most 12. The others are left out.
    static QList<WebSource> parse(const QList<Json> &raw);
};
