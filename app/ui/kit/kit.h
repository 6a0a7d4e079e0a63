#pragma once
#include "appearance.h"
#include "notices.h"
#include "tour_anchors.h"

/// What the controls need in each running instance: its look, its notices, its places for tours, and the pictures they are drawn with.
struct Kit {
    explicit Kit(AppEngine &engine);
    Appearance appearance;
    Notices notices;
    TourAnchors tourAnchors;
};
