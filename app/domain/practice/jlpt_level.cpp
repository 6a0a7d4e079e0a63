/*
 * Takes the first digit of the first tag, or nothing without one.
 */
#include "jlpt_level.h"

std::optional<int> parseJlpt(const QStringList &tags) {
    for (const QChar c : tags.value(0))
        if (c >= u'0' && c <= u'9') return c.digitValue();
    return {};
}
