#pragma once
#include "core/task.h"

struct Ui;

/// Asks how words are to be added, and leads there.
Task<> askHowToAdd(QObject &owner, const Ui &ui);
