#pragma once
#include <QQuickItem>

/// Turns romaji into kana while the learner types in a text field. What stands behind the caret
/// stays as it is.
class RomajiKanaFormatter : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QQuickItem *field READ field WRITE setField NOTIFY fieldChanged FINAL)
    Q_PROPERTY(bool enabled MEMBER enabled_ NOTIFY enabledChanged FINAL)
    Q_PROPERTY(bool hiraganaOnly MEMBER hiraganaOnly_ NOTIFY hiraganaOnlyChanged FINAL)
public:
    using QObject::QObject;
    QQuickItem *field() const { return field_; }
    void setField(QQuickItem *field);
    /// The learner has typed all of it: a last "n" that still waits becomes a kana.
    Q_INVOKABLE void finish();

signals:
    void fieldChanged();
    void enabledChanged();
    void hiraganaOnlyChanged();

private slots:
    void format();

private:
    void replace(const QString &typed, const QString &kana);
    QPointer<QQuickItem> field_;
    bool enabled_ = true, hiraganaOnly_ = false;
};
