#pragma once
#include <QString>

/// What a model is told when it searches the web itself.
QString webSearchInstruction();
