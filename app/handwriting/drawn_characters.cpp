#include "drawn_characters.h"
#include <QFile>

std::vector<DrawnCharacter> drawnCharacters(const QString &name) {
    QFile file(name);
    if (!file.open(QIODevice::ReadOnly)) qFatal("No characters in %s", qPrintable(name));
    const QByteArray bytes = file.readAll();
    auto at = bytes.begin();
    const auto number = [&at] { return int(quint8(*at++)); };
    std::vector<DrawnCharacter> characters;
    while (at < bytes.end()) {
        const int letter = number() << 8;
        DrawnCharacter &character =
            characters.emplace_back(char16_t(letter | number()), float(number()) / 1000);
        character.strokes.resize(number());
        for (StrokeLine &stroke : character.strokes)
            for (QPointF &point : stroke) {
                point.setX(number());
                point.setY(number());
            }
    }
    return characters;
}
