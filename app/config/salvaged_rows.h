#pragma once
#include <QMap>
#include <QString>
#include <optional>

using SalvagedRows = QMap<QString, std::optional<QString>>;

/// Reads the rows of a damaged SQLite file: keys and values of its only table, which has no row
/// IDs. Reads each page by itself, since those that lead to the others may be damaged.
SalvagedRows salvagedRows(const QString &path);
