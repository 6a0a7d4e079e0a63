#pragma once
#include "scroll_anchor.h"

/// A message of the transcript. Its content is only needed near the visible area.
class TranscriptMessage : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool needed READ isNeeded NOTIFY neededChanged FINAL)
public:
    bool isNeeded() const { return needed_; }
    void setNeeded(bool needed) {
        if (std::exchange(needed_, needed) != needed) emit neededChanged();
    }

signals:
    void neededChanged();

private:
    bool needed_ = true;
};

/// Decides where the transcript is scrolled to. It follows new messages until the user scrolls away
/// or selects text; then the visible text keeps its position.
class TranscriptScroll : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QQuickItem *messages MEMBER messages_ FINAL)  // the column of all messages
    Q_PROPERTY(Mode mode READ mode NOTIFY modeChanged FINAL)
    Q_PROPERTY(bool away READ isAway NOTIFY awayChanged FINAL)
public:
    enum Mode {
        Beginning,  // the first message stays visible, until all older ones are there
        Following,  // the newest message stays visible
        Reading,    // the line at the top of the view keeps its position
    };
    Q_ENUM(Mode)
    Mode mode() const { return mode_; }
    /// The last message isn't visible, and the view isn't scrolling back to it.
    bool isAway() const { return away_; }

    /// Another conversation was opened: scrolls to its end.
    Q_INVOKABLE void restart();
    Q_INVOKABLE void follow() { turnTo(Following); }
    Q_INVOKABLE void goToBeginning() { turnTo(Beginning); }
    /// Keeps the visible content in its position, for example while text is selected.
    Q_INVOKABLE void hold(double contentY);
    /// Shows the start of a message instead of the newest end, unless the user is reading something
    /// else.
    Q_INVOKABLE void showStartOf(QQuickItem *message);
    /// The view has scrolled. Changes during a layout don't count as the user's.
    Q_INVOKABLE void scrolled(double contentY);
    /// Messages far from the visible area release their content and keep their height. Not during a
    /// layout, when heights aren't final.
    Q_INVOKABLE void releaseDistant(double contentY);
    /// Updates all positions after the messages or the view have changed their size.
    Q_INVOKABLE void layOut(double contentY, bool moving);

signals:
    void modeChanged();
    void awayChanged();
    /// Sizes have changed, and the layout of the next frame begins.
    void layoutDue();
    /// The new positions: of the first message, the bounds of the view, and the view itself.
    void placed(double top, double topMargin, double contentHeight, double contentY);
    /// The visible messages have moved up, since others were added below.
    void pushedUp(double distance);
    void olderMessagesNeeded();

protected:
    void geometryChange(const QRectF &now, const QRectF &before) override;
    void updatePolish() override { emit layoutDue(); }

private:
    void turnTo(Mode mode);
    void remember(double contentY);
    double distance(const QQuickItem &message, double contentY) const;
    void prepareVisible(double contentY);
    void updateAway(double contentY);
    double below(double contentY) const;
    double margin() const;

    QQuickItem *messages_ = nullptr;
    ScrollAnchor anchor_;
    Mode mode_ = Following;
    bool away_ = false;
    bool layingOut_ = false;
};
