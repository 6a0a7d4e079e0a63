#include "shader_cache.h"
#include <QDir>
#include <QFile>
#include <QStandardPaths>
#include <cerrno>
#include <fcntl.h>

void allocateShaderCache() {
    const qint64 enough = 2 << 20;  // Mesa shortens it
    const QString folder = qEnvironmentVariable("MESA_SHADER_CACHE_DIR",
        QStandardPaths::writableLocation(QStandardPaths::GenericCacheLocation));
    QFile index(folder + "/mesa_shader_cache/index");
    const bool isOpen =
        QDir().mkpath(folder + "/mesa_shader_cache") && index.open(QFile::ReadWrite);
    const qint64 size = index.size() ? index.size() : enough;
    if (!isOpen || (::fallocate(index.handle(), 0, 0, size) < 0 && errno == ENOSPC))
        qputenv("MESA_SHADER_CACHE_DISABLE", "true");
}
