#pragma once
#include <QCoreApplication>

/// The file of ONNX Runtime that was made for this system.
inline QString onnxLibrary() {
    return QCoreApplication::applicationDirPath() + "/libonnxruntime.so.1.17.3";
}
