#pragma once
#include "core/rows.h"
#include "normalized_markdown.h"
#include "reply_document.h"
#include "reply_marks.h"
#include "reply_readings.h"
#include <QQuickItem>

class QQuickTextDocument;

/// Displays the Markdown of a reply in a TextEdit, and provides the positions of the decorations
/// that QML draws.
class ReplyText : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QQuickItem *edit MEMBER edit_ WRITE setEdit FINAL)
    Q_PROPERTY(QString text MEMBER markdown_ NOTIFY written FINAL)
    Q_PROPERTY(bool growing MEMBER growing_ NOTIFY written FINAL)  // still streaming
    // furigana is only loaded for complete replies
    Q_PROPERTY(bool complete MEMBER complete_ NOTIFY finished FINAL)
    Q_PROPERTY(ReplyReadings *library READ library WRITE setLibrary NOTIFY finished FINAL)
    Q_PROPERTY(QList<WebSource> sources MEMBER sources_ NOTIFY written FINAL)
    Q_PROPERTY(QFont font MEMBER font_ NOTIFY written FINAL)
    Q_PROPERTY(QColor muted MEMBER muted_ NOTIFY written FINAL)
    Q_PROPERTY(QColor accent MEMBER accent_ NOTIFY written FINAL)
    // text for screen readers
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
    /// Copies the selection as plain text, without furigana and citations.
    Q_INVOKABLE void copy() const;
    /// The Markdown of the message, without brackets that repeat the furigana. Messages of the
    /// application, such as reports of changes, are plain text.
    Q_INVOKABLE QString toShare(const QString &whole, bool isPlain) const {
        return isPlain ? withoutEscapes(whole) : withoutRedundantReadings(whole, readings_);
    }
    /// The target of a link. Only web searches are allowed, since a model may write any URL.
    Q_INVOKABLE QUrl searchAt(const QString &link) const;
    /// Remembers the line at this height and returns its top. A negative height resets it.
    double hold(double height);
    /// The current top of that line, after the text was wrapped again or rebuilt.
    double heldAt() const;

signals:
    void written();
    void finished();
    /// The displayed text has changed.
    void shown();

private:
    void componentComplete() override;
    void updatePolish() override;
    void write();
    void read() { lookUp(lookUps_.start()).detach(); }
    Task<> lookUp(Run run);
    QString labelOf(const QString &link) const;
    QString selectedText() const;
    void correctPrimarySelection() const;

    QPointer<QQuickItem> edit_;
    QTextDocument *text_ = nullptr;
    std::optional<ReplyDocument> document_;
    int held_ = -1;  // position of the first character of the remembered line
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
