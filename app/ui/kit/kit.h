#pragma once
#include "appearance.h"
#include "notices.h"

/// What the controls need in each running instance: its look, its notices, and the pictures they are drawn with.
struct Kit {
    explicit Kit(AppEngine &engine);
    Appearance appearance;
    Notices notices;
};
