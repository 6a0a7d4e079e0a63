#pragma once
#include "core/date_time.h"
#include "core/http/http.h"
#include "core/json/wire_names.h"

template <class T> using Keyed = QMap<QString, T>;

/// A query parameter. Empty ones are left out.
struct QueryValue {
    QueryValue(const char *value) : text(value) {}
    QueryValue(const QString &value) : text(value) {}
    QueryValue(int value) : text(QString::number(value)) {}
    QueryValue(bool value) : text(value ? "true" : "false") {}
    template <WireEnum E> QueryValue(E value) {
        if (const QString name = wireName(value); !name.isNull()) text = name;
    }
    template <class T> QueryValue(const std::optional<T> &value) {
        if (value) text = QueryValue(*value).text;
    }
    std::optional<QString> text;
};
using Query = QList<std::pair<const char *, QueryValue>>;

/// Sends a request and decodes its response. `path` has one string per segment, below "/v1". The
/// body is a value type, or a `FormPart` for an upload. `used` keeps the instantiations of the .cpp
/// of each area for its callers.
template <class Result = void, class Body = std::monostate>
[[gnu::used]] Task<Result> call(
    HttpClient &http, const char *method, QStringList path, Query query = {}, Body body = {});
