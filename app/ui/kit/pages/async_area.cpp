#include "async_area.h"
#include "data/http/describe_error.h"
#include <QGuiApplication>

using namespace std::chrono_literals;

AsyncArea::AsyncArea()
    : delay_(300ms,
          [this] {
              hold_.start();
              enter(Placeholder);
          }),
      hold_(200ms, [this] { updateStage(); }) {
    setFlag(ItemIsFocusScope);
    connect(qGuiApp, &QGuiApplication::applicationStateChanged, this,
        [this](Qt::ApplicationState state) {
            if (state == Qt::ApplicationActive && isVisible()) expire();
        });
}

void AsyncArea::setOf(ViewModel *model) {
    if (of_) of_->disconnect(this);
    of_ = model;
    if (of_) connect(of_, &ViewModel::changed, this, &AsyncArea::updateStage);
    emit ofChanged();
    updateStage();
}

void AsyncArea::setEmpty(bool empty) {
    if (std::exchange(empty_, empty) == empty) return;
    emit emptyChanged();
    updateStage();
}

void AsyncArea::setHasPlaceholder(bool has) {
    hasPlaceholder_ = has;
    updateStage();
}

void AsyncArea::componentComplete() {
    QQuickItem::componentComplete();
    updateStage();
}

void AsyncArea::itemChange(ItemChange change, const ItemChangeData &data) {
    QQuickItem::itemChange(change, data);
    if (change == ItemVisibleHasChanged && !isVisible()) expire();
    if (change == ItemVisibleHasChanged || change == ItemSceneChange) updateStage();
}

void AsyncArea::expire() {
    if (changesElsewhere_ && of_) of_->refresh();
}

/// Doesn't show an error of previous parameters while those for the new ones are loading.
void AsyncArea::updateStage() {
    // invisible, so load nothing; the parts of a destroyed page count as visible
    if (!of_ || !isComponentComplete() || !isVisible() || !window()) return delay_.stop();
    of_->loadIfStale();
    const auto status = of_->status();
    const bool loading = status == ViewModel::Loading ||
        (status == ViewModel::Ready && empty_ && of_->isBeingReplaced());
    if (!loading) delay_.stop();
    else if (hasPlaceholder_ && stage_ != Placeholder && !delay_.isActive()) delay_.start();

    const bool missed = status == ViewModel::Ready && of_->failure();
    if (missed && !std::exchange(missed_, missed)) emit refreshMissed();
    missed_ = missed;

    if (stage_ == Placeholder && (loading || hold_.isActive())) return;
    enter(loading                         ? (hasPlaceholder_ ? Nothing : Indicator)
            : status == ViewModel::Failed ? Failure
                                          : Content);
}

void AsyncArea::enter(Stage stage) {
    if (std::exchange(stage_, stage) != stage || stage == Failure) emit changed();
}

QString AsyncArea::failure() const {
    return of_ && of_->failure() ? describeError(of_->failure()) : QString();
}
