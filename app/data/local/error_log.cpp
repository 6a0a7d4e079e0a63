#include "error_log.h"
#include <QDateTime>

constexpr auto key = "error_log_v1";

QStringList ErrorLog::entries() const { return preferences_.list(key); }

Task<> ErrorLog::write(QString description) {
    const QString moment = QDateTime::currentDateTimeUtc().toString("yyyy-MM-ddTHH:mm:ssZ");
    co_await preferences_.setList(
        key, (QStringList(moment + " " + description) + entries()).mid(0, 20));
}
