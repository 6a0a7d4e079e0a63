#include "features/assistant/transcript/transcript_scroll.h"

/// Five messages of 200 pixels in a view of 400, which behaves like a Flickable.
class View : public QObject {
public:
    View() {
        scroll.setProperty("messages", QVariant::fromValue(&messages_));
        connect(&scroll, &TranscriptScroll::placed, this,
            [this](double top, double topMargin, double contentHeight, double contentY) {
                messages_.setY(top);
                begin_ = -topMargin;
                end_ = contentHeight;
                moveTo(begin_);  // the view clamps its position when its bounds change
                moveTo(contentY);
            });
        for (int i = 0; i < 5; ++i) add(i);
        resize(400);
    }
    void add(qsizetype place) {
        auto *message = new QQuickItem(&messages_);
        message->setSize({100, 200});
        rows_.insert(place, message);
        layOut();
    }
    void grow(double by) {
        rows_.last()->setHeight(rows_.last()->height() + by);
        layOut();
    }
    void turnWheel(double by) {
        moveTo(std::clamp(contentY_ + by, begin_, end_ - scroll.height()));
    }
    void select() { scroll.hold(contentY_); }
    void press() {
        scroll.follow();
        layOut();
    }
    void goToBeginning() {
        scroll.goToBeginning();
        layOut();
    }
    void showStartOfNewest() {
        scroll.showStartOf(rows_.last());
        layOut();
    }
    void openAnother() {
        scroll.restart();
        layOut();
    }
    void resize(double height) {
        scroll.setHeight(height);
        moveTo(std::min(contentY_, end_ - height));  // clamped to the bounds of the last layout
        layOut();
    }
    /// The height of the messages below the visible area.
    double below() const {
        return messages_.y() + messages_.height() - contentY_ - scroll.height();
    }

    TranscriptScroll scroll;
    bool moving = false;

private:
    void moveTo(double contentY) {
        contentY_ = contentY;
        scroll.scrolled(contentY);
    }
    void layOut() {
        double y = 0;
        for (QQuickItem *message : rows_) {
            message->setY(y);
            y += message->height();
        }
        messages_.setHeight(y);
        scroll.layOut(contentY_, moving);
    }

    QQuickItem messages_;
    QList<QQuickItem *> rows_;
    double contentY_ = 0, begin_ = 0, end_ = 0;
};

class TestTranscriptScroll : public QObject {
    Q_OBJECT
private slots:
    void followsUntilSomebodyReads_data();
    void followsUntilSomebodyReads();
    void asksForOlderMessagesInTime();
};

using Steps = std::function<void(View &)>;
using Mode = TranscriptScroll::Mode;

void TestTranscriptScroll::followsUntilSomebodyReads_data() {
    QTest::addColumn<Steps>("steps");
    QTest::addColumn<Mode>("mode");
    QTest::addColumn<double>("below");
    const auto row = [](const char *name, Mode mode, double below, Steps steps) {
        QTest::newRow(name) << steps << mode << below;
    };
    const Mode follows = TranscriptScroll::Following, reads = TranscriptScroll::Reading;
    row("a conversation opens at its end", follows, 0, [](View &) {});
    row("another one too", follows, 0, [](View &view) {
        view.turnWheel(-300);
        view.openAnother();
    });
    row("a growing reply is followed", follows, 0, [](View &view) { view.grow(150); });
    row("it moves nobody who reads above", reads, 450, [](View &view) {
        view.turnWheel(-300);
        view.grow(150);
    });
    row("nor selected text", reads, 150, [](View &view) {
        view.select();
        view.grow(150);
    });
    row("whoever scrolls back follows again", follows, 0, [](View &view) {
        view.turnWheel(-300);
        view.turnWheel(285);
        view.grow(150);
    });
    row("so does whoever presses the button", follows, 0, [](View &view) {
        view.turnWheel(-300);
        view.press();
        view.grow(150);
    });
    row("older messages come above", reads, 300, [](View &view) {
        view.turnWheel(-300);
        view.add(0);
    });
    row("except for somebody who goes to the beginning", Mode::Beginning, 816, [](View &view) {
        view.goToBeginning();
        view.add(0);
    });
    row("also during a scroll", reads, 300, [](View &view) {
        view.moving = true;
        view.turnWheel(-300);
        view.add(0);
    });
    row("a smaller window still follows", follows, 0, [](View &view) { view.resize(250); });
    row("a larger one too", follows, 0, [](View &view) { view.resize(700); });
    row("in a smaller window the same line is read", reads, 450, [](View &view) {
        view.turnWheel(-300);
        view.resize(250);
    });
    row("a long reply is shown from its start", reads, 100, [](View &view) {
        view.grow(300);
        view.showStartOfNewest();
    });
    row("but not to somebody who reads above", reads, 600, [](View &view) {
        view.grow(300);
        view.turnWheel(-600);
        view.showStartOfNewest();
    });
    row("few messages are at the bottom", follows, 0, [](View &view) { view.resize(1500); });
}

void TestTranscriptScroll::followsUntilSomebodyReads() {
    QFETCH(Steps, steps);
    QFETCH(double, below);
    View view;
    steps(view);
    QTEST(view.scroll.mode(), "mode");
    QCOMPARE(view.below(), below);
    QCOMPARE(view.scroll.isAway(), below > 0);
}

void TestTranscriptScroll::asksForOlderMessagesInTime() {
    View view;
    const QSignalSpy asked(&view.scroll, &TranscriptScroll::olderMessagesNeeded);
    view.turnWheel(-100);
    QCOMPARE(asked.count(), 0);
    view.turnWheel(-200);
    QCOMPARE(asked.count(), 1);
}

QTEST_MAIN(TestTranscriptScroll)
#include "test_transcript_scroll.moc"
