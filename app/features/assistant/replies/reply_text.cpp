#include "reply_text.h"
#include "core/app_engine.h"
#include "formulas.h"
#include "half_written.h"
#include "l10n/texts.h"
#include "reply_copy.h"
#include "search_link.h"
#include <QAbstractTextDocumentLayout>
#include <QClipboard>
#include <QGuiApplication>
#include <QQuickTextDocument>
#include <QTextDocumentFragment>

namespace {

/// Keeps what the learner has selected while the text around it changes.
class KeptSelection {
public:
    KeptSelection(QQuickItem &edit, const QTextDocument &text) : edit_(edit), text_(text) {
        const int start = edit.property("selectionStart").toInt(), end = edit.property("selectionEnd").toInt();
        if (start == end) return;
        chosen_ = plainTextOf(text, start, end).text;
        place_ = plainTextOf(text, 0, start).text.size();
    }
    ~KeptSelection() {
        if (chosen_.isEmpty()) return;
        const PlainText now = plainTextOf(text_);
        qsizetype nearest = -1;
        for (qsizetype at = now.text.indexOf(chosen_); at >= 0; at = now.text.indexOf(chosen_, at + 1))
            if (nearest < 0 || std::abs(at - place_) < std::abs(nearest - place_)) nearest = at;
        if (nearest < 0) return;
        const int start = now.places[nearest], end = now.places[nearest + chosen_.size() - 1] + 1;
        if (edit_.property("selectionStart") != start || edit_.property("selectionEnd") != end) QMetaObject::invokeMethod(&edit_, "select", Q_ARG(int, start), Q_ARG(int, end));
    }

private:
    QQuickItem &edit_;
    const QTextDocument &text_;
    QString chosen_;
    qsizetype place_ = 0;
};

}  // namespace

ReplyText::ReplyText(QQuickItem *parent) : QQuickItem(parent) {
    connect(this, &ReplyText::written, this, &ReplyText::write);
    connect(&Formulas::all(), &Formulas::drawn, this, [this] { if (markdown_.contains('$') || markdown_.contains('\\')) write(); });
}

void ReplyText::setEdit(QQuickItem *edit) {
    edit_ = edit;
    text_ = edit->property("textDocument").value<QQuickTextDocument *>()->textDocument();
    document_.emplace(*text_);
    connect(text_->documentLayout(), &QAbstractTextDocumentLayout::update, this, &ReplyText::polish);     // also when the width changes
}

void ReplyText::componentComplete() {
    QQuickItem::componentComplete();
    connect(AppEngine::of(this).provided<Texts>(), &Texts::changed, this, &ReplyText::write);
    write();
}

QString ReplyText::labelOf(const QString &link) const {
    const auto search = searchLinkOf(link);
    if (!search) return {};
    const auto &texts = AppEngine::of(this).provided<Texts>()->assistant();
    return search->forImages ? texts.imageSearchLink(search->query) : texts.webSearchLink(search->query);
}

void ReplyText::write() {
    if (!isComponentComplete() || !document_) return;
    const KeptSelection selection(*edit_, *text_);
    const ReadingsAbove above = readingsAbove(markdown_, readings_);
    const ReplyExtras extras{above.readings, sources_.size(), [this](const QString &link) { return labelOf(link); }};
    const QString markdown = growing_ ? asIfEndedHere(markdown_) : withAdditions(markdown_, above, sources_);
    document_->show(partsOf(markdown, {font_, muted_, accent_, roomForReadings_}, extras));
    polish();
}

/// Comes before each frame, so that nothing is seen where it no longer belongs.
void ReplyText::updatePolish() {
    if (!text_) return;
    const ReplyMarks marks = marksIn(*text_);
    boxes_.show(marks.boxes);
    lines_.show(marks.lines);
    above_.show(marks.readings);
    citations_.show(marks.citations);
    formulas_.show(marks.formulas);
}

/// In a table whole cells are selected, which need not follow each other.
void ReplyText::copy() const {
    QTextCursor cursor(text_);
    cursor.setPosition(edit_->property("selectionStart").toInt());
    cursor.setPosition(edit_->property("selectionEnd").toInt(), QTextCursor::KeepAnchor);
    if (!cursor.hasSelection()) return;
    QTextDocument chosen;
    QTextCursor(&chosen).insertFragment(cursor.selection());
    QGuiApplication::clipboard()->setText(plainTextOf(chosen).text.trimmed());
}
