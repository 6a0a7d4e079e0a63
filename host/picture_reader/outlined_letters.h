#pragma once
#include "pixels.h"
#include <optional>

/// Whether dark pixels enclose enough light ones to be outlines: a quick test.
bool mayHaveOutline(const Pixels &pixels, float dark);

/// Light letters with a dark outline, as in films and games, as black on white. The ground may be
/// as light as they are. Empty if there are none. Outlines are darker than `dark`. In a short word,
/// strokes may look like outlines: `mayBeStrokes` takes them for such nevertheless.
std::optional<Pixels> outlinedLetters(const Pixels &pixels, float dark, bool mayBeStrokes = false);
