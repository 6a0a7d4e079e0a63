#include "romaji_kana_formatter.h"
#include "domain/text/romaji_kana.h"
#include <QRegularExpression>
#include <QScopedValueRollback>

void RomajiKanaFormatter::setField(QQuickItem *field) {
    if (field_ == field) return;
    if (field_) field_->disconnect(this);
    field_ = field;
    if (field) connect(field, SIGNAL(textEdited()), this, SLOT(format()));
    emit fieldChanged();
}

void RomajiKanaFormatter::format() {
    if (replacing_) return;
    follow(true);
    const QString typed = text().first(field_->property("cursorPosition").toInt());
    replace(typed, typedToKana(typed, hiraganaOnly_));
}

QString RomajiKanaFormatter::finish() {
    follow(true);
    const QString typed = text(), kana = flushPendingKana(typed, hiraganaOnly_);
    const QString letters = origins_.join("");
    static const QRegularExpression letter("[A-Za-z]"), english("^[A-Za-z ,.!?']+$");
    if (keepsUnconverted_ && kana.contains(letter)) {
        replace(typed, letters);
        origins_ = text_.split("", Qt::SkipEmptyParts);
        return {};
    }
    replace(typed, kana);
    return letters != text_ && english.match(letters).hasMatch() ? letters : QString();
}

/// Finds the changed range. New characters were typed, or converted from the old ones.
void RomajiKanaFormatter::follow(bool typed) {
    const QString text = this->text();
    const auto same = [&](auto from, auto to, auto other, auto otherEnd) {
        return std::mismatch(from, to, other, otherEnd).first - from;
    };
    const auto before = same(text.begin(), text.end(), text_.begin(), text_.end());
    const auto after =
        same(text.rbegin(), text.rend() - before, text_.rbegin(), text_.rend() - before);
    QStringList origins;
    for (const QChar letter : text.sliced(before, text.size() - before - after))
        origins += typed ? QString(letter) : QString();
    if (!typed && !origins.isEmpty())
        origins[0] = origins_.sliced(before, text_.size() - before - after).join("");
    origins_ = origins_.first(before) + origins + origins_.last(after);
    text_ = text;
}

void RomajiKanaFormatter::replace(const QString &typed, const QString &kana) {
    if (!enabled_ || kana == typed) return;
    const QScopedValueRollback replacing(replacing_, true);
    const auto same = int(
        std::mismatch(typed.begin(), typed.end(), kana.begin(), kana.end()).first - typed.begin());
    const auto behind = text().size() - typed.size();
    // the field itself may remove more, such as invisible characters
    const auto end = [&] { return int(std::max<qsizetype>(0, text().size() - behind)); };
    QMetaObject::invokeMethod(field_, "remove", Q_ARG(int, same), Q_ARG(int, int(typed.size())));
    QMetaObject::invokeMethod(
        field_, "insert", Q_ARG(int, end()), Q_ARG(QString, kana.sliced(same)));
    field_->setProperty("cursorPosition", end());
    follow(false);
}
