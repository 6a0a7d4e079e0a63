#pragma once
#include "core/app_engine.h"
#include "core/view_model.h"
#include "handwriting/handwriting_recognizer.h"

struct HandwritingModelState {
    VALUE(HandwritingModelState)
    QML_VALUE_TYPE(handwritingModelState)
    FIELD(bool, ready) = false;
};

/// Whether handwriting can be read. Until it can, `HandwritingModelGate` takes the place of the
/// canvas.
class HandwritingModelReady : public ViewModel {
    VIEW_MODEL(HandwritingModelState)
public:
    // known before the first canvas opens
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

/// Fetches what is needed to read handwriting, once the learner agrees.
class HandwritingDownload : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(Phase phase READ phase NOTIFY changed FINAL)
public:
    enum Phase { Idle, Downloading, Failed };
    Q_ENUM(Phase)
    Phase phase() const { return phase_; }
    Q_INVOKABLE void offer() { ask().start(); }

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
