#pragma once
#include "config/preferences.h"
#include "domain/game_ocr/game_messages.h"

/// The part of the screen that the learner chose. This device remembers it.
class ChosenArea : public QObject {
    Q_OBJECT
public:
    explicit ChosenArea(Preferences &preferences);
    void choose(const GameOcrRegion &region, const QString &program = {});
    bool isChosen() const { return region_.has_value(); }
    /// Nothing while the screens are arranged otherwise than when it was chosen.
    std::optional<GameOcrRegion> region() const;
    /// The game there. Empty when it wasn't there yet.
    const QString &program() const { return program_; }

signals:
    /// The screens were arranged anew, and now it lies nowhere.
    void lost();
    /// They are as before.
    void found();

private:
    void check();
    Preferences &preferences_;
    std::optional<GameOcrRegion> region_;
    QString arrangement_, program_;
    bool isThere_ = false;
};
