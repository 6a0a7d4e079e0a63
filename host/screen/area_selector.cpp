/*
 * Shows a screenshot on each screen and lets the learner mark an area on it. choose() captures all
 * screens, shows the windows and waits for a promise, which finish() fulfils with the area, or
 * with nothing after a cancellation. Mouse events reach the window under the pointer, while an
 * event filter on the application passes the keys to the first window.
 */
#include "area_selector.h"
#include "domain/game_ocr/area_keys.h"
#include "game_ocr_texts.h"
#include "screens.h"
#include <QGuiApplication>
#include <QMouseEvent>
#include <QPainter>
#include <QPainterPath>
#include <QRasterWindow>
#include <QScreen>

namespace {

/// Covers a screen with its own screenshot while an area is being selected.
class SelectionWindow : public QRasterWindow {
public:
    SelectionWindow(
        const QRect &place, QImage picture, QStringList hints, std::function<void(QRect)> chosen)
        : picture_(std::move(picture)), hints_(std::move(hints)), chosen_(std::move(chosen)) {
        setFlags(Qt::Tool | Qt::FramelessWindowHint | Qt::BypassWindowManagerHint);
        setCursor(Qt::CrossCursor);
        setGeometry(place);
    }
    void take(const QKeyEvent &key) {
        const bool isEnter = key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter;
        // Enter without an area is handled like any other key.
        if (isEnter && !area_.isEmpty()) finish();
        else area_ = areaAfterKey(area_, QRectF({}, size()), key.key(), key.modifiers());
        update();
    }
    QRectF area() const { return area_; }

protected:
    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.drawImage(QRect({}, size()), picture_);
        // Darkens the screenshot by a fifth (51 of 255), so that the lighter area stands out.
        painter.fillRect(QRect({}, size()), QColor(0, 0, 0, 51));
        if (!area_.isEmpty()) {
            painter.fillRect(area_, QColor(255, 255, 255, 31));
            painter.setPen(QPen(Qt::white, 2));
            painter.drawRect(area_);
        }
        QFont font("Quelta Gothic");
        font.setPixelSize(20);
        font.setWeight(QFont::DemiBold);
        QPainterPath hint;
        for (int i = 0; i < hints_.size(); ++i) hint.addText(28, 60 + 32 * i, font, hints_[i]);
        // The outline comes first, so that the white letters cover its inner half and stay legible
        // on any picture.
        painter.strokePath(hint, QPen(Qt::black, 3, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
        painter.fillPath(hint, Qt::white);
    }
    void mousePressEvent(QMouseEvent *event) override {
        from_ = event->position();
        area_ = {};
        update();
    }
    void mouseMoveEvent(QMouseEvent *event) override {
        // Moves without a pressed button select nothing. What is dragged beyond the window is cut
        // off: from x = 700 to 900 in a window 800 wide, the area is 100 wide.
        if (from_)
            area_ =
                QRectF(*from_, event->position()).normalized().toAlignedRect() & QRect({}, size());
        update();
    }
    void mouseReleaseEvent(QMouseEvent *event) override {
        // Takes the place of the release into the area, which works only while `from_` is set.
        mouseMoveEvent(event);
        from_.reset();
        finish();
    }

private:
    void finish() {
        // The area is relative to the window, and its position makes it one of the desktop: x =
        // 100 on a screen that begins at 1920 becomes 2020. After a smaller area than 8 x 8 the
        // windows stay open.
        const QRect area = area_.toAlignedRect();
        // ignore clicks
        if (area.width() >= 8 && area.height() >= 8) chosen_(area.translated(position()));
    }
    const QImage picture_;
    const QStringList hints_;
    const std::function<void(QRect)> chosen_;
    // Where the button was pressed, and empty while it isn't held.
    std::optional<QPointF> from_;
    QRectF area_;
};

}  // namespace

AreaSelector::~AreaSelector() = default;

Task<std::optional<QRect>> AreaSelector::choose(QString language) {
    chosen_ = std::make_unique<Promise<std::optional<QRect>>>();
    // Taken before the first wait, since finish() may remove the promise while the screens are
    // being captured.
    const auto chosen = chosen_->wait();
    texts_.setLocaleRaw(language);
    const GameOcrTexts t(texts_);
    const QStringList hints{t.areaHint(), t.areaKeys()};
    const Run choice = choices_.start();
    // Copied, because a screen can be unplugged during the captures and its pointer would dangle.
    QList<QRect> places;
    for (const QScreen *screen : QGuiApplication::screens()) places += screen->geometry();
    std::vector<std::unique_ptr<QWindow>> windows;
    for (const QRect &place : places) {
        const QImage picture =
            co_await capturer_.run([pixels = pixelsOf(place)](ScreenCapturer &capturer) {
                return capturer.capture(pixels);
            });
        // Not shown until all screens are captured, or a window could appear in the screenshot of
        // the next one.
        windows.push_back(std::make_unique<SelectionWindow>(
            place, picture, hints, [this](QRect area) { finish(area); }));
    }
    // A cancellation during the captures supersedes this choice, and its windows are dropped
    // without having been shown.
    if (choice.superseded() || windows.empty()) co_return std::nullopt;
    windows_ = std::move(windows);
    for (const auto &window : windows_) window->show();
    windows_[0]->setKeyboardGrabEnabled(true);  // since the game keeps the focus
    qGuiApp->installEventFilter(this);
    emit told(hints.join('\n'));
    co_return co_await chosen;
}

bool AreaSelector::eventFilter(QObject *, QEvent *event) {
    if (event->type() != QEvent::KeyPress) return false;
    const auto &key = static_cast<QKeyEvent &>(*event);
    // There is a first window whenever the filter is active: it is installed after `windows_` is
    // filled and removed before it is cleared.
    auto &window = static_cast<SelectionWindow &>(*windows_[0]);
    const QRectF before = window.area();
    if (key.key() == Qt::Key_Escape) cancel();
    else window.take(key);
    // `window` is still valid after a key that ended the selection, since finish() only schedules
    // its deletion.
    if (window.area() != before) emit told(placeOf(window.area(), window.size()));
    return true;
}

QString AreaSelector::placeOf(const QRectF &area, QSize whole) const {
    const auto percent = [](double place, int length) { return qRound(100 * place / length); };
    return GameOcrTexts(texts_).areaPlace(percent(area.left(), whole.width()),
        percent(area.top(), whole.height()), percent(area.right(), whole.width()),
        percent(area.bottom(), whole.height()));
}

void AreaSelector::finish(std::optional<QRect> area) {
    choices_.cancel();
    // Makes a second call harmless, such as cancel() when nothing is being selected.
    if (!chosen_) return;
    qGuiApp->removeEventFilter(this);
    for (auto &window : windows_) {
        window->hide();
        // deleted later, since one of its events may be calling us
        window.release()->deleteLater();
    }
    windows_.clear();
    if (area) emit told(GameOcrTexts(texts_).regionReady());
    // `chosen_` is emptied before the waiting code goes on, which may start another choice at
    // once.
    std::exchange(chosen_, nullptr)->set(area);
}
