#pragma once
#include <QQuickItem>

/// Converts romaji to kana while typing in a text field. Text after the cursor stays unchanged.
class RomajiKanaFormatter : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QQuickItem *field READ field WRITE setField NOTIFY fieldChanged FINAL)
    Q_PROPERTY(bool enabled MEMBER enabled_ NOTIFY enabledChanged FINAL)
    Q_PROPERTY(bool hiraganaOnly MEMBER hiraganaOnly_ NOTIFY hiraganaOnlyChanged FINAL)
    // for fields that also accept other languages: restores the original input unless all of it was
    // converted
    Q_PROPERTY(bool keepsUnconverted MEMBER keepsUnconverted_ NOTIFY keepsUnconvertedChanged FINAL)
public:
    using QObject::QObject;
    QQuickItem *field() const { return field_; }
    void setField(QQuickItem *field);
    /// Completes the input: converts a final "n". If the whole text came from Latin letters,
    /// returns those, since they may have been intended.
    Q_INVOKABLE QString finish();

signals:
    void fieldChanged();
    void enabledChanged();
    void hiraganaOnlyChanged();
    void keepsUnconvertedChanged();

private slots:
    void format();

private:
    QString text() const { return field_->property("text").toString(); }
    void replace(const QString &typed, const QString &kana);
    void follow(bool typed);
    QPointer<QQuickItem> field_;
    bool enabled_ = true, hiraganaOnly_ = false, keepsUnconverted_ = false;
    bool replacing_ = false;  // ignores the change signal of our own edits
    QString text_;            // previous text of the field
    QStringList origins_;     // the typed letters for each character
};
