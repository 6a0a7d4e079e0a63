#include "voice_packs.h"
#include "config/env.h"
#include "config/surroundings.h"
#include "config/voice_settings.h"
#include "core/late_library.h"
#include "korean_files.h"

static SpeechModel *openModel(const char *library, const QString &folder) {
    return functionOf<OpenSpeechModel>(library, "openSpeechModel")(folder);
}

/// The digests are those of the stand-ins that the development server has.
static VoiceFiles characterFiles(const Surroundings &around) {
    const QString folder = around.folder + "/voicevox", dictionary = "open_jtalk_dic_utf_8-1.11";
    const auto unpack = [](const QString &archive) {
        functionOf<void(const QString &)>("voicevox_voice", "unpackBeside")(archive);
    };
    return {.folder = folder,
        .address = Env::voiceFiles(around.server) + "/voicevox",
        .files = {{.name = dictionary + ".tar.gz",
                      .size = 59,
                      .sha256 = "0402b3daec75de46e76d2c2d1a990a74d667a5a173b565f7a4810dac8c2fe600",
                      .finished =
                          "8424da971e428dbafc4c88e22945b03d0b2b2c46933cce41e60dacec51a59cfe",
                      .becomes = dictionary + "/sys.dic",
                      .prepare = unpack},
            {.name = "0.vvm",
                .size = 140,
                .sha256 = "4c1f0529df008e6f9a0697a4c5fa7397759048a82b6acee1be1a70b505ee7543"}},
        .open = [folder] { return openModel("voicevox_voice", folder); }};
}

static VoiceFiles koreanVoiceFiles(const Surroundings &around) {
    const QString folder = around.folder + "/supertonic";
    QList<VoiceFile> files = koreanFiles();
    for (VoiceFile &file : files)
        if (!file.finished.isEmpty())
            file.prepare = [](const QString &path) {
                functionOf<void(const QString &)>("supertonic_voice", "mendModel")(path);
            };
    return {.folder = folder,
        .address = Env::voiceFiles(around.server) + "/supertonic",
        .files = files,
        .marker = ".installed-3",
        .open = [folder] { return openModel("supertonic_voice", folder); }};
}

/// A voice that has just come is heard from then on, and one that has gone no longer chosen.
VoicePacks::VoicePacks(const Surroundings &around, VoiceSettings &voices)
    : characters(*around.web, characterFiles(around)),
      korean(*around.web, koreanVoiceFiles(around)) {
    const auto choose = [&voices](VoiceSettings::Character character) {
        voices.word.set(character).start();
        voices.example.set(character).start();
    };
    connect(&characters, &VoicePack::installed, this, [=] { choose(VoicevoxCharacter::zundamon); });
    connect(&characters, &VoicePack::removed, this, [=] { choose(std::nullopt); });
    connect(&korean, &VoicePack::installed, this, [&voices] {
        if (voices.korean.value().isEmpty()) voices.korean.set("F1").start();
    });
    connect(&korean, &VoicePack::removed, this, [&voices] { voices.korean.set("").start(); });
}
