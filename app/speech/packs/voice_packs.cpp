/*
 * Describes two voice packs as data and connects them to the settings. The list of files comes
 * from a table in the resources; functions that convert single files or open the model are added
 * here and call into a plugin library. `VoicePack` works from these descriptions alone, and its
 * signals select or clear the voices.
 */
#include "voice_packs.h"
#include "config/env.h"
#include "config/platform.h"
#include "config/voice_settings.h"
#include "core/lazy_library.h"
#include <QFile>

// Runs when a voice loads its model, on that voice's thread, and not while the packs are set up.
// The caller owns the result.
static SpeechModel *openModel(const char *library, const QString &folder) {
    return resolveFunction<OpenSpeechModel>(library, "openSpeechModel")(folder);
}

/// The files of a pack, from the table of this build.
static QList<VoiceFile> filesOf(const QByteArray &pack) {
    QFile table(":/voices.tsv");
    table.open(QFile::ReadOnly);
    QList<VoiceFile> files;
    for (const QByteArray &line : table.readAll().split('\n')) {
        // An empty line, such as the one after a final line break, still gives one empty cell, so
        // `cells[0]` exists and the row is skipped. Rows of the pack need at least four cells; the
        // fifth may be absent.
        const QByteArrayList cells = line.split('\t');
        if (cells[0] != pack) continue;
        files += {.name = cells[1],
            .size = cells[2].toLongLong(),
            .sha256 = cells[3],
            .finished = cells.value(4)};
    }
    return files;
}

static VoiceFiles characterFiles(const Platform &platform) {
    const QString folder = platform.folder + "/voicevox";
    QList<VoiceFile> files = filesOf("voicevox");
    for (VoiceFile &file : files) {
        // Gives "dict" for "dict.tar.gz". A name without that ending comes back unchanged and
        // needs no unpacking.
        const QString archived = file.name.section(".tar.gz", 0, 0);
        if (archived == file.name) continue;
        // Stands for the whole unpacked folder: `isComplete` checks this file in place of the
        // archive.
        file.becomes = archived + "/sys.dic";
        file.prepare = [](const QString &archive) {
            resolveFunction<void(const QString &)>("voicevox_voice", "unpackInPlace")(archive);
        };
    }
    return {.folder = folder,
        .address = Env::voiceFiles(platform.server) + "/voicevox",
        .files = files,
        .open = [folder] { return openModel("voicevox_voice", folder); }};
}

static VoiceFiles koreanFiles(const Platform &platform) {
    const QString folder = platform.folder + "/supertonic";
    QList<VoiceFile> files = filesOf("supertonic");
    // A second checksum marks the files that are changed in place. The others are used as
    // downloaded.
    for (VoiceFile &file : files)
        if (!file.finished.isEmpty())
            file.prepare = [](const QString &path) {
                resolveFunction<void(const QString &)>("supertonic_voice", "patchModel")(path);
            };
    // The marker alone decides at the start whether the pack is installed. Under a new name, an
    // existing folder would count as not installed until `install` has checked its files again.
    return {.folder = folder,
        .address = Env::voiceFiles(platform.server) + "/supertonic",
        .files = files,
        .marker = ".installed-3",
        .open = [folder] { return openModel("supertonic_voice", folder); }};
}

/// Selects a voice when it has been installed, and deselects it when it has been removed.
VoicePacks::VoicePacks(const Platform &platform, VoiceSettings &voices)
    : characters(*platform.web, characterFiles(platform)),
      korean(*platform.web, koreanFiles(platform)) {
    // The handlers keep a reference to `voices`, so it must outlive the connections.
    const auto choose = [&voices](VoiceSettings::Character character) {
        voices.word.set(character).detach();
        voices.example.set(character).detach();
    };
    connect(&characters, &VoicePack::installed, this, [=] { choose(VoicevoxCharacter::zundamon); });
    connect(&characters, &VoicePack::removed, this, [=] { choose(std::nullopt); });
    connect(&korean, &VoicePack::installed, this, [&voices] {
        // Keeps an earlier choice, whereas installing the characters replaces the voices of both
        // words and examples.
        if (voices.korean.value().isEmpty()) voices.korean.set("F1").detach();
    });
    connect(&korean, &VoicePack::removed, this, [&voices] { voices.korean.set("").detach(); });
}
