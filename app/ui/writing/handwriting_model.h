#pragma once
#include "core/app_engine.h"
#include "core/view_model.h"
#include "handwriting/handwriting_recognizer.h"

struct HandwritingModelState {
    VALUE(HandwritingModelState)
    QML_VALUE_TYPE(handwritingModelState)
    FIELD(bool, ready) = false;
};

/// Whether handwriting recognition is available. Until then, `HandwritingModelGate` replaces the
/// canvas.
class HandwritingModelReady : public ViewModel {
    VIEW_MODEL(HandwritingModelState)
public:
    // loads at once, so that the result is available for the first canvas
    explicit HandwritingModelReady(HandwritingRecognizer &recognizer) : recognizer(recognizer) {
        loadIfStale();
    }
    void markDownloaded() { publish({.ready = true}); }
    HandwritingRecognizer &recognizer;

private:
    Task<> load(Run) override {
        const bool ready = co_await recognizer.isModelReady();
        publish({.ready = ready});
    }
};

/// Downloads the model for handwriting recognition after confirmation.
class HandwritingDownload : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(Phase phase READ phase NOTIFY changed FINAL)
public:
    enum Phase { Idle, Downloading, Failed };
    Q_ENUM(Phase)
    Phase phase() const { return phase_; }
    Q_INVOKABLE void offer() { ask().detach(); }

signals:
    void changed();

private:
    Task<> ask();
    void enter(Phase phase) {
        phase_ = phase;
        emit changed();
    }
    Phase phase_ = Idle;
};
