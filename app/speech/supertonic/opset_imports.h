#pragma once
#include <QByteArray>

/// Removes operator sets from a model which ONNX Runtime doesn't support. The model declares them
/// without using them.
QByteArray dropUnusedOpsetImports(const QByteArray &model);
