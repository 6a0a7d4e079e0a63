/*
 * Tells from position and size which region names the speaker of another, sorts regions so that
 * such a name precedes its line, and judges by its characters whether a text can be a name.
 */
#include "speaker_names.h"
#include <QRegularExpression>

bool isNameOf(const CaptureRegion &name, const CaptureRegion &line) {
    const double near = 0.1;  // relative to the window
    // Both are negative if the regions overlap vertically, so a name beside its line passes the
    // distance check too.
    const double above = line.y - (name.y + name.height), below = name.y - (line.y + line.height);
    return name.height <= line.height && std::max(above, below) <= near &&
        (name.y <= line.y || name.width <= line.width / 2);
}

QList<CaptureRegion> inReadingOrder(const QList<CaptureRegion> &regions) {
    QList<CaptureRegion> sorted;
    for (const CaptureRegion &region : regions) {
        const auto isNext = [&](const CaptureRegion &other) {
            const bool isName = isNameOf(region, other), isNamed = isNameOf(other, region);
            return isName == isNamed ? region.y < other.y : isName;
        };
        // Inserted before the first region it must precede; with equal y and no name involved, the
        // given order stays.
        sorted.insert(std::ranges::find_if(sorted, isNext), region);
    }
    return sorted;
}

bool mayBeName(QString text) {
    static const QRegularExpression number("(?<=[ぁ-ヺ一-龠])[0-9０-９]$");  // 兵士１
    text.remove(number);
    return !text.isEmpty() && text.size() <= 12 && std::ranges::none_of(text, [](QChar sign) {
        return sign.isDigit() || sign == u'。' || sign == u'\n';
    });
}
