#pragma once
#include "core/rows.h"
#include "reply_document.h"
#include "reply_marks.h"
#include "reply_readings.h"
#include <QQuickItem>

class QQuickTextDocument;

/// Writes the Markdown of a reply into a TextEdit, and tells where things stand that are drawn
/// behind, above and in the text.
class ReplyText : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QQuickItem *edit MEMBER edit_ WRITE setEdit FINAL)
    Q_PROPERTY(QString text MEMBER markdown_ NOTIFY written FINAL)
    Q_PROPERTY(bool growing MEMBER growing_ NOTIFY written FINAL)  // more is on its way
    // only then readings come
    Q_PROPERTY(bool complete MEMBER complete_ NOTIFY finished FINAL)
    Q_PROPERTY(ReplyReadings *library READ library WRITE setLibrary NOTIFY finished FINAL)
    Q_PROPERTY(QList<WebSource> sources MEMBER sources_ NOTIFY written FINAL)
    Q_PROPERTY(QFont font MEMBER font_ NOTIFY written FINAL)
    Q_PROPERTY(QColor muted MEMBER muted_ NOTIFY written FINAL)
    Q_PROPERTY(QColor accent MEMBER accent_ NOTIFY written FINAL)
    // what a screen reader says, once the reply is there
    Q_PROPERTY(QString spoken READ spoken NOTIFY shown FINAL)
    Q_PROPERTY(RowModel *boxes READ boxes CONSTANT FINAL)
    Q_PROPERTY(RowModel *lines READ lines CONSTANT FINAL)
    Q_PROPERTY(RowModel *above READ above CONSTANT FINAL)
    Q_PROPERTY(RowModel *citations READ citations CONSTANT FINAL)
    Q_PROPERTY(RowModel *formulas READ formulas CONSTANT FINAL)
public:
    explicit ReplyText(QQuickItem *parent = nullptr);
    void setEdit(QQuickItem *edit);
    ReplyReadings *library() const { return library_; }
    void setLibrary(ReplyReadings *library);
    QString spoken() const;
    RowModel *boxes() { return &boxes_; }
    RowModel *lines() { return &lines_; }
    RowModel *above() { return &above_; }
    RowModel *citations() { return &citations_; }
    RowModel *formulas() { return &formulas_; }
    /// What is selected, as the learner would write it: readings and citations are no part of it.
    Q_INVOKABLE void copy() const;
    /// The Markdown of the message, without the brackets that say what stands above their words.
    Q_INVOKABLE QString toShare(const QString &whole) const {
        return withoutRedundantReadings(whole, readings_);
    }
    /// Where a link of a complete reply leads. Only to a search: a model may write anything.
    Q_INVOKABLE QUrl searchAt(const QString &link) const;
    /// Remembers the line at this height, and tells where it begins. Below 0 it forgets it.
    double hold(double height);
    /// Where that line begins now, after the text was wrapped or written anew.
    double heldAt() const;

signals:
    void written();
    void finished();
    /// Another text is there.
    void shown();

private:
    void componentComplete() override;
    void updatePolish() override;
    void write();
    void read() { lookUp(lookUps_.start()).start(); }
    Task<> lookUp(Run run);
    QString labelOf(const QString &link) const;

    QPointer<QQuickItem> edit_;
    QTextDocument *text_ = nullptr;
    std::optional<ReplyDocument> document_;
    int held_ = -1;  // the first letter of that line
    QString markdown_;
    bool growing_ = false, complete_ = false;
    QPointer<ReplyReadings> library_;
    QList<ChatReading> readings_;
    LatestOnly lookUps_;
    QList<WebSource> sources_;
    QFont font_;
    QColor muted_, accent_;
    Rows<ReplyMark> boxes_{this}, lines_{this}, above_{this}, citations_{this}, formulas_{this};
};
