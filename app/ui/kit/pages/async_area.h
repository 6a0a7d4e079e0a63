#pragma once
#include "core/single_shot_timer.h"
#include "core/view_model.h"
#include <QQuickItem>

/// Selects what to show for a view model that loads: content, placeholder or error. The placeholder
/// only appears after a delay, and then stays for a minimum time, to avoid flicker. Nothing loads
/// while the area is invisible. What also `changesElsewhere`, such as on another device, is loaded
/// again when the learner comes back to the page or to the application.
class AsyncArea : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(ViewModel *of READ of WRITE setOf NOTIFY ofChanged FINAL)
    Q_PROPERTY(bool empty READ isEmpty WRITE setEmpty NOTIFY emptyChanged FINAL)
    Q_PROPERTY(bool hasPlaceholder READ hasPlaceholder WRITE setHasPlaceholder NOTIFY changed FINAL)
    Q_PROPERTY(bool changesElsewhere MEMBER changesElsewhere_ FINAL)
    Q_PROPERTY(Stage stage READ stage NOTIFY changed FINAL)
    Q_PROPERTY(QString failure READ failure NOTIFY changed FINAL)
public:
    enum Stage { Nothing, Indicator, Placeholder, Failure, Content };
    Q_ENUM(Stage)

    AsyncArea();
    ViewModel *of() const { return of_; }
    void setOf(ViewModel *model);
    /// Loaded without content.
    bool isEmpty() const { return empty_; }
    void setEmpty(bool empty);
    bool hasPlaceholder() const { return hasPlaceholder_; }
    void setHasPlaceholder(bool has);
    Stage stage() const { return stage_; }
    QString failure() const;

signals:
    void ofChanged();
    void emptyChanged();
    void changed();
    /// A refresh failed. The old content stays visible.
    void refreshMissed();

protected:
    void componentComplete() override;
    void itemChange(ItemChange change, const ItemChangeData &data) override;

private:
    void expire();
    void updateStage();
    void enter(Stage stage);

    QPointer<ViewModel> of_;
    bool empty_ = false, hasPlaceholder_ = false, missed_ = false, changesElsewhere_ = false;
    SingleShotTimer delay_, hold_;
    Stage stage_ = Nothing;
};
