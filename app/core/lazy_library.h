#pragma once
#include <QCoreApplication>
#include <QLibrary>
#include <stdexcept>

/// A function of a library beside the program. The library is loaded when it is first asked for,
/// with all that it brings along.
template <class Function>
Function &resolveFunction(const char *library, const char *name) {
    QLibrary file(QCoreApplication::applicationDirPath() + "/" + library);
    const auto found = reinterpret_cast<Function *>(file.resolve(name));
    if (!found) throw std::runtime_error(file.errorString().toStdString());
    return *found;
}
