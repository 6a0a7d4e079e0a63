#pragma once
#include "letter_changes.h"
#include <QHash>
#include <chrono>

/// Follows the text in an area of a game, line by line. A line may appear letter by letter, and is
/// recognized again and again while it stands, with small differences. Visual novels add each
/// sentence to those that are there.
class LineFollower {
public:
    using Time = std::chrono::steady_clock::time_point;
    enum class News {
        None,
        Hidden,      // no text is visible any more
        SameLine,    // it was read further, or better
        AnotherLine  // or the same one is visible again
    };
    /// An image of which only some are recognized. Tells how long each has stood, and whether its
    /// text is moving.
    void glance(const QImage &picture, Time at);
    /// Whether the page was between two places, where nothing of it counts.
    bool isGliding() const { return isGliding_; }
    /// Must be called for each image that differs from the one before.
    News see(SeenText now, Time at = std::chrono::steady_clock::now());
    /// The same while the image doesn't change.
    News wait(Time at = std::chrono::steady_clock::now());

    /// The last text is gone, and counts even if it couldn't be seen again, unless its page was
    /// scrolling.
    News leave();
    /// The image hasn't changed until then, either, but isn't worth a decision yet.
    void stand(Time at = std::chrono::steady_clock::now());

    /// The last text was none of the lines. What the next image shows is another one.
    void forget() { isForgotten_ = true; }

    /// Called when somebody else speaks: the text is another line, even if it begins with the last
    /// one. Returns false while it isn't complete, and on a page, which needs no name for that.
    bool startAnotherLine();

    /// Whether other letters stand in a later image where the last text was. This is told without
    /// recognizing them. If only the last ones are gone, the next line may begin alike.
    bool isReplacedIn(const QImage &picture, Time at = std::chrono::steady_clock::now());

    /// Whether somebody is silent, or says marks only: ……。
    bool isSilence() const { return isSilence_; }
    /// The current line.
    QString line() const { return line_; }
    /// Whether it stands above an earlier one, as a menu does.
    bool isCovering() const;
    /// Whether it is an earlier one, which something else has covered.
    bool isUncovered() const { return isUncovered_; }
    /// Where it begins, if there are sentences above it.
    QString place() const {
        return begin_.isNull() ? QString() : QString("@%1,%2").arg(begin_.x()).arg(begin_.y());
    }
    /// Whether the last text may be another line, but must be seen again to count. This should
    /// happen soon: it may be gone in a moment.
    bool isUnconfirmed() const { return isUnconfirmed_; }
    /// Whether the line may still be incomplete.
    bool isAppearing() const { return isUnconfirmed_ || isNew_; }
    /// The part of the last image with the current line, without the sentences above.
    QImage partOf(const QImage &picture) const;

private:
    struct Page {
        SeenText shown;  // in which the last line was read
        QPointF begin;   // of that
        QString line;
        int settled = 0;  // as below
        bool isBesideMenu = false;
        bool isBelowMenu = false;
    };
    void leaveOutOlder(SeenText &now);
    static QString textFrom(SeenText text, QPointF begin);
    QString textFrom(QPointF begin) const { return textFrom(now_, begin); }
    /// Where the current line begins in the last image.
    QPointF beginNow() const { return begin_.isNull() ? begin_ : begin_ + changes_.moved; }
    bool isResized();
    bool isMisread() const;
    bool hasFadedIn() const;
    News readWhole();
    bool isAnotherLine() const;
    bool isComplete() const;
    bool hasLeft() const;
    bool beginsRow() const;
    News decide();
    News replace();
    void cover();
    static bool mayBeRepeated(const Page &page);
    void forgetReplaced();
    LetterChanges changesSince(const Page &page) const;
    News uncover(const Page &page, const LetterChanges &since);
    News keep();
    News grow();
    News confirm();
    void clear(Time at) { isCleared_ = true, clearedAt_ = at; }
    News take(News news, QPointF begin);
    News improve(const QString &line);

    SeenText shown_, now_;  // in which the current line was read, and the last one
    SeenText older_;        // what stands below the line, but stood there before it
    QPointF begin_;         // of the line in the first
    QString line_;
    LetterChanges changes_;   // between them
    QImage still_;            // the last one that differs from those before
    Time since_, glancedAt_;  // of that, and of the last one
    int different_ = 0;       // images in a row, as over a film
    bool moves_ = false;      // the page did between the last two images
    Time movesSince_;
    Time at_, addedAt_, grewAt_;         // of the last call, and of letters that are new or count
    bool isNew_ = false;                 // the last call has changed the line
    std::chrono::milliseconds stood_{};  // how long the line has stood without new letters
    bool isRepeated_ = false;            // the last text was read twice
    bool isGliding_ = false;
    int weight_ = 0;             // of the last reading; none if the image was the same
    bool isBesideMenu_ = false;  // the menu that has just opened leaves the line visible
    bool isSilence_ = false, isForgotten_ = false;
    bool isHidden_ = false, isUnconfirmed_ = false;
    bool isCleared_ = false;  // other letters, or none, have stood in the place of the line since
    Time clearedAt_;
    QList<Page> covered_;   // by what may be closed again
    int settled_ = 0;       // lines in a row that took the place of the one before
    bool isTyped_ = false;  // lines appear letter by letter
    bool isUncovered_ = false;
    // whether the game adds sentences to those that are there, and did so before the current line
    bool isPage_ = false, wasPage_ = false;
    QHash<QString, int> readings_;  // of the current line: how often each was read
};
