#include "romaji_kana_formatter.h"
#include "domain/text/romaji_kana.h"

void RomajiKanaFormatter::setField(QQuickItem *field) {
    if (field_ == field) return;
    if (field_) field_->disconnect(this);
    field_ = field;
    if (field) connect(field, SIGNAL(textEdited()), this, SLOT(format()));
    emit fieldChanged();
}

void RomajiKanaFormatter::format() {
    const QString typed =
        field_->property("text").toString().first(field_->property("cursorPosition").toInt());
    replace(typed, typedToKana(typed, hiraganaOnly_));
}

void RomajiKanaFormatter::finish() {
    const QString typed = field_->property("text").toString();
    replace(typed, flushPendingKana(typed, hiraganaOnly_));
}

void RomajiKanaFormatter::replace(const QString &typed, const QString &kana) {
    if (!enabled_ || kana == typed) return;
    const auto same = int(
        std::mismatch(typed.begin(), typed.end(), kana.begin(), kana.end()).first - typed.begin());
    QMetaObject::invokeMethod(field_, "remove", Q_ARG(int, same), Q_ARG(int, int(typed.size())));
    QMetaObject::invokeMethod(
        field_, "insert", Q_ARG(int, same), Q_ARG(QString, kana.sliced(same)));
    field_->setProperty("cursorPosition", int(kana.size()));
}
