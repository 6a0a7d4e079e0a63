#include "area_selector.h"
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
        const QRect &place, QImage picture, QString hint, std::function<void(QRect)> chosen)
        : picture_(std::move(picture)), hint_(std::move(hint)), chosen_(std::move(chosen)) {
        setFlags(Qt::Tool | Qt::FramelessWindowHint | Qt::BypassWindowManagerHint);
        setCursor(Qt::CrossCursor);
        setGeometry(place);
    }

protected:
    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.drawImage(QRect({}, size()), picture_);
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
        hint.addText(28, 60, font, hint_);
        painter.strokePath(hint, QPen(Qt::black, 3, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
        painter.fillPath(hint, Qt::white);
    }
    void mousePressEvent(QMouseEvent *event) override {
        from_ = event->position();
        area_ = {};
        update();
    }
    void mouseMoveEvent(QMouseEvent *event) override {
        if (from_)
            area_ =
                QRectF(*from_, event->position()).normalized().toAlignedRect() & QRect({}, size());
        update();
    }
    void mouseReleaseEvent(QMouseEvent *event) override {
        mouseMoveEvent(event);
        from_.reset();
        // ignore clicks
        if (area_.width() >= 8 && area_.height() >= 8) chosen_(area_.translated(position()));
    }

private:
    const QImage picture_;
    const QString hint_;
    const std::function<void(QRect)> chosen_;
    std::optional<QPointF> from_;
    QRect area_;
};

}  // namespace

AreaSelector::~AreaSelector() = default;

Task<std::optional<QRect>> AreaSelector::choose(QString language) {
    chosen_ = std::make_unique<Promise<std::optional<QRect>>>();
    const auto chosen = chosen_->wait();
    Texts texts;
    texts.setLocaleRaw(language);
    const QString hint = GameOcrTexts(texts).areaHint();
    const Run choice = choices_.start();
    QList<QRect> places;
    for (const QScreen *screen : QGuiApplication::screens()) places += screen->geometry();
    std::vector<std::unique_ptr<QWindow>> windows;
    for (const QRect &place : places) {
        const QImage picture =
            co_await capturer_.run([pixels = pixelsOf(place)](ScreenCapturer &capturer) {
                return capturer.capture(pixels);
            });
        windows.push_back(std::make_unique<SelectionWindow>(
            place, picture, hint, [this](QRect area) { finish(area); }));
    }
    if (choice.superseded() || windows.empty()) co_return std::nullopt;
    windows_ = std::move(windows);
    for (const auto &window : windows_) window->show();
    windows_[0]->setKeyboardGrabEnabled(true);  // for Escape, since the game keeps the focus
    qGuiApp->installEventFilter(this);
    co_return co_await chosen;
}

bool AreaSelector::eventFilter(QObject *, QEvent *event) {
    if (event->type() != QEvent::KeyPress) return false;
    if (static_cast<QKeyEvent *>(event)->key() == Qt::Key_Escape) cancel();
    return true;
}

void AreaSelector::finish(std::optional<QRect> area) {
    choices_.cancel();
    if (!chosen_) return;
    qGuiApp->removeEventFilter(this);
    for (auto &window : windows_) {
        window->hide();
        // deleted later, since one of its events may be calling us
        window.release()->deleteLater();
    }
    windows_.clear();
    std::exchange(chosen_, nullptr)->set(area);
}
