#include <QDir>
#include <archive.h>
#include <archive_entry.h>

static void check(int result, archive *file) {
    if (result < ARCHIVE_WARN)
        throw std::runtime_error(
            archive_error_string(file) ? archive_error_string(file) : "The archive can't be read");
}

static void unpack(const QString &path, const QString &folder) {
    const std::unique_ptr<archive, decltype(&archive_read_free)> file(
        archive_read_new(), archive_read_free);
    archive_read_support_filter_gzip(file.get());
    archive_read_support_format_tar(file.get());
    check(archive_read_open_filename(file.get(), path.toUtf8(), 1 << 16), file.get());
    archive_entry *entry = nullptr;
    for (int result; (result = archive_read_next_header(file.get(), &entry)) != ARCHIVE_EOF;) {
        check(result, file.get());
        if (archive_entry_filetype(entry) != AE_IFREG) continue;
        const QString name = QString::fromUtf8(archive_entry_pathname(entry));
        if (name.startsWith('/') || name.split('/').contains(".."))
            throw std::runtime_error("The archive names a file outside its folder");
        QDir().mkpath(QFileInfo(folder + "/" + name).path());
        QFile made(folder + "/" + name);
        if (!made.open(QIODevice::WriteOnly))
            throw std::runtime_error(made.errorString().toStdString());
        check(archive_read_data_into_fd(file.get(), made.handle()), file.get());
    }
}

/// Unpacks an archive into its folder and deletes it. Its contents are moved there at the end, so
/// that an interrupted run leaves nothing incomplete.
extern "C" Q_DECL_EXPORT void unpackInPlace(const QString &path) {
    QDir half(path + ".half"), home(QFileInfo(path).path());
    half.removeRecursively();
    const auto tidyUp = qScopeGuard([&half] { half.removeRecursively(); });
    unpack(path, half.path());
    for (const QString &name : half.entryList(QDir::Dirs | QDir::Files | QDir::NoDotAndDotDot)) {
        QDir(home.filePath(name)).removeRecursively();
        if (!QDir().rename(half.filePath(name), home.filePath(name)))
            throw std::runtime_error("The unpacked files can't be written");
    }
    QFile::remove(path);
}
