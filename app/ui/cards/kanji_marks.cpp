#include "kanji_marks.h"
#include "core/japanese.h"
#include <QAbstractTextDocumentLayout>
#include <QCursor>
#include <QPainter>
#include <QTextBlock>
#include <QTextCursor>
#include <QQmlComponent>
#include <QTextDocument>

enum { Gap = QTextFormat::UserObject + 1, GapNumber = QTextFormat::UserProperty + 1, GapWidth };

KanjiMarks::KanjiMarks() {
    setAcceptedMouseButtons(Qt::LeftButton);
    setAcceptHoverEvents(true);
    connect(this, &KanjiMarks::textChanged, this, &KanjiMarks::write);
    connect(this, &KanjiMarks::looksChanged, this, [this] { update(); });
}

void KanjiMarks::componentComplete() {
    QQuickPaintedItem::componentComplete();
    auto *layout = document_->textDocument()->documentLayout();
    layout->registerHandler(Gap, this);
    connect(layout, &QAbstractTextDocumentLayout::update, this, &KanjiMarks::polish);
    write();
}

void KanjiMarks::write() {
    if (!isComponentComplete()) return;
    const QStringList parts =
        placeholder_.isEmpty() ? QStringList(text_) : text_.split(placeholder_);
    QTextBlockFormat lines;
    if (lineHeight_ > 0) lines.setLineHeight(lineHeight_, QTextBlockFormat::FixedHeight);
    QTextCharFormat gap;
    gap.setObjectType(Gap);

    QTextCursor cursor(document_->textDocument());
    cursor.beginEditBlock();
    cursor.select(QTextCursor::Document);
    cursor.removeSelectedText();
    cursor.setBlockFormat(lines);
    makeGaps(parts.size() - 1);
    for (qsizetype i = 0; i < parts.size(); ++i) {
        gap.setProperty(GapNumber, int(i) - 1);
        if (i && gap_) cursor.insertText(QString(QChar::ObjectReplacementCharacter), gap);
        cursor.insertText(parts[i], QTextCharFormat());
    }
    cursor.endEditBlock();
}

void KanjiMarks::makeGaps(qsizetype number) {
    gaps_.clear();
    while (gap_ && qsizetype(gaps_.size()) < number) {
        auto *item = qobject_cast<QQuickItem *>(gap_->create(gap_->creationContext()));
        item->setParentItem(this);
        connect(item, &QQuickItem::widthChanged, this, [this, item] { relayout(item->width()); });
        gaps_.emplace_back(item);
    }
}

/// After a gap has been resized, forces a new layout, since the field doesn't notice that.
void KanjiMarks::relayout(qreal width) {
    QTextCharFormat change;
    change.setProperty(GapWidth, width);
    QTextCursor all(document_->textDocument());
    all.select(QTextCursor::Document);
    all.mergeCharFormat(change);
}

QQuickItem *KanjiMarks::gapAt(int position) const {
    QTextCursor cursor(document_->textDocument());
    cursor.setPosition(position + 1);
    const QTextCharFormat format = cursor.charFormat();
    return format.objectType() == Gap ? gaps_[format.intProperty(GapNumber)].get() : nullptr;
}

/// Locates the kanji after the layout.
void KanjiMarks::updatePolish() {
    marks_.clear();
    lit_ = pressed_ = -1;
    const QTextDocument *document = document_->textDocument();
    for (QTextBlock block = document->begin(); block.isValid(); block = block.next())
        measure(block);
    setActiveFocusOnTab(!marks_.isEmpty());
    reached_ = std::min(reached_, int(marks_.size()) - 1);
    emit looksChanged();
}

void KanjiMarks::measure(const QTextBlock &block) {
    const QPointF corner = block.document()->documentLayout()->blockBoundingRect(block).topLeft();
    const QString text = block.text();
    for (int i = 0; i < text.size(); ++i) {
        const bool kanji = isKanjiToLearn(text[i]);
        if (!kanji && text[i] != QChar::ObjectReplacementCharacter) continue;
        const QTextLine line = block.layout()->lineForTextPosition(i);
        const qreal left = corner.x() + line.cursorToX(i),
                    right = corner.x() + line.cursorToX(i + 1);
        const qreal top = corner.y() + line.y(), baseline = top + line.ascent();
        if (kanji)
            marks_.append({text[i], QRectF(left, top, right - left, line.height()), baseline});
        else if (QQuickItem *gap = gapAt(block.position() + i))
            gap->setPosition({left, baseline - gap->baselineOffset()});
    }
}

void KanjiMarks::geometryChange(const QRectF &now, const QRectF &before) {
    QQuickPaintedItem::geometryChange(now, before);
    polish();
}

QSizeF KanjiMarks::intrinsicSize(QTextDocument *document, int, const QTextFormat &gap) {
    return {gaps_[gap.intProperty(GapNumber)]->width(),
        QFontMetricsF(document->defaultFont()).ascent()};
}

void KanjiMarks::paint(QPainter *painter) {
    const int size = 2, pitch = 4;  // whole pixels, otherwise the dots are blurred
    const int font = document_->textDocument()->defaultFont().pixelSize();
    painter->setRenderHint(QPainter::Antialiasing);
    painter->setPen(Qt::NoPen);
    for (int i = 0; i < marks_.size(); ++i) {
        const auto &[kanji, box, baseline] = marks_[i];
        painter->setBrush(i == lit_ ? litColor_ : color_);
        for (int x = pitch * int(std::ceil((box.left() - 1) / pitch)); x + 1 < box.right();
            x += pitch)
            painter->drawEllipse(x, int(std::round(baseline + 0.2 * font)), size, size);
    }
}

int KanjiMarks::kanjiAt(QPointF point) const {
    const auto at = std::find_if(
        marks_.begin(), marks_.end(), [&](const Mark &mark) { return mark.box.contains(point); });
    return at == marks_.end() ? -1 : int(at - marks_.begin());
}

void KanjiMarks::light(int mark) {
    if (std::exchange(lit_, mark) == mark) return;
    if (mark < 0) unsetCursor();
    else setCursor(Qt::PointingHandCursor);
    update();
}

void KanjiMarks::mousePressEvent(QMouseEvent *event) {
    pressed_ = kanjiAt(event->position());
    event->setAccepted(pressed_ >= 0);  // otherwise the items below get the event
}

void KanjiMarks::mouseReleaseEvent(QMouseEvent *event) {
    const int mark = std::exchange(pressed_, -1);
    if (mark >= 0 && mark == kanjiAt(event->position())) choose(mark, event->position().x());
}

void KanjiMarks::reach(int mark) {
    reached_ = mark;
    emit looksChanged();
}

void KanjiMarks::focusInEvent(QFocusEvent *event) {
    const int last = int(marks_.size()) - 1;
    reach(event->reason() == Qt::TabFocusReason         ? 0
            : event->reason() == Qt::BacktabFocusReason ? last
                                                        : reached_);
    QQuickPaintedItem::focusInEvent(event);
}

void KanjiMarks::open() {
    const int mark = std::max(0, reached_);
    if (mark < marks_.size()) choose(mark, marks_[mark].box.center().x());
}

void KanjiMarks::keyPressEvent(QKeyEvent *event) {
    const int next = reached_ + (event->key() == Qt::Key_Right) - (event->key() == Qt::Key_Left);
    const bool enters = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter ||
        event->key() == Qt::Key_Space;
    if (reached_ >= 0 && next != reached_ && next >= 0 && next < marks_.size()) reach(next);
    else if (enters && !event->isAutoRepeat()) open();
    else event->ignore();
}
