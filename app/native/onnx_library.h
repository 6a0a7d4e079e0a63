#pragma once
#include <QCoreApplication>

/// Path of the ONNX Runtime library of this platform.
inline QString onnxLibrary() {
    return QCoreApplication::applicationDirPath() + "/libonnxruntime.so.1.17.3";
}
