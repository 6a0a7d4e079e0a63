#include "reply_text.h"
#include "assistant_texts.h"
#include "core/app_engine.h"
#include "core/waiting.h"
#include "data/http/api_failure.h"
#include "formula_renderer.h"
#include "incomplete_markdown.h"
#include "reply_copy.h"
#include "search_link.h"
#include <QAbstractTextDocumentLayout>
#include <QClipboard>
#include <QGuiApplication>
#include <QQuickTextDocument>
#include <QTextDocumentFragment>

using namespace std::chrono_literals;

namespace {

/// A position in the text that can be restored after the text was rebuilt.
class KeptPlace {
public:
    KeptPlace(const QTextDocument &text, int place)
        : text_(text), before_(plainTextOf(text, 0, place).text) {}
    int now() const {
        const PlainText plain = plainTextOf(text_);
        return plain.places.value(lettersIn(plain.text), text_.characterCount() - 1);
    }

private:
    /// The corresponding position in the new text, in which readings in brackets may have been
    /// replaced by furigana.
    qsizetype lettersIn(const QString &now) const {
        const qsizetype longest = 40;
        qsizetype place = 0;
        for (qsizetype i = 0; i < before_.size() && place < now.size(); ++i)
            if (now[place] == before_[i] ||
                !QStringView(before_).sliced(i).left(longest).contains(now[place]))
                ++place;
        return place;
    }

    const QTextDocument &text_;
    const QString before_;
};

/// Preserves the selection while the text changes.
class KeptSelection {
public:
    KeptSelection(QQuickItem &edit, const QTextDocument &text) : edit_(edit) {
        const int start = edit.property("selectionStart").toInt(),
                  end = edit.property("selectionEnd").toInt();
        if (start == end) return;
        start_.emplace(text, start);
        last_.emplace(text, end - 1);
    }
    ~KeptSelection() {
        if (!start_) return;
        const int start = start_->now(), end = last_->now() + 1;
        if (edit_.property("selectionStart") != start || edit_.property("selectionEnd") != end)
            QMetaObject::invokeMethod(&edit_, "select", Q_ARG(int, start), Q_ARG(int, end));
    }

private:
    QQuickItem &edit_;
    std::optional<KeptPlace> start_, last_;
};

}  // namespace

ReplyText::ReplyText(QQuickItem *parent) : QQuickItem(parent) {
    connect(this, &ReplyText::written, this, [this] {
        write();
        if (complete_) read();
    });
    connect(this, &ReplyText::finished, this, &ReplyText::read);
    connect(QGuiApplication::clipboard(), &QClipboard::selectionChanged, this,
        &ReplyText::correctPrimarySelection);
    connect(&FormulaRenderer::all(), &FormulaRenderer::drawn, this, [this] {
        if (markdown_.contains('$') || markdown_.contains('\\')) write();
    });
}

void ReplyText::setEdit(QQuickItem *edit) {
    edit_ = edit;
    text_ = edit->property("textDocument").value<QQuickTextDocument *>()->textDocument();
    document_.emplace(*text_);
    // also emitted when the width changes
    connect(
        text_->documentLayout(), &QAbstractTextDocumentLayout::update, this, &ReplyText::polish);
}

void ReplyText::setLibrary(ReplyReadings *library) {
    library_ = library;
    if (library) connect(library, &ReplyReadings::changed, this, [this] { write(), read(); });
    emit finished();
}

void ReplyText::componentComplete() {
    QQuickItem::componentComplete();
    connect(AppEngine::of(this).provided<Texts>(), &Texts::changed, this, &ReplyText::write);
    read();  // also displays the reply if its readings are cached
    if (text_ && text_->isEmpty()) write();
}

/// Without a connection, the reply has no furigana until the connection returns.
Task<> ReplyText::lookUp(Run) {
    auto wait = 5s;
    for (bool again = isComponentComplete(); again;) {
        again = false;
        QList<ChatReading> found;
        try {
            if (complete_ && library_) found = co_await library_->of(markdown_);
        } catch (const std::exception &) { again = isWorthRetrying(std::current_exception()); }
        if (std::exchange(readings_, found) != found) write();
        if (again) co_await pause(*this, wait);
        wait = std::min(2 * wait, 600s);
    }
}

QString ReplyText::labelOf(const QString &link) const {
    const auto search = searchLinkOf(link);
    if (!search) return {};
    const AssistantTexts texts(*AppEngine::of(this).provided<Texts>());
    return search->forImages ? texts.imageSearchLink(search->query)
                             : texts.webSearchLink(search->query);
}

QUrl ReplyText::searchAt(const QString &link) const {
    const auto search = complete_ ? searchLinkOf(link) : std::nullopt;
    return search ? search->url() : QUrl();
}

void ReplyText::write() {
    if (!isComponentComplete() || !document_) return;
    const KeptSelection selection(*edit_, *text_);
    // a streaming reply only changes its end
    std::optional<KeptPlace> read;
    if (held_ >= 0 && !growing_) read.emplace(*text_, held_);
    const ReadingsAbove above = readingsAbove(markdown_, readings_);
    QStringList brackets;
    for (const auto &[start, end] : above.brackets) brackets += markdown_.mid(start, end - start);
    const ReplyExtras extras{above.readings, brackets, sources_.size(),
        [this](const QString &link) { return labelOf(link); }};
    const QString markdown =
        growing_ ? closeOpenMarkdown(markdown_) : withAdditions(markdown_, above, sources_);
    document_->show(
        partsOf(markdown, {font_, muted_, accent_, library_ && library_->wanted()}, extras));
    if (read) held_ = read->now();
    polish();
    emit shown();
}

/// Called before each frame, so that decorations never lag behind the text.
void ReplyText::updatePolish() {
    if (!text_) return;
    const ReplyMarks marks = marksIn(*text_);
    boxes_.show(marks.boxes);
    lines_.show(marks.lines);
    above_.show(marks.readings);
    citations_.show(marks.citations);
    formulas_.show(marks.formulas);
}

double ReplyText::hold(double height) {
    held_ = -1;
    if (height >= 0)  // beside a table, its beginning would be found
        QMetaObject::invokeMethod(edit_, "positionAt", Q_RETURN_ARG(int, held_),
            Q_ARG(double, edit_->property("leftPadding").toDouble()), Q_ARG(double, height));
    return heldAt();
}

double ReplyText::heldAt() const {
    QRectF line;
    if (held_ >= 0)
        QMetaObject::invokeMethod(edit_, "positionToRectangle", Q_RETURN_ARG(QRectF, line),
            Q_ARG(int, std::min(held_, text_->characterCount() - 1)));
    return line.y();
}

QString ReplyText::spoken() const { return growing_ || !text_ ? QString() : spokenTextOf(*text_); }

/// Selected table cells may not be contiguous.
QString ReplyText::selectedText() const {
    QTextCursor cursor(text_);
    cursor.setPosition(edit_->property("selectionStart").toInt());
    cursor.setPosition(edit_->property("selectionEnd").toInt(), QTextCursor::KeepAnchor);
    QTextDocument chosen;
    QTextCursor(&chosen).insertFragment(cursor.selection());
    return plainTextOf(chosen).text.trimmed();
}

void ReplyText::copy() const {
    if (const QString text = selectedText(); !text.isEmpty())
        QGuiApplication::clipboard()->setText(text);
}

/// The TextEdit itself offers what was selected to the middle mouse button, with all placeholders.
void ReplyText::correctPrimarySelection() const {
    QClipboard &clipboard = *QGuiApplication::clipboard();
    if (!edit_ || !edit_->hasActiveFocus() || !clipboard.ownsSelection()) return;
    const QString text = selectedText();
    if (!text.isEmpty() && clipboard.text(QClipboard::Selection) != text)
        clipboard.setText(text, QClipboard::Selection);
}
