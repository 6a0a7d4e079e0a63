#pragma once
#include <QString>

/// The learner who is signing out. Questions name them, since somebody else may read those.
struct LeavingLearner {
    QString nickname;  // or empty
};
