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
    // the field also takes other languages: what has not become kana as a whole in the end stands
    // there as it was typed
    Q_PROPERTY(bool givesBack MEMBER givesBack_ NOTIFY givesBackChanged FINAL)
public:
    using QObject::QObject;
    QQuickItem *field() const { return field_; }
    void setField(QQuickItem *field);
    /// The learner has typed all of it: a last "n" that still waits becomes a kana. Returns the
    /// Latin letters of what has become kana as a whole: they may have been meant as they are.
    Q_INVOKABLE QString finish();

signals:
    void fieldChanged();
    void enabledChanged();
    void hiraganaOnlyChanged();
    void givesBackChanged();

private slots:
    void format();

private:
    QString text() const { return field_->property("text").toString(); }
    void replace(const QString &typed, const QString &kana);
    void follow(bool typed);
    QPointer<QQuickItem> field_;
    bool enabled_ = true, hiraganaOnly_ = false, givesBack_ = false;
    bool replacing_ = false;  // the field tells of that too
    QString text_;            // of the field, as it was seen last
    QStringList origins_;     // what was typed for each of its letters
};
