#pragma once
#include "core/onnx/ort_runtime.h"
#include "line_box.h"
#include <QImage>

/// Detects text lines with a neural network.
class TextLineDetector {
public:
    TextLineDetector();
    /// Ends early if `isOver` returns true.
    std::vector<LineBox> find(const QImage &picture, const std::function<bool()> &isOver) const;
    /// Finds the lines in a part of a row, whose letters may be too thin in the whole picture.
    std::vector<LineBox> findCloser(
        const QImage &picture, const LineBox &part, const std::function<bool()> &isOver) const;

private:
    OrtFloatTensor infer(const QImage &picture) const;
    OrtFloatTensor inferTiled(const QImage &picture, const std::function<bool()> &isOver) const;
    const OrtRuntime runtime_;
    const OrtSession network_;
};
