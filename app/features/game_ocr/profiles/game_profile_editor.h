#pragma once
#include "game_profile_bridge.h"
#include "core/view_model.h"
#include "domain/game_ocr/area_keys.h"
#include "features/game_ocr/game_note.h"
#include <QRectF>

class GameProfileController;
class Session;
struct Ui;

struct GameProfileEditorState {
    VALUE(GameProfileEditorState)
    QML_VALUE_TYPE(gameProfileEditorState)
    FIELD(QList<GameProfileTarget>, targets);  // currently available
    FIELD(CaptureProfile, profile);            // with all changes
    FIELD(bool, seesAll) = true;               // some desktops hide a part of the windows
    FIELD(bool, edited) = false;               // for confirming the loss of unsaved changes
    FIELD(QString, redrawn);                   // ID of the region to redraw
    FIELD(bool, looking) = true;               // loading targets or a preview
    FIELD(bool, saving) = false;
    FIELD(QString, code);
    Q_PROPERTY(int note READ note FINAL)
    int note() const { return profileNoteOf(code); }
};

/// Editor for a game profile.
class GameProfileEditor : public ViewModel {
    VIEW_MODEL(GameProfileEditorState)
    Q_PROPERTY(QVariant picture READ picture NOTIFY pictured FINAL)
    Q_PROPERTY(QSizeF pictureSize READ pictureSize NOTIFY pictured FINAL)
    Q_PROPERTY(QVariantMap places READ places NOTIFY pictured FINAL)
public:
    GameProfileEditor(
        GameProfileController &profiles, Session &session, const CaptureProfile &profile);
    /// Screenshot of the target.
    QVariant picture() const {
        return preview_.picture.isNull() ? QVariant() : QVariant(preview_.picture);
    }
    QSizeF pictureSize() const { return preview_.picture.size(); }
    /// Where the regions that were drawn in an earlier picture are in this one, by ID.
    QVariantMap places() const { return places_; }

    Q_INVOKABLE void findTargets() { loadTargets(looks_.start()).detach(); }
    Q_INVOKABLE void choose(const QString &targetId);
    /// Changes an area of the picture with the keyboard.
    Q_INVOKABLE QRectF steer(const QRectF &area, int key, int modifiers) const {
        return areaAfterKey(area, {0, 0, 1, 1}, key, Qt::KeyboardModifiers(modifiers));
    }
    /// Adds a region, relative to the image. Ignores very small ones, which come from clicks.
    Q_INVOKABLE void draw(const QRectF &frame);
    Q_INVOKABLE void redraw(const QString &id) {
        change([&](auto &next) { next.redrawn = next.redrawn == id ? QString() : id; });
    }
    /// Changes the state without a signal, which would disturb the text field.
    Q_INVOKABLE void rename(int place, const QString &label) {
        state_.profile.regions[place].label = label;
        emit renamed(place, label);
    }
    /// Selects the recognition method, and asks for consent before images of the region are sent.
    Q_INVOKABLE void readBy(const QString &id, int mode) {
        chooseMode(id, GameRegionAiMode::Value(mode)).detach();
    }
    Q_INVOKABLE void move(int place, int by) {
        edit([&](auto &regions) { regions.move(place, place + by); });
    }
    Q_INVOKABLE void removeRegion(int place) {
        edit([&](auto &regions) { regions.removeAt(place); });
    }
    Q_INVOKABLE void save(const QString &name) { saveProfile(name).detach(); }
    Q_INVOKABLE void remove() { askToRemove().detach(); }

signals:
    void pictured();
    void renamed(int place, const QString &label);

private:
    void edit(auto how) {
        change([&](auto &next) {
            how(next.profile.regions);
            next.edited = true;
        });
    }
    Task<> loadTargets(Run run);
    Task<> picture(Run run, GameProfileTarget target);
    Task<> chooseMode(QString regionId, GameRegionAiMode::Value mode);
    Task<> saveProfile(QString name);
    Task<> askToRemove();
    void show(const GamePreview &preview);
    void finish(const QString &code);
    GameProfileController &profiles_;
    Session &session_;
    const Ui &ui_;
    const CaptureProfile saved_;
    GamePreview preview_;
    QVariantMap places_;
    LatestOnly looks_;
};
