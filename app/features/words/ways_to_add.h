#pragma once
#include "core/task.h"

struct Ui;

/// Asks how to add words, and opens the page for that.
Task<> askHowToAdd(QObject &owner, const Ui &ui);
