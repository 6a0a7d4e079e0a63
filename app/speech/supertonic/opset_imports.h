#pragma once
#include <QByteArray>

/// Takes out of a model the sets of operators that ONNX Runtime doesn't have. The model names but
/// doesn't use them.
QByteArray dropUnusedOpsetImports(const QByteArray &model);
