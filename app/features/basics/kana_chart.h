#pragma once
#include "core/view_model.h"
#include "domain/basics/kana_table.h"

/// The kana chart of a script.
class KanaChart : public ViewModel {
    VIEW_MODEL(KanaTable)
public:
    explicit KanaChart(KanaScript script) : ViewModel(Ready), state_(KanaTable::of(script)) {}
};
