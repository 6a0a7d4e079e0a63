#pragma once
#include "learner.h"

/// A page in a certain state.
struct Scene {
    QString name;
    std::function<void(Learner &)> prepare;
};
using Scenes = std::vector<Scene>;

/// Opens a page and waits until it has loaded.
void open(Learner &learner, const QString &location);

// The scenes of each feature are in a separate file.
Scenes assistantScenes(DevServer &server);
Scenes assistantSetupScenes(DevServer &server);
Scenes basicsScenes(DevServer &server);
Scenes gameOcrScenes(DevServer &server);
Scenes practiceScenes(DevServer &server);
Scenes progressScenes(DevServer &server);
Scenes quizScenes(DevServer &server);
Scenes scanScenes(DevServer &server);
Scenes settingsScenes(DevServer &server);
Scenes tourScenes(DevServer &server);
Scenes wordbookScenes(DevServer &server);
Scenes wordScenes(DevServer &server);
