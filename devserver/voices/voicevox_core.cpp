// Placeholder for VOICEVOX CORE, which speaks with the system's voice at a different pitch for each
// character.
#include "speech/voicevox/voicevox_core.h"
#include <QProcess>
#include <QCoreApplication>
#include <cstring>

// C linkage keeps the names unmangled, so they can be found as the C header declares them.
#define STAND_IN extern "C" Q_DECL_EXPORT

STAND_IN VoicevoxLoadOnnxruntimeOptions voicevox_make_default_load_onnxruntime_options() {
    return {};
}
STAND_IN VoicevoxInitializeOptions voicevox_make_default_initialize_options() { return {}; }
STAND_IN VoicevoxLoadVoiceModelOptions voicevox_make_default_load_voice_model_options() {
    return {};
}
STAND_IN VoicevoxTtsOptions voicevox_make_default_tts_options() { return {}; }
// Reports success with 0 but leaves the out pointer as the caller set it; no function here reads
// such a handle.
STAND_IN VoicevoxResult voicevox_onnxruntime_load_once(
    VoicevoxLoadOnnxruntimeOptions, const VoicevoxOnnxruntime **) {
    return 0;
}
STAND_IN VoicevoxResult voicevox_open_jtalk_rc_new(const char *, OpenJtalkRc **) { return 0; }
STAND_IN VoicevoxResult voicevox_synthesizer_new(const VoicevoxOnnxruntime *, const OpenJtalkRc *,
    VoicevoxInitializeOptions, VoicevoxSynthesizer **) {
    return 0;
}
STAND_IN VoicevoxResult voicevox_voice_model_file_open(const char *, VoicevoxVoiceModelFile **) {
    return 0;
}
STAND_IN VoicevoxResult voicevox_synthesizer_load_voice_model(
    const VoicevoxSynthesizer *, const VoicevoxVoiceModelFile *, VoicevoxLoadVoiceModelOptions) {
    return 0;
}
STAND_IN void voicevox_synthesizer_delete(VoicevoxSynthesizer *) {}
STAND_IN void voicevox_voice_model_file_delete(VoicevoxVoiceModelFile *) {}
STAND_IN void voicevox_open_jtalk_rc_delete(OpenJtalkRc *) {}
// Pairs with the new[] in voicevox_synthesizer_tts, so that buffer has to come back here rather
// than go to free().
STAND_IN void voicevox_wav_free(uint8_t *wav) { delete[] wav; }
STAND_IN const char *voicevox_error_result_to_message(VoicevoxResult) {
    return "The stand-in can't speak";
}

STAND_IN VoicevoxResult voicevox_synthesizer_tts(const VoicevoxSynthesizer *, const char *text,
    uint32_t style, VoicevoxTtsOptions, size_t *length, uint8_t **wav) {
    QProcess voice;
    // The style shifts the pitch in semitones: 4 gives 0, and 0 gives -4. The cast comes first, as
    // an unsigned 0 - 4 would wrap to 4294967292.
    voice.start("open_jtalk",
        {"-x", "/var/lib/mecab/dic/open-jtalk/naist-jdic", "-m",
            QCoreApplication::applicationDirPath() + "/voices/mei.htsvoice", "-fm",
            QString::number(int(style) - 4), "-ow", "/dev/stdout"});
    voice.write(text);
    // Ends the input, without which the program could wait for more text until the wait below
    // times out.
    voice.closeWriteChannel();
    // Blocks the calling thread for up to 30 seconds, Qt's default. On failure, length and wav
    // stay unset.
    if (!voice.waitForFinished() || voice.exitCode() != 0) return 1;
    const QByteArray spoken = voice.readAllStandardOutput();
    *length = size_t(spoken.size());
    *wav = new uint8_t[*length];
    std::memcpy(*wav, spoken.constData(), *length);
    return 0;
}
