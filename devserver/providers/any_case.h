#pragma once
#include <QRegularExpression>

namespace dev {

inline QRegularExpression anyCase(const QString &pattern) {
    return QRegularExpression(pattern, QRegularExpression::CaseInsensitiveOption);
}

}  // namespace dev
