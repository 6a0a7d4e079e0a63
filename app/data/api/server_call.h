#pragma once
#include "core/date_time.h"
#include "core/http/http.h"
#include "core/json/wire_names.h"

template <class T> using Keyed = QMap<QString, T>;

/// A value of a query. One that holds nothing is left out.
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

/// Sends one request to the server and makes a `Result` of its answer. Each part of the path is
/// sent as one segment below "/v1". The body is a value, or a file for a form. `used`: the .cpp of
/// each area compiles its calls once, for all who make them.
template <class Result = void, class Body = std::monostate>
[[gnu::used]] Task<Result> call(
    HttpClient &http, const char *method, QStringList path, Query query = {}, Body body = {});
