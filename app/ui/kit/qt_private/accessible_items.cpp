#include "accessible_items.h"
#include "focus_trap.h"
#include "text_pieces.h"
#include <private/qaccessiblequickitem_p.h>
#include <private/qaccessiblequickview_p.h>
#include <private/qquickaccessibleattached_p.h>
#include <private/qquicktextedit_p.h>
#include <private/qquicktextinput_p.h>
#include <QTextBlock>
#include <QTextDocument>

/// The visible children of an item, without those below a sheet.
static QList<QQuickItem *> usableChildren(QQuickItem *item) {
    QList<QQuickItem *> usable;
    const auto children = QQuickItemPrivate::get(item)->paintOrderChildItems();
    for (auto child = children.rbegin(); child != children.rend(); ++child) {
        const auto *sheet = qobject_cast<FocusTrap *>(*child);
        if (!(*child)->isVisible() || (sheet && sheet->isLeaving())) continue;
        usable.prepend(*child);
        if (sheet) break;
    }
    return usable;
}

/// Whether an action may reach the item, like a click.
static bool isUsable(QQuickItem *item) {
    if (!item->isEnabled()) return false;
    for (; item->parentItem(); item = item->parentItem())
        if (!usableChildren(item->parentItem()).contains(item)) return false;
    return true;
}

QObjectList accessiblePartsOf(QQuickItem *item) {
    QObjectList parts;
    for (QQuickItem *child : usableChildren(item))
        if (QQuickItemPrivate::get(child)->isAccessible) parts += child;
        else parts += accessiblePartsOf(child);
    return parts;
}

static bool isPage(QAccessible::Role role) {
    return role == QAccessible::LayeredPane || role == QAccessible::Dialog;
}

/// The first heading of a page, not of one inside it.
static QString headingOf(const QAccessibleInterface &page) {
    for (int i = 0; i < page.childCount(); ++i) {
        const QAccessibleInterface *part = page.child(i);
        if (part->role() == QAccessible::Heading) return part->text(QAccessible::Name);
        const QString heading = isPage(part->role()) ? QString() : headingOf(*part);
        if (!heading.isEmpty()) return heading;
    }
    return {};
}

/// The line at a cursor position, as the text is wrapped.
static std::pair<int, int> lineAt(const QTextDocument &text, int place) {
    const QTextBlock block = text.findBlock(place);
    const QTextLine line = block.layout()->lineForTextPosition(place - block.position());
    const int begin = block.position(), end = begin + block.length();
    if (!line.isValid()) return {begin, std::min(end, text.characterCount() - 1)};
    const int from = begin + line.textStart(), to = from + line.textLength();
    return {from, to == end - 1 && block.next().isValid() ? end : to};
}

namespace {
/// An interface without the parts that can't be used.
template <class Base> class Usable : public Base {
public:
    using Base::Base;
    int childCount() const override { return int(parts().size()); }
    QAccessibleInterface *child(int index) const override {
        return QAccessible::queryAccessibleInterface(parts().value(index));
    }
    int indexOfChild(const QAccessibleInterface *child) const override {
        return int(parts().indexOf(child->object()));
    }

private:
    QObjectList parts() const {
        auto *window = qobject_cast<QQuickWindow *>(this->object());
        return accessiblePartsOf(
            window ? window->contentItem() : static_cast<QQuickItem *>(this->object()));
    }
};

class AccessibleItem : public Usable<QAccessibleQuickItem> {
    using Boundary = QAccessible::TextBoundaryType;

public:
    using Usable::Usable;
    /// While a hidden page is destroyed, its items lose their window and become visible for Qt, so
    /// that its messages would be said.
    bool isValid() const override { return Usable::isValid() && item()->window(); }
    QAccessible::Role role() const override {
        const QAccessible::Role role = Usable::role();
        // Orca would say "layered pane"
        if (role == QAccessible::LayeredPane && pageName().isEmpty()) return QAccessible::Client;
        // of a button, screen readers wouldn't say whether it is on
        const bool isToggle = role == QAccessible::Button &&
            QQuickAccessibleAttached::property(object(), "checkable").toBool();
        return isToggle ? QAccessible::CheckBox : role;
    }
    /// Of a message inside a dialog, Orca would say the whole dialog again.
    QAccessibleInterface *parent() const override {
        return Usable::role() == QAccessible::Notification
            ? QAccessible::queryAccessibleInterface(item()->window())
            : Usable::parent();
    }
    QString text(QAccessible::Text what) const override {
        return what == QAccessible::Name && isPage(Usable::role()) ? pageName()
                                                                   : Usable::text(what);
    }
    QAccessible::State state() const override {
        QAccessible::State state = Usable::state();
        state.disabled = !item()->isEnabled();
        // Screen readers remember both, and Qt doesn't tell them when something comes into sight.
        // They get no hidden items, and compare the positions of all others with the window.
        state.invisible = state.offscreen = false;
        return state;
    }
    void doAction(const QString &action) override {
        if (isUsable(item())) Usable::doAction(action);
    }
    void setCurrentValue(const QVariant &value) override {
        if (isUsable(item())) Usable::setCurrentValue(value);
    }

    // Qt's own never return for some texts, such as 猫.
    QString textAtOffset(int offset, Boundary type, int *from, int *to) const override {
        return piece(offset, type, from, to, [](Piece at, auto) { return at; });
    }
    QString textBeforeOffset(int offset, Boundary type, int *from, int *to) const override {
        return piece(offset, type, from, to,
            [](Piece at, auto pieceAt) { return at.first ? pieceAt(at.first - 1) : none; });
    }
    QString textAfterOffset(int offset, Boundary type, int *from, int *to) const override {
        return piece(offset, type, from, to, [](Piece at, auto pieceAt) {
            const Piece next = pieceAt(at.second);
            return next == at ? none : next;
        });
    }
    QString text(int from, int to) const override {
        return Usable::text(from, to).replace(QChar::ParagraphSeparator, u'\n');
    }
    /// Orca reads no text without a range of attributes.
    QString attributes(int, int *from, int *to) const override {
        *from = 0;
        *to = characterCount();
        return {};
    }

private:
    using Piece = std::pair<int, int>;
    static constexpr Piece none{-1, -1};
    /// Its heading, if it has no other name.
    QString pageName() const {
        const QString name = QQuickAccessibleAttached::property(object(), "name").toString();
        return name.isEmpty() ? headingOf(*this) : name;
    }
    QString piece(int offset, Boundary type, int *from, int *to, auto choose) const {
        const QString all = text(0, characterCount());
        const QTextDocument *document = textDocument();
        const auto at = [&](int place) {
            if (type == QAccessible::LineBoundary && document) return lineAt(*document, place);
            const bool hidden = state().passwordEdit && type == QAccessible::WordBoundary;
            return pieceAt(all, place, hidden ? QAccessible::NoBoundary : type);
        };
        if (offset == -1) offset = int(all.size());
        const bool isInside = offset >= 0 && offset <= all.size();
        std::tie(*from, *to) = isInside ? choose(at(offset), at) : none;
        return all.mid(std::max(0, *from), *to - *from);
    }
};

/// A text field with a name and a description, which Qt takes for its text and its placeholder, and
/// without the characters of passwords.
class AccessibleTextField : public AccessibleItem {
public:
    using AccessibleItem::AccessibleItem;
    QString text(QAccessible::Text what) const override {
        if (what == QAccessible::Name && isHidden()) return object()->property("name").toString();
        if (what == QAccessible::Description) return object()->property("note").toString();
        const QString text = AccessibleItem::text(what);
        return what == QAccessible::Value ? shown(text) : text;
    }
    QString text(int from, int to) const override { return shown(AccessibleItem::text(from, to)); }

private:
    bool isHidden() const { return state().passwordEdit; }
    QString shown(const QString &text) const {
        return isHidden() ? QString(text.size(), u'•') : text;
    }
};
}  // namespace

static QString shownText(const QQuickItem &field) {
    const QString text = field.property("text").toString();
    return field.property("echoMode").toInt() ? QString(text.size(), u'•') : text;
}

/// Tells screen readers what the learner types, deletes and pastes. Qt doesn't.
template <class Field> static void reportEdits(Field *field) {
    const auto report = [field, last = shownText(*field)]() mutable {
        const QString now = shownText(*field), before = std::exchange(last, now);
        if (!field->hasActiveFocus() || now == before) return;
        const qsizetype most = std::min(before.size(), now.size());
        qsizetype start = 0, end = 0;
        while (start < most && before[start] == now[start]) ++start;
        while (end < most - start &&
            before.at(before.size() - 1 - end) == now.at(now.size() - 1 - end))
            ++end;
        QAccessibleTextUpdateEvent event(
            field, int(start), before.sliced(start).chopped(end), now.sliced(start).chopped(end));
        QAccessible::updateAccessibility(&event);
    };
    QObject::connect(field, &Field::textChanged, field, report);
}

QAccessibleInterface *makeAccessible(const QString &, QObject *object) {
    if (auto *window = qobject_cast<QQuickWindow *>(object))
        return new Usable<QAccessibleQuickWindow>(window);
    auto *item = qobject_cast<QQuickItem *>(object);
    if (!item || !QQuickItemPrivate::get(item)->isAccessible) return nullptr;
    if (auto *field = qobject_cast<QQuickTextInput *>(item)) {
        reportEdits(field);
        return new AccessibleTextField(field);
    }
    auto *area = qobject_cast<QQuickTextEdit *>(item);
    if (area && !area->isReadOnly()) reportEdits(area);
    return new AccessibleItem(item);
}
