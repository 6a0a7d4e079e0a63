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
    if (!enabled_) return;
    const int caret = field_->property("cursorPosition").toInt();
    const QString typed = field_->property("text").toString().first(caret), kana = typedToKana(typed, hiraganaOnly_);
    if (kana == typed) return;
    const auto same = int(std::mismatch(typed.begin(), typed.end(), kana.begin(), kana.end()).first - typed.begin());
    QMetaObject::invokeMethod(field_, "remove", Q_ARG(int, same), Q_ARG(int, caret));
    QMetaObject::invokeMethod(field_, "insert", Q_ARG(int, same), Q_ARG(QString, kana.sliced(same)));
    field_->setProperty("cursorPosition", int(kana.size()));
}
