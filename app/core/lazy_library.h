#pragma once
#include <QCoreApplication>
#include <QLibrary>
#include <stdexcept>

/// Returns a function of a library in the program's folder, which is loaded on the first call
/// together with its dependencies.
template <class Function>
Function &resolveFunction(const char *library, const char *name) {
    QLibrary file(QCoreApplication::applicationDirPath() + "/" + library);
    const auto found = reinterpret_cast<Function *>(file.resolve(name));
    if (!found) throw std::runtime_error(file.errorString().toStdString());
    return *found;
}
