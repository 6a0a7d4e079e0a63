#pragma once
#include "appearance.h"
#include "wheel_scroll_filter.h"
#include "composition_filter.h"
#include "input_modality.h"
#include "notices.h"
#include "stale_press_filter.h"
#include "tour_anchors.h"

class SystemAppearance;

/// What the controls need in each running instance: its look, its notices, its places for tours,
/// the pictures they are drawn with, and filters for what input methods, wheels and impatient
/// presses would do too much.
struct Kit {
    explicit Kit(AppEngine &engine);
    /// What the learner wishes for the whole desktop holds here too.
    void follow(const SystemAppearance &desktop);

    Appearance appearance;
    Notices notices;
    TourAnchors tourAnchors;
    CompositionFilter compositionFilter;
    InputModality inputModality;
    StalePressFilter stalePressFilter;
    WheelScrollFilter wheelScrollFilter;
};
