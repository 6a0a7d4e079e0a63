#include "texts.h"
#include "text_groups.h"
#include "text_data.h"
#include <QLocale>
#include <QRegularExpression>

/// Refers to the text table of the program without copying it.
static QString stored(const char16_t *texts, const quint32 *starts, int number) {
    return QString::fromRawData(reinterpret_cast<const QChar *>(texts + starts[number]),
        starts[number + 1] - starts[number]);
}

static QString stored(AppLocale locale, int number) {
    return locale == AppLocale::en ? stored(enTexts, enStarts, number)
                                   : stored(koTexts, koStarts, number);
}

/// Keeps a value from changing the direction of the text around it. Its own isolates would end
/// ours.
static QString isolated(const QString &value) {
    static const QRegularExpression turning("[\\p{Arabic}\\p{Hebrew}\\x{200F}\\x{202A}-\\x{202E}]"),
        isolates("[\\x{2066}-\\x{2069}]");
    const bool turns = value.contains(turning) || value.contains(isolates);
    return turns ? QChar(0x2068) + QString(value).remove(isolates) + QChar(0x2069) : value;
}

/// `forms` are those for one and for other numbers.
static QString inserted(const QString &value, QStringView forms) {
    if (forms.isEmpty()) return isolated(value);
    const qsizetype bar = forms.indexOf(u'|');
    return (value == "1" ? forms.first(bar) : forms.sliced(bar + 1)).toString();
}

/// Replaces the placeholders. Inserted values aren't searched for further placeholders.
static QString filled(const QString &text, TextValues values) {
    QString result;
    qsizetype end = 0;
    for (qsizetype open; (open = text.indexOf(u'{', end)) >= 0;) {
        result += QStringView(text).sliced(end, open - end);
        end = text.indexOf(u'}', open) + 1;
        const auto inside = QStringView(text).sliced(open + 1, end - open - 2);
        const qsizetype colon = inside.indexOf(u':');
        const auto name = inside.first(colon < 0 ? inside.size() : colon);
        const auto value = std::ranges::find(values, name, &TextValue::name);
        if (value != values.end())
            result += inserted(value->text, inside.sliced(name.size() + (colon < 0 ? 0 : 1)));
    }
    return result.append(QStringView(text).sliced(end));
}

TextValue::TextValue(QStringView name, double number)
    : name(name), text(QString::number(number, 'f', QLocale::FloatingPointShortest)) {
    if (!text.contains(u'.')) text += ".0";
}

TextGroup::TextGroup(const Texts &texts) : locale(texts.currentLocale()) {}

QString TextGroup::row(int number) const { return stored(locale, number); }
QString TextGroup::row(int number, TextValues values) const {
    return filled(stored(locale, number), values);
}

void Texts::setLocale(AppLocale locale) {
    if (locale == locale_) return;
    locale_ = locale;
    emit changed();
}

void Texts::setLocaleRaw(const QString &tag) {
    setLocale(QLocale(tag).language() == QLocale::English ? AppLocale::en : AppLocale::ko);
}

std::optional<QString> Texts::at(QStringView path, TextValues values) const {
    for (int number = 0; number + 1 < int(std::size(pathStarts)); ++number)
        if (stored(pathTexts, pathStarts, number) == path)
            return filled(stored(locale_, number), values);
    return {};
}
