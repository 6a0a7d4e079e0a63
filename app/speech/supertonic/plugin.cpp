#include "core/atomic_file.h"
#include "native/onnx_library.h"
#include "opset_imports.h"
#include "supertonic_model.h"
#include <QFile>
#include <thread>

extern "C" Q_DECL_EXPORT SpeechModel *openSpeechModel(const QString &folder) {
    try {
        return new SupertonicModel(
            folder, onnxLibrary(), std::thread::hardware_concurrency() >= 6 ? 3 : 2);
    } catch (const std::exception &failure) {
        throw std::runtime_error(std::string("supertonic load failed: ") + failure.what());
    }
}

/// Patches a downloaded model in place.
extern "C" Q_DECL_EXPORT void patchModel(const QString &path) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) throw std::runtime_error(file.errorString().toStdString());
    const QByteArray mended = dropUnusedOpsetImports(file.readAll());
    if (!writeAtomically(path, mended))
        throw std::runtime_error("The patched model can't be written");
}
