#pragma once
#include <QString>

/// Instructions for the provider's web search.
QString webSearchInstruction();
