#pragma once
#include "config/preferences.h"
#include "core/single_shot_timer.h"
#include "domain/game_ocr/game_messages.h"
#include "screen_capturer.h"

/// How the selected area is stored, with the fields of its `GameWindow`. Later fields are
/// `OPTIONAL`, since what earlier versions have stored lacks them.
struct StoredArea {
    VALUE(StoredArea)
    FIELD(GameOcrRegion, region) = {};
    FIELD(GameOcrRegion, pixels) = {};
    FIELD(QString, screenLayout);
    FIELD(QString, program);
    FIELD(QString, title);
    FIELD(GameOcrRegion, place) = {};
    FIELD(QString, latestTitle);
    FIELD(GameOcrRegion, latestPlace) = {};
    FIELD(GameOcrRegion, content) = {};
};

/// The screen area that the learner has selected. Stored on this device, for each learner.
class SelectedArea : public QObject {
    Q_OBJECT
public:
    explicit SelectedArea(Preferences &preferences);
    ~SelectedArea() override;
    /// Replaces the area by that of the learner who has signed in.
    void open(const QString &learner);
    void select(const GameOcrRegion &region, const GameWindow &game = {});
    bool isSelected() const { return region_.has_value(); }
    /// Nothing if the screen layout has changed since the selection, unless it follows a game.
    std::optional<GameOcrRegion> region() const;
    /// Where it was selected, in physical pixels.
    QRect pixels() const { return pixels_; }
    /// The game in the area. Empty if it was selected before the game was started.
    const GameWindow &game() const { return game_; }
    /// Remembers the latest title and place of the game, to recognize it after a restart.
    void follow(const GameWindow &game);

signals:
    /// The screen layout has changed, so that the area is invalid.
    void lost();
    /// The original screen layout is back.
    void found();

private:
    void check();
    void load();
    void save();
    Preferences &preferences_;
    QString key_;
    std::optional<GameOcrRegion> region_;
    QRect pixels_;
    QString screenLayout_;
    GameWindow game_;
    bool isValid_ = false;
    // throttles saving, since some titles change all the time
    SingleShotTimer saveTimer_{std::chrono::seconds(10), [this] { save(); }};
};
