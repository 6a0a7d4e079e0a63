#include "native/onnx_library.h"
#include "speech/speech_model.h"
#include "voicevox_core.h"
#include <QCoreApplication>
#include <QFileInfo>
#include <QLibrary>

namespace {

struct VoicevoxException : std::runtime_error {
    VoicevoxException(VoicevoxResult code, const std::string &message)
        : std::runtime_error("VoicevoxException(" + std::to_string(code) + "): " + message) {}
};

QString libraryFolder() {
    const QString given = qEnvironmentVariable("QUELTA_VOICEVOX_LIB_DIR");
    return given.isEmpty() ? QCoreApplication::applicationDirPath() + "/voicevox" : given;
}

/// The functions of the library.
class VoicevoxCore {
    QLibrary library_{libraryFolder() + "/libvoicevox_core"};
    template <class Function>
    Function *find(const char *name) {
        const auto found = reinterpret_cast<Function *>(library_.resolve(name));
        if (!found) throw std::runtime_error(library_.errorString().toStdString());
        return found;
    }

public:
#define FIND(Result, name, arguments) Result(*const name) arguments = find<Result arguments>(#name);
    VOICEVOX_FUNCTIONS(FIND)
#undef FIND
    void check(VoicevoxResult code) const {
        if (code) throw VoicevoxException(code, voicevox_error_result_to_message(code));
    }
};

/// A voice model with the dictionary for Japanese text.
class VoicevoxModel : public SpeechModel {
public:
    explicit VoicevoxModel(const QString &folder) {
        const QString dictionary = folder + "/open_jtalk_dic_utf_8-1.11", model = folder + "/0.vvm";
        if (!QFileInfo(dictionary).isDir())
            throw std::runtime_error("dictionary not found: " + dictionary.toStdString());
        if (!QFileInfo::exists(model))
            throw std::runtime_error("voice model not found: " + model.toStdString());

        const QByteArray network = onnxLibrary().toUtf8();
        auto options = core_.voicevox_make_default_load_onnxruntime_options();
        options.filename = network.constData();
        const VoicevoxOnnxruntime *runtime = nullptr;
        core_.check(core_.voicevox_onnxruntime_load_once(options, &runtime));
        const auto reader = make(core_.voicevox_open_jtalk_rc_new,
            core_.voicevox_open_jtalk_rc_delete, dictionary.toUtf8().constData());
        synthesizer_ = make(core_.voicevox_synthesizer_new, core_.voicevox_synthesizer_delete,
            runtime, reader.get(), core_.voicevox_make_default_initialize_options());
        const auto voices = make(core_.voicevox_voice_model_file_open,
            core_.voicevox_voice_model_file_delete, model.toUtf8().constData());
        core_.check(core_.voicevox_synthesizer_load_voice_model(synthesizer_.get(), voices.get(),
            core_.voicevox_make_default_load_voice_model_options()));
    }

    QByteArray synthesize(const QString &text, const QString &style) override {
        size_t length = 0;
        uint8_t *wav = nullptr;
        core_.check(core_.voicevox_synthesizer_tts(synthesizer_.get(), text.toUtf8(),
            style.toUInt(), core_.voicevox_make_default_tts_options(), &length, &wav));
        const QByteArray spoken(reinterpret_cast<const char *>(wav), qsizetype(length));
        core_.voicevox_wav_free(wav);
        return spoken;
    }

private:
    template <class Thing>
    using Made = std::unique_ptr<Thing, void (*)(Thing *)>;
    /// Calls a function that returns a new object through its last argument.
    template <class Thing, class... Given>
    Made<Thing> make(auto function, void (*release)(Thing *), Given... given) const {
        Thing *made = nullptr;
        core_.check(function(given..., &made));
        return {made, release};
    }

    VoicevoxCore core_;
    Made<VoicevoxSynthesizer> synthesizer_{nullptr, nullptr};
};

}  // namespace

extern "C" Q_DECL_EXPORT SpeechModel *openSpeechModel(const QString &folder) {
    try {
        return new VoicevoxModel(folder);
    } catch (const std::exception &failure) {
        throw std::runtime_error(std::string("voicevox load failed: ") + failure.what());
    }
}
